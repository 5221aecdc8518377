/** Shows the airports in view as dots. They are painted on a canvas, so that thousands of them move smoothly. */
import { canvas, circleMarker, type Map as LeafletMap, layerGroup } from 'leaflet';
import type { AirportInBounds } from '../../bridge/referenceCatalogues.ts';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { AIRPORT_TYPE_COLOR, getAirportMarkerRadius } from './airportDots.ts';
import { coordinatesInNearestWorldCopy } from './gameMap.ts';
import { dedupeByIcao, splitCanonicalLongitudeBounds } from './worldCopies.ts';

/** How many pixels around a dot also react to the pointer, because small dots are hard to hit. */
const tolerance = 5;

const describe = ({ icao, name }: AirportInBounds): HTMLElement => {
  const label = document.createElement('span');
  const [code, place] = [document.createElement('b'), document.createElement('small')];
  code.textContent = msfsAirportCode(icao);
  place.textContent = name;
  label.append(code, place);
  return label;
};

interface Wishes {
  readonly isShown?: (airport: AirportInBounds, zoom: number) => boolean;
  readonly onPick: (airport: AirportInBounds) => void;
}

export const showAirportsInView = (map: LeafletMap, { isShown = () => true, onPick }: Wishes) => {
  const dots = layerGroup().addTo(map);
  const renderer = canvas({ tolerance });
  // Counts the requests. Only the answer to the newest request is drawn, and the earlier dots stay until then.
  let load = 0;

  const readAirports = async (): Promise<void> => {
    load += 1;
    const own = load;
    const zoom = map.getZoom();
    const bounds = map.getBounds();
    const view = { minLat: bounds.getSouth(), maxLat: bounds.getNorth(), zoom };
    const intervals = splitCanonicalLongitudeBounds(bounds.getWest(), bounds.getEast());
    const lists = await Promise.all(intervals.map((interval) => window.airportsAPI.queryBounds({ ...view, ...interval })));
    if (own !== load) return;
    dots.clearLayers();
    // The larger airports are drawn last, so that they lie above the others, and react first when the player points at several
    // dots.
    for (const airport of dedupeByIcao(lists).reverse()) {
      if (!isShown(airport, zoom)) continue;
      circleMarker(coordinatesInNearestWorldCopy(map, airport), {
        renderer,
        radius: getAirportMarkerRadius(airport.type, zoom),
        fillColor: AIRPORT_TYPE_COLOR[airport.type],
        fillOpacity: 0.9,
        color: '#ffffffb3',
        weight: 1,
        opacity: 0.9,
        bubblingMouseEvents: false,
      })
        .bindTooltip(() => describe(airport), { direction: 'top', offset: [0, -4], className: 'place-label' })
        .on('click', () => onPick(airport))
        .addTo(dots);
    }
  };
  const update = () => readAirports().catch((error) => console.error('[map] airports not read', error));
  map.on('moveend', update);
  void update();
  return {
    update,
    remove: (): void => {
      load += 1;
      map.off('moveend', update);
      dots.remove();
      // Without this, the canvas would stay on the map, because it isn't part of `dots`.
      renderer.remove();
    },
  };
};
