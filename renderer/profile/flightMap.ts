/** Draws a career on a map: its airports, and a line for each route, which is broader the more often it was flown. */
import { greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { nearestWorldLongitude, type PathPoint } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { AirportNameAndPosition } from '../../rules/records/airports.ts';
import { createGameMap, fitPath, type GameMap } from '../map/gameMap.ts';
import { createShapes, dot, line } from '../map/shapes.ts';
import { countFlightsByRoute, type FlownRoute } from './flownRoutes.ts';

export const MAX_ZOOM = 7;
const AMBER = '#f0a500';

export const createFlightMap = (container: HTMLElement): GameMap =>
  createGameMap(container, { center: { lat: 30, lon: 0 }, zoom: 2, minZoom: 2, maxZoom: MAX_ZOOM });

export const drawFlights = (map: GameMap, flights: readonly FlownRoute[], airports: readonly AirportNameAndPosition[]): void => {
  const places = new Map(airports.map((airport) => [airport.icao, airport]));
  const routes = countFlightsByRoute(flights);
  const lines = routes.flatMap(({ ends, count }) => {
    const [from, to] = ends.map((icao) => places.get(icao));
    if (!from || !to) return [];
    const width = Math.min(2.5, 0.8 + Math.log2(count) / 2.5);
    return [line(greatCircleRoute(from, to), { color: AMBER, width, opacity: Math.min(0.8, 0.3 + count / 25) })];
  });
  const dots = airports.map((airport) => dot(airport, { radius: 3, color: AMBER, icao: airport.icao }));
  createShapes(map).show([...lines, ...dots]);
  // Shows all airports, each in the copy of the world that is nearest to the busiest route. Otherwise the two sides of the
  // Pacific would be at opposite edges of the map.
  const home = places.get(routes.at(-1)?.ends[0] ?? '') ?? airports[0];
  if (!home) return;
  const all = airports.map(({ lat, lon }): PathPoint => [lat, nearestWorldLongitude(lon, home.lon)]);
  fitPath(map, all, 50);
};
