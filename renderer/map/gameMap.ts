/** Creates every map of the game, and the markers and texts on it. */
import { map as createMap, DivIcon, type Map as LeafletMap, type MapOptions, Marker, type MarkerOptions } from 'leaflet';
import { nearestWorldLongitude } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import { makeAttributionClickable } from './attribution.ts';
import { WORLD_COPY_MAP_OPTIONS } from './worldCopies.ts';
import { addZoomButtons } from './zoomButtons.ts';
import { attachZoomLevelIndicator } from './zoomLevel.ts';

const withoutMotion: MapOptions = { zoomAnimation: false, fadeAnimation: false, inertia: false };

/**
 * After how many milliseconds the pointer's last move is repeated. The map library ignores moves that come within 32 ms of
 * another.
 */
const DROPPED_MS = 40;

/**
 * Repeats the pointer's last move, which the library may have ignored. Otherwise a tooltip could stay after the pointer has left.
 */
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

/** After how many degrees of longitude a pull of the map counts as a move of its own. */
const LONG_PULL = 30;

/**
 * Splits a long pull into several moves. When a move ends, routes and markers go to the copy of the world that is in view.
 * Otherwise they would be missing past the 180° meridian until the player lets go.
 */
const splitLongPulls = (map: LeafletMap): void => {
  let before = 0;
  map.on('dragstart moveend', () => {
    before = map.getCenter().lng;
  });
  map.on('drag', () => {
    if (Math.abs(map.getCenter().lng - before) > LONG_PULL) map.fire('moveend').fire('movestart');
  });
};

/**
 * If the player pulls the map while it flies to a place, the map library ends this flight without a "zoomend" event. Until the
 * next one, the base layer wouldn't follow the map.
 */
const endZoomAtPull = (map: LeafletMap): void => {
  map.on('dragstart', () => {
    if (!Number.isInteger(map.getZoom())) map.fire('zoomend');
  });
};

export const createGameMap = (container: HTMLElement, options: MapOptions): LeafletMap => {
  const motion = wantsLessMotion() ? withoutMotion : {};
  const map = createMap(container, { ...WORLD_COPY_MAP_OPTIONS, ...options, ...motion, zoomControl: false });
  if (wantsLessMotion()) map.flyTo = (place, zoom) => map.setView(place, zoom, { animate: false });
  map.attributionControl.setPrefix(false);
  const names = map.attributionControl.getContainer();
  if (names) makeAttributionClickable(names);
  repeatLastMove(map);
  splitLongPulls(map);
  endZoomAtPull(map);
  if (options.zoomControl !== false) {
    addZoomButtons(map);
    attachZoomLevelIndicator(map);
  }
  // An aircraft's symbol glides over a distance in pixels, which is wrong after a zoom. So the glide is cancelled.
  map.on('zoomstart', () => {
    for (const glide of map.getPane('markerPane')?.getAnimations({ subtree: true }) ?? []) glide.cancel();
  });
  return map;
};

/**
 * Returns an element that shows the text. The map library would read a string as HTML, which isn't safe for names that come from
 * outside the game.
 */
export const textElement = (className: string, text: string): HTMLElement => {
  const element = document.createElement('span');
  element.className = className;
  element.textContent = text;
  return element;
};

/**
 * Returns a map icon whose centre lies on the marked position. With a `size` of 0, the icon's top left corner lies on the
 * position instead. `beside` holds the pixels by which the icon is moved to the right and up.
 */
export const createIconFromHtmlElement = (html: HTMLElement, size = 24, beside = { right: 0, up: 0 }): DivIcon =>
  new DivIcon({ className: '', html, iconSize: [size, size], iconAnchor: [size / 2 - beside.right, size / 2 + beside.up] });

/**
 * Returns the position's coordinates, with the longitude that is nearest to the centre of the view: the map repeats the world to
 * the east and west.
 */
export const coordinatesInNearestWorldCopy = (map: LeafletMap, { lat, lon }: Position): [lat: number, lon: number] => [
  lat,
  nearestWorldLongitude(lon, map.getCenter().lng),
];

/** Calls `look` at once, and after each move of the map. Returns the function that stops these calls. */
export const onMapMove = (map: LeafletMap, look: (centreLongitude: number) => void): (() => void) => {
  const update = () => look(map.getCenter().lng);
  update();
  map.on('moveend', update);
  return () => void map.off('moveend', update);
};

/**
 * Creates an empty set of markers. The map repeats the world to the east and west, and the markers move to the copy that is in
 * view.
 */
export const createMarkers = <Key>(map: LeafletMap) => {
  const markers = new Map<Key, Marker>();
  const unfollow = onMapMove(map, (centre) => {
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
    /** Adds a marker. If there already is a marker with the same key, the new one replaces it. */
    put: (key: Key, place: Position, options: MarkerOptions): Marker => {
      drop(key);
      const marker = new Marker(coordinatesInNearestWorldCopy(map, place), options).addTo(map);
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

/** Calls `act` at a click on the marker, and at Enter while the marker has the focus. */
export const onMarkerPress = (marker: Marker, act: () => void): Marker =>
  marker.on('click', act).on('keypress', ({ originalEvent }) => {
    if (originalEvent.key === 'Enter') act();
  });

/** Sets the name that the marker's tooltip shows, and that a screen reader reads out. */
export const setMarkerTooltip = (marker: Marker, name: string): Marker => {
  const tell = () => marker.getElement()?.setAttribute('aria-label', name);
  tell();
  return marker
    .on('add', tell)
    .unbindTooltip()
    .bindTooltip(textElement('', name), { direction: 'top', offset: [0, -10], className: 'place-label' });
};
