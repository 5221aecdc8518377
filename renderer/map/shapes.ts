/** Draws lines and dots on a map, below its markers. Like the world, they are repeated to the east and west. */
import type { Feature } from 'geojson';
import { type Map as GameMap, type GeoJSONSource, type LayerSpecification, type MapMouseEvent, Popup } from 'maplibre-gl';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { nearestWorldLongitude, type PathPoint } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Position } from '../../rules/records/columnTypes.ts';

export interface LineStyle {
  readonly color: string;
  readonly width: number;
  readonly opacity?: number;
  /** The lengths of a dash and of the gap after it, in widths of the line. */
  readonly dash?: readonly [dash: number, gap: number];
}

interface DotStyle {
  readonly color: string;
  readonly radius: number;
  readonly border?: string;
  readonly borderWidth?: number;
  /** The airport that the dot marks. Its code and name are shown in a tooltip. */
  readonly icao?: string;
  readonly name?: string;
}

export const line = (path: readonly PathPoint[], style: LineStyle): Feature => ({
  type: 'Feature',
  geometry: { type: 'LineString', coordinates: path.map(([lat, lon]) => [lon, lat]) },
  properties: { opacity: 1, dash: [1, 0], ...style },
});

export const dot = ({ lat, lon }: Position, style: DotStyle): Feature => ({
  type: 'Feature',
  geometry: { type: 'Point', coordinates: [lon, lat] },
  properties: { border: '#000', borderWidth: 0, ...style },
});

const source = 'shapes';
const layers: readonly LayerSpecification[] = [
  {
    id: 'lines',
    type: 'line',
    source,
    filter: ['==', ['geometry-type'], 'LineString'],
    paint: {
      'line-color': ['get', 'color'],
      'line-width': ['get', 'width'],
      'line-opacity': ['get', 'opacity'],
      'line-dasharray': ['get', 'dash'],
    },
  },
  {
    id: 'dots',
    type: 'circle',
    source,
    filter: ['==', ['geometry-type'], 'Point'],
    paint: {
      'circle-color': ['get', 'color'],
      'circle-radius': ['get', 'radius'],
      'circle-opacity': 0.9,
      'circle-stroke-color': ['get', 'border'],
      'circle-stroke-width': ['get', 'borderWidth'],
    },
  },
];

/** What each set of shapes holds now, for each map. */
const drawn = new WeakMap<GameMap, Map<object, readonly Feature[]>>();
const update = (map: GameMap): void => {
  const features = [...(drawn.get(map)?.values() ?? [])].flat();
  void map.getSource<GeoJSONSource>(source)?.setData({ type: 'FeatureCollection', features });
};

/** Creates an empty set of lines and dots. */
export const createShapes = (map: GameMap) => {
  const key = {};
  return {
    show: (features: readonly Feature[]): void => {
      drawn.get(map)?.set(key, features);
      update(map);
    },
    remove: (): void => {
      drawn.get(map)?.delete(key);
      update(map);
    },
  };
};

/** How many pixels around a dot also react to the pointer, because small dots are hard to hit. */
const TOLERANCE = 5;

/** Returns the airport whose dot is at this point of the map. Returns undefined if a marker covers the point. */
const airportAt = (map: GameMap, { point: { x, y }, lngLat, originalEvent }: MapMouseEvent) => {
  if (originalEvent.target !== map.getCanvas() || !map.getLayer('dots')) return undefined;
  const [found] = map.queryRenderedFeatures(
    [
      [x - TOLERANCE, y - TOLERANCE],
      [x + TOLERANCE, y + TOLERANCE],
    ],
    { layers: ['dots'], filter: ['has', 'icao'] },
  );
  if (found?.geometry.type !== 'Point') return undefined;
  const { icao, name } = found.properties as { readonly icao: string; readonly name?: string };
  const [lon = 0, lat = 0] = found.geometry.coordinates;
  // The map repeats the world, and the player may point at any copy.
  return { icao, name, lat, lon: nearestWorldLongitude(lon, lngLat.lng) };
};

const showAirportNames = (map: GameMap): void => {
  const tooltip = new Popup({
    className: 'dot-label',
    anchor: 'bottom',
    offset: 8,
    maxWidth: 'none',
    closeButton: false,
    closeOnMove: true,
  });
  map.on('mouseout', tooltip.remove);
  map.on('mousemove', (event) => {
    if (map.isMoving()) return;
    const airport = airportAt(map, event);
    map.getCanvas().style.cursor = airport ? 'pointer' : '';
    if (!airport) return void tooltip.remove();
    const label = document.createElement('span');
    const [code, name] = [document.createElement('b'), document.createElement('small')];
    code.textContent = msfsAirportCode(airport.icao);
    name.textContent = airport.name ?? '';
    label.append(code, name);
    tooltip.setLngLat(airport).setDOMContent(label).addTo(map);
  });
};

/** Prepares a new map for `createShapes`. */
export const prepareShapes = (map: GameMap): void => {
  drawn.set(map, new Map());
  // Each base layer is a style of its own, to which the layers of the shapes have to be added again. They are already there if the
  // graphics driver was restarted, and the library has restored the style.
  map.on('style.load', () => {
    if (!map.getSource(source)) {
      map.addSource(source, { type: 'geojson', data: { type: 'FeatureCollection', features: [] } });
      for (const layer of layers) map.addLayer(layer);
    }
    update(map);
  });
  showAirportNames(map);
};

/** Calls `act` when the player clicks on an airport's dot. */
export const onAirportClick = (map: GameMap, act: (icao: string) => void): (() => void) =>
  map.on('click', (event) => {
    const airport = airportAt(map, event);
    if (airport) act(airport.icao);
  }).unsubscribe;

/** Calls `act` when the player clicks on the map itself, and not on a marker or an airport. */
export const onMapClick = (map: GameMap, act: () => void): (() => void) =>
  map.on('click', (event) => {
    if (event.originalEvent.target === map.getCanvas() && !airportAt(map, event)) act();
  }).unsubscribe;
