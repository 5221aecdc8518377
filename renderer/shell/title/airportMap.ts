/** A map of the world whose airports can be picked. */
import { type GeoJSONSource, Map as MapView, NavigationControl, Popup, setWorkerUrl } from 'maplibre-gl';
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url';
import type { AirportInBounds } from '../../../bridge/catalogues.ts';
import { cachedTileAddress } from '../../../rules/tileAddress.ts';

setWorkerUrl(workerUrl);

const start = { center: [128, 35], zoom: 6 } as const;
const layer = 'airports';

/** One or two stretches between -180 and 180 degrees. */
export const splitLongitudes = (west: number, east: number): readonly (readonly [number, number])[] => {
  if (east - west >= 360) return [[-180, 180]];
  const turn = (longitude: number) => ((((longitude + 180) % 360) + 360) % 360) - 180;
  const [from, to] = [turn(west), turn(east)];
  return from <= to ? [[from, to]] : [[from, 180], [-180, to]]; // biome-ignore format: two pairs
};

export const createAirportMap = (container: HTMLElement, onPick: (airport: AirportInBounds) => void) => {
  const map = new MapView({
    container,
    style: new URL(cachedTileAddress('https://tiles.openfreemap.org/styles/dark'), location.origin).href,
    center: [...start.center],
    zoom: start.zoom,
    minZoom: 1,
    maxZoom: 12,
    dragRotate: false,
    pitchWithRotate: false,
    attributionControl: { compact: true },
    transformRequest: (url) => ({ url: new URL(cachedTileAddress(url), location.origin).href }),
  });
  map.touchZoomRotate.disableRotation();
  map.addControl(new NavigationControl({ showCompass: false }), 'bottom-right');
  const label = new Popup({ closeButton: false, closeOnClick: false, offset: 12, className: 'airport-label' });
  let airports = new Map<string, AirportInBounds>();
  // Only the newest answer is drawn.
  let load = 0;

  const readAirports = async (): Promise<void> => {
    load += 1;
    const own = load;
    const bounds = map.getBounds();
    // The kinds of airport are chosen for tiles of half this size, whose zoom is one higher.
    const view = { minLat: bounds.getSouth(), maxLat: bounds.getNorth(), zoom: Math.round(map.getZoom()) + 1 };
    const lists = await Promise.all(
      splitLongitudes(bounds.getWest(), bounds.getEast()).map(([minLon, maxLon]) =>
        window.airportsAPI.queryBounds({ ...view, minLon, maxLon }),
      ),
    );
    if (own !== load) return;
    airports = new Map(lists.flat().map((airport) => [airport.icao, airport]));
    map.getSource<GeoJSONSource>(layer)?.setData({
      type: 'FeatureCollection',
      features: [...airports.values()].map(({ icao, type, lat, lon }) => ({
        type: 'Feature',
        properties: { icao, type },
        geometry: { type: 'Point', coordinates: [lon, lat] },
      })),
    });
  };
  const update = () => readAirports().catch((error) => console.error('[hub map] airports not read', error));

  // Not "load": the airports needn't wait for the last tile.
  map.on('style.load', () => {
    map.addSource(layer, { type: 'geojson', data: { type: 'FeatureCollection', features: [] } });
    map.addLayer({
      id: layer,
      type: 'circle',
      source: layer,
      paint: {
        'circle-radius': ['match', ['get', 'type'], 'large_airport', 9, 'medium_airport', 7, 5],
        'circle-color': ['match', ['get', 'type'], 'large_airport', '#9b59b6', 'medium_airport', '#4a90d9', '#2ecc71'],
        'circle-stroke-color': '#fff',
        'circle-stroke-width': 1,
        'circle-stroke-opacity': 0.7,
      },
    });
    void update();
    map.on('moveend', update);
  });
  const find = (features: readonly { readonly properties: Record<string, unknown> }[] | undefined) =>
    airports.get(String(features?.[0]?.properties.icao));
  map.on('click', layer, ({ features }) => {
    const airport = find(features);
    if (airport) onPick(airport);
  });
  map.on('mousemove', layer, ({ features }) => {
    const airport = find(features);
    if (!airport) return;
    map.getCanvas().style.cursor = 'pointer';
    label.setLngLat([airport.lon, airport.lat]).setText(`${airport.icao}  ${airport.name}`).addTo(map);
  });
  map.on('mouseleave', layer, () => {
    map.getCanvas().style.cursor = '';
    label.remove();
  });

  return {
    flyTo: ({ lat, lon }: Pick<AirportInBounds, 'lat' | 'lon'>, onArrival: () => void): void => {
      map.flyTo({ center: [lon, lat], zoom: 10, duration: 1200 });
      map.once('moveend', onArrival);
    },
    remove: () => {
      load += 1;
      map.remove();
    },
  };
};
