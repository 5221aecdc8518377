/** Draws a career on a map: its airports, and a line for each route, which is broader the more often it was flown. */
import { canvas, circleMarker, type Map as LeafletMap, latLngBounds, polyline } from 'leaflet';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { nearestWorldLongitude, type PathPoint } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { AirportNameAndPosition } from '../../rules/records/airports.ts';
import { createGameMap, textElement } from '../map/gameMap.ts';
import { countFlightsByRoute, type FlownRoute } from './flownRoutes.ts';

export const MAX_ZOOM = 7;
const AMBER = '#f0a500';
/** Everything is drawn three times, at these offsets in longitude, because a wide window shows the world more than once. */
const WORLD_COPIES = [-360, 0, 360];

export const createFlightMap = (container: HTMLElement): LeafletMap =>
  createGameMap(container, {
    center: [30, 0],
    zoom: 2,
    minZoom: 2,
    maxZoom: MAX_ZOOM,
    // All airports are drawn on one canvas, which is faster than hundreds of HTML elements. The tolerance makes their small dots
    // easy to point at.
    renderer: canvas({ tolerance: 5 }),
  });

export const drawFlights = (
  map: LeafletMap,
  flights: readonly FlownRoute[],
  airports: readonly AirportNameAndPosition[],
): void => {
  const places = new Map(airports.map((airport) => [airport.icao, airport]));
  const routes = countFlightsByRoute(flights);
  for (const { ends, count } of routes) {
    const [from, to] = ends.map((icao) => places.get(icao));
    if (!from || !to) continue;
    const path = greatCircleRoute(from, to);
    const copies = WORLD_COPIES.map((turn) => path.map(([lat, lon]): PathPoint => [lat, lon + turn]));
    const weight = Math.min(2.5, 0.8 + Math.log2(count) / 2.5);
    polyline(copies, { color: AMBER, weight, opacity: Math.min(0.8, 0.3 + count / 25), interactive: false }).addTo(map);
  }
  for (const { icao, lat, lon } of airports) {
    const nearest = nearestWorldLongitude(lon, map.getCenter().lng);
    for (const turn of WORLD_COPIES) {
      circleMarker([lat, nearest + turn], { radius: 2.5, stroke: false, fillColor: AMBER, fillOpacity: 0.9 })
        .bindTooltip(textElement('', msfsAirportCode(icao)), {
          direction: 'top',
          offset: [0, -4],
          opacity: 0.85,
          className: 'place-label',
        })
        .addTo(map);
    }
  }
  // Shows all airports, each in the copy of the world that is nearest to the busiest route. Otherwise the two sides of the
  // Pacific would be at opposite edges of the map.
  const home = places.get(routes.at(-1)?.ends[0] ?? '') ?? airports[0];
  if (!home) return;
  const bounds = latLngBounds(airports.map(({ lat, lon }) => [lat, nearestWorldLongitude(lon, home.lon)]));
  map.fitBounds(bounds, { padding: [50, 50], maxZoom: MAX_ZOOM, animate: false });
};
