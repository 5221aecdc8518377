/** Shows the airports in view as dots. */
import type { AirportInBounds } from '../../bridge/referenceCatalogues.ts';
import { AIRPORT_TYPE_COLOR, getAirportMarkerRadius } from './airportDots.ts';
import { type GameMap, getZoomLevel } from './gameMap.ts';
import { createShapes, dot, onAirportClick } from './shapes.ts';
import { dedupeByIcao, splitCanonicalLongitudeBounds } from './worldCopies.ts';

interface Wishes {
  readonly isShown?: (airport: AirportInBounds, zoom: number) => boolean;
  readonly onPick: (airport: AirportInBounds) => void;
}

export const showAirportsInView = (map: GameMap, { isShown = () => true, onPick }: Wishes): (() => void) => {
  const dots = createShapes(map);
  let shown: readonly AirportInBounds[] = [];
  // Counts the requests. Only the answer to the newest request is drawn, and the earlier dots stay until then.
  let load = 0;

  const readAirports = async (): Promise<void> => {
    load += 1;
    const own = load;
    const zoom = getZoomLevel(map);
    const bounds = map.getBounds();
    const view = { minLat: bounds.getSouth(), maxLat: bounds.getNorth(), zoom };
    const intervals = splitCanonicalLongitudeBounds(bounds.getWest(), bounds.getEast());
    const lists = await Promise.all(intervals.map((interval) => window.airportsAPI.queryBounds({ ...view, ...interval })));
    if (own !== load) return;
    // The larger airports are drawn last, so that they lie above the others, and react first when the player points at several
    // dots.
    shown = dedupeByIcao(lists)
      .reverse()
      .filter((airport) => isShown(airport, zoom));
    dots.show(
      shown.map((airport) =>
        dot(airport, {
          radius: getAirportMarkerRadius(airport.type, zoom),
          color: AIRPORT_TYPE_COLOR[airport.type],
          border: '#ffffffb3',
          borderWidth: 1,
          icao: airport.icao,
          name: airport.name,
        }),
      ),
    );
  };
  const update = () => readAirports().catch((error) => console.error('[map] airports not read', error));
  const move = map.on('moveend', update);
  const ignoreClicks = onAirportClick(map, (icao) => {
    const picked = shown.find((airport) => airport.icao === icao);
    if (picked) onPick(picked);
  });
  void update();
  return () => {
    load += 1;
    move.unsubscribe();
    ignoreClicks();
    dots.remove();
  };
};
