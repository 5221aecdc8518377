/** Every map of the game begins here, and what is written on one. */
import { map as createMap, DivIcon, type Map as LeafletMap, type MapOptions, Marker, type MarkerOptions } from 'leaflet';
import { nearestWorldLongitude } from '../../rules/flight/longitudes.ts';
import type { Position } from '../../rules/records/columns.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import { openAttributedPages } from './attribution.ts';
import { WORLD_COPY_MAP_OPTIONS } from './worldCopies.ts';
import { addZoomButtons } from './zoomButtons.ts';
import { attachZoomLevelIndicator } from './zoomLevel.ts';

const withoutMotion: MapOptions = { zoomAnimation: false, fadeAnimation: false, inertia: false };

/** The library drops each move of the pointer that follows another within 32 ms. */
const DROPPED_MS = 40;

/** Also when the last move was dropped, the map knows what lies under the pointer: names come and go with it. */
const repeatLastMove = (map: LeafletMap): void => {
  let timer = 0;
  const container = map.getContainer();
  container.addEventListener('mousemove', (event) => {
    if (!event.isTrusted) return;
    clearTimeout(timer);
    timer = window.setTimeout(() => event.target?.dispatchEvent(new MouseEvent('mousemove', event)), DROPPED_MS);
  });
  container.addEventListener('mouseleave', () => clearTimeout(timer));
  map.on('unload', () => clearTimeout(timer));
};

export const createGameMap = (container: HTMLElement, options: MapOptions): LeafletMap => {
  const motion = wantsLessMotion() ? withoutMotion : {};
  const map = createMap(container, { ...WORLD_COPY_MAP_OPTIONS, ...options, ...motion, zoomControl: false });
  if (wantsLessMotion()) map.flyTo = (place, zoom) => map.setView(place, zoom, { animate: false });
  map.attributionControl.setPrefix(false);
  const names = map.attributionControl.getContainer();
  if (names) openAttributedPages(names);
  repeatLastMove(map);
  if (options.zoomControl !== false) {
    addZoomButtons(map);
    attachZoomLevelIndicator(map);
  }
  // What glides does so in pixels, which now become others.
  map.on('zoomstart', () => {
    for (const glide of map.getPane('markerPane')?.getAnimations({ subtree: true }) ?? []) glide.cancel();
  });
  return map;
};

/** Set as text: a map takes a string for HTML, and names come from outside. */
export const textElement = (className: string, text: string): HTMLElement => {
  const element = document.createElement('span');
  element.className = className;
  element.textContent = text;
  return element;
};

/** Its middle, or its corner with a size of 0, stands on the place, or so many pixels beside it. */
export const elementIcon = (html: HTMLElement, size = 24, beside = { right: 0, up: 0 }): DivIcon =>
  new DivIcon({ className: '', html, iconSize: [size, size], iconAnchor: [size / 2 - beside.right, size / 2 + beside.up] });

/** In the copy of the world that is looked at. */
export const placeInView = (map: LeafletMap, { lat, lon }: Position): [lat: number, lon: number] => [
  lat,
  nearestWorldLongitude(lon, map.getCenter().lng),
];

/** Calls at once, and whenever another part of the world is looked at. Gives the end of it. */
export const followView = (map: LeafletMap, look: (centreLongitude: number) => void): (() => void) => {
  const update = () => look(map.getCenter().lng);
  update();
  map.on('moveend', update);
  return () => void map.off('moveend', update);
};

/** Markers that come along into the copy of the world that is looked at. */
export const createMarkers = <Key>(map: LeafletMap) => {
  const markers = new Map<Key, Marker>();
  const unfollow = followView(map, (centre) => {
    for (const marker of markers.values()) {
      const { lat, lng } = marker.getLatLng();
      const turned = nearestWorldLongitude(lng, centre);
      if (turned !== lng) marker.setLatLng([lat, turned]);
    }
  });
  const drop = (key: Key): void => {
    markers.get(key)?.remove();
    markers.delete(key);
  };
  return {
    markers,
    /** In place of the one that has the key. */
    put: (key: Key, place: Position, options: MarkerOptions): Marker => {
      drop(key);
      const marker = new Marker(placeInView(map, place), options).addTo(map);
      markers.set(key, marker);
      return marker;
    },
    drop,
    remove: (): void => {
      unfollow();
      for (const key of [...markers.keys()]) drop(key);
    },
  };
};

/** A click, or Enter on the marker that has the focus. */
export const onPress = (marker: Marker, act: () => void): Marker =>
  marker.on('click', act).on('keypress', ({ originalEvent }) => {
    if (originalEvent.key === 'Enter') act();
  });

/** Told by the pointer, by the keyboard's focus and to a screen reader. */
export const nameMarker = (marker: Marker, name: string): Marker => {
  const tell = () => marker.getElement()?.setAttribute('aria-label', name);
  tell();
  return marker
    .on('add', tell)
    .unbindTooltip()
    .bindTooltip(textElement('', name), { direction: 'top', offset: [0, -10], className: 'place-label' });
};
