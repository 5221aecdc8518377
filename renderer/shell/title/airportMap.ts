/** The map on which the first hub is picked. */
import { circleMarker, map as createMap, type Layer, layerGroup } from 'leaflet';
import type { AirportInBounds } from '../../../bridge/catalogues.ts';
import { nearestWorldLongitude } from '../../../rules/flight/longitudes.ts';
import { msfsAirportCode } from '../../../rules/staff/airportCode.ts';
import { AIRPORT_TYPE_COLOR, getAirportMarkerRadius } from '../../map/airportDots.ts';
import { createMapBaseLayer, type MapTileOption } from '../../map/baseLayers.ts';
import { dedupeByIcao, splitCanonicalLongitudeBounds, WORLD_COPY_MAP_OPTIONS } from '../../map/worldCopies.ts';
import { attachZoomLevelIndicator } from '../../map/zoomLevel.ts';

/** From here on airports are drawn. */
const smallestZoom = 3;

export const createAirportMap = (container: HTMLElement, onPick: (airport: AirportInBounds) => void) => {
  const map = createMap(container, {
    ...{ ...WORLD_COPY_MAP_OPTIONS, preferCanvas: true },
    ...{ center: [35, 128], zoom: 7, minZoom: 2, maxZoom: 13 },
  });
  map.attributionControl.setPrefix(false);
  attachZoomLevelIndicator(map);
  const dots = layerGroup().addTo(map);
  let baseLayer: Layer | undefined;
  // Only the newest answer is drawn.
  let load = 0;

  const drawDot = (airport: AirportInBounds): void => {
    const { icao, name, type, lat, lon } = airport;
    // Set as texts: a tooltip takes a string for HTML.
    const label = document.createElement('span');
    const code = document.createElement('b');
    const place = document.createElement('small');
    code.textContent = msfsAirportCode(icao);
    place.textContent = name;
    label.append(code, place);
    circleMarker([lat, nearestWorldLongitude(lon, map.getCenter().lng)], {
      ...{ radius: getAirportMarkerRadius(type, map.getZoom()), fillColor: AIRPORT_TYPE_COLOR[type], fillOpacity: 0.9 },
      ...{ color: '#ffffffb3', weight: 1, opacity: 0.9 },
    })
      .bindTooltip(label, { direction: 'top', offset: [0, -4], className: 'place-label' })
      .on('click', () => onPick(airport))
      .addTo(dots);
  };

  const readAirports = async (): Promise<void> => {
    load += 1;
    const own = load;
    const zoom = map.getZoom();
    if (zoom < smallestZoom) return void dots.clearLayers();
    const bounds = map.getBounds();
    const view = { minLat: bounds.getSouth(), maxLat: bounds.getNorth(), zoom };
    const intervals = splitCanonicalLongitudeBounds(bounds.getWest(), bounds.getEast());
    const lists = await Promise.all(intervals.map((interval) => window.airportsAPI.queryBounds({ ...view, ...interval })));
    if (own !== load) return;
    dots.clearLayers();
    for (const airport of dedupeByIcao(lists)) drawDot(airport);
  };
  const update = () => readAirports().catch((error) => console.error('[hub map] airports not read', error));
  map.on('moveend', update);
  void update();

  return {
    showBaseLayer: (option: MapTileOption): void => {
      baseLayer?.remove();
      baseLayer = createMapBaseLayer(option).addTo(map);
    },
    flyTo: ({ lat, lon }: Pick<AirportInBounds, 'lat' | 'lon'>, onArrival: () => void): void => {
      map.once('moveend', onArrival);
      map.flyTo([lat, nearestWorldLongitude(lon, map.getCenter().lng)], 11, { duration: 1.2 });
    },
    remove: (): void => {
      load += 1;
      map.remove();
    },
  };
};
