/** Creates every map of the game, and the markers on it. `shapes.ts` draws the lines and dots. */
import { Map as GameMap, Marker, NavigationControl, type PaddingOptions, type Point } from 'maplibre-gl';
import { nearestWorldLongitude, type PathPoint } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { t } from '../texts/texts.ts';
import { createAttribution } from './attribution.ts';
import { prepareShapes } from './shapes.ts';
import { WORLD_COPY_MAP_OPTIONS } from './worldCopies.ts';

export type { GameMap };

/**
 * The game counts zoom levels for tiles of 256 pixels, as its database and its texts do. The map library counts them for tiles of
 * 512 pixels, which is one less.
 */
export const libraryZoom = (zoom: number): number => zoom - 1;
export const getZoomLevel = (map: GameMap): number => Math.round(map.getZoom()) + 1;

/** Shows the zoom level below the zoom buttons. */
const attachZoomLevelIndicator = (map: GameMap): void => {
  const element = document.createElement('output');
  element.className = 'maplibregl-ctrl zoom-level';
  const show = () => {
    element.textContent = String(getZoomLevel(map));
  };
  map.on('zoomend', show);
  show();
  map.addControl({ onAdd: () => element, onRemove: () => element.remove() }, 'top-left');
};

interface Options {
  readonly center?: Position;
  readonly zoom?: number;
  readonly minZoom?: number;
  readonly maxZoom?: number;
  readonly hasButtons?: boolean;
}

/** What happens when the player presses each marker. */
const pressActions = new WeakMap<Element, () => void>();

export const createGameMap = (
  container: HTMLElement,
  { center = { lat: 0, lon: 0 }, zoom = 2, minZoom = 1, maxZoom = 14, hasButtons = true }: Options,
): GameMap => {
  const map = new GameMap({
    ...WORLD_COPY_MAP_OPTIONS,
    container,
    center,
    zoom: libraryZoom(zoom),
    minZoom: libraryZoom(minZoom),
    maxZoom: libraryZoom(maxZoom),
    zoomSnap: 1,
    // The game's lines and dots are drawn on this empty style until the base layer is there.
    style: { version: 8, sources: {}, layers: [] },
    attributionControl: false,
    dragRotate: false,
    touchPitch: false,
    locale: {
      'Map.Title': t('cp_map_btn'),
      'NavigationControl.ZoomIn': t('map_zoom_in'),
      'NavigationControl.ZoomOut': t('map_zoom_out'),
      'Popup.Close': t('common_close'),
    },
  });
  map.touchZoomRotate.disableRotation();
  map.keyboard.disableRotation();
  map.addControl(createAttribution(), 'bottom-right');
  if (hasButtons) {
    map.addControl(new NavigationControl({ showCompass: false }), 'top-left');
    attachZoomLevelIndicator(map);
  }
  prepareShapes(map);
  // This isn't an event of the marker itself, because that one also comes after the player has pulled the map by the marker.
  map.on('click', ({ originalEvent: { target } }) => {
    const marker = target instanceof Element ? target.closest('.maplibregl-marker') : null;
    if (marker) pressActions.get(marker)?.();
  });
  // An aircraft's symbol glides over a distance in pixels, which is wrong after a zoom. So the glide is cancelled.
  map.on('zoomstart', () => {
    for (const glide of map.getCanvasContainer().getAnimations({ subtree: true })) glide.cancel();
  });
  return map;
};

/** Flies to the place, and calls `onArrival` there. If the player moves the map meanwhile, it never arrives. */
export const flyTo = (map: GameMap, center: Position, level: number, seconds: number, onArrival?: () => void): void => {
  const zoom = libraryZoom(level);
  // Otherwise the end of an earlier flight would count as the end of this one.
  map.stop();
  map.once('moveend', () => {
    if (map.getZoom() === zoom) onArrival?.();
  });
  map.flyTo({ center, zoom, duration: 1000 * seconds });
};

/** Returns the pixel at which the map shows the place. The map repeats the world to the east and west. */
export const pointOnMap = (map: GameMap, { lat, lon }: Position): Point =>
  map.project({ lat, lon: nearestWorldLongitude(lon, map.getCenter().lng) });

/** Moves the map so that it shows the whole path. */
export const fitPath = (map: GameMap, path: readonly PathPoint[], padding: number | PaddingOptions): void => {
  const [lats, lons] = [path.map(([lat]) => lat), path.map(([, lon]) => lon)];
  const southWest: [number, number] = [Math.min(...lons), Math.min(...lats)];
  map.fitBounds([southWest, [Math.max(...lons), Math.max(...lats)]], { padding, animate: false });
};

/** Returns an element that shows the text. The text is never read as HTML, because names can come from outside the game. */
export const textElement = (className: string, text: string): HTMLElement => {
  const element = document.createElement('span');
  element.className = className;
  element.textContent = text;
  return element;
};

/** The latitude in degrees at which the map ends. */
export const LAST_LATITUDE = 85.0511287798;

/** Moves the marker. A place nearer to a pole than the map reaches is marked at the map's edge. */
export const moveMarker = (marker: Marker, { lat, lon }: Position): Marker =>
  marker.setLngLat([lon, Math.max(-LAST_LATITUDE, Math.min(LAST_LATITUDE, lat))]);

interface MarkerOptions {
  /** The marker lies above those with a smaller number. */
  readonly level?: number;
  /** The pixels by which the marker is moved to the right and down. */
  readonly offset?: [right: number, down: number];
}

/** Adds a marker whose centre lies on the place. */
export const addMarker = (
  map: GameMap,
  place: Position,
  content: HTMLElement,
  { level = 1, offset }: MarkerOptions = {},
): Marker => {
  const element = document.createElement('div');
  element.append(content);
  // Without a role, the library would make it an image, whose text a screen reader leaves out.
  element.role = 'presentation';
  element.style.setProperty('--level', String(level));
  const marker = moveMarker(new Marker({ element, offset }), place).addTo(map);
  // The keyboard also reaches markers that are out of view.
  element.addEventListener('focus', () => {
    if (!map.getBounds().contains(marker.getLngLat())) map.panTo(marker.getLngLat());
  });
  return marker;
};

/** Calls `act` at a click on the marker, and at Enter while the marker has the focus. */
export const onMarkerPress = (marker: Marker, act: () => void): void => {
  const element = marker.getElement();
  element.classList.add('can-be-pressed');
  element.role = 'button';
  element.tabIndex = 0;
  pressActions.set(element, () => {
    // The library leaves the focus at the marker that had it, and so that marker's tooltip, too.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    act();
    // Hides the tooltip, which would stick out from under the popup.
    element.classList.add('was-clicked');
  });
  element.addEventListener('mouseleave', () => element.classList.remove('was-clicked'));
  element.addEventListener('keypress', ({ key }) => {
    if (key === 'Enter') act();
  });
};

/** Sets the name that the marker's tooltip shows, and that a screen reader reads out. */
export const setMarkerTooltip = (marker: Marker, name: string): void => {
  const element = marker.getElement();
  element.ariaLabel = name;
  element.querySelector('.place-label')?.remove();
  element.append(textElement('place-label', name));
};
