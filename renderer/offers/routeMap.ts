/** Draws the route of an offer on a map, with the flights of the company that are under way. */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { greatCirclePolyline, greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { type PathPoint, unwrapLongitudePath } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { createFlightLayer } from '../map/fleet/drawFlightsOnMap.ts';
import { crewFlightStyle } from '../map/fleet/flightStyles.ts';
import { addMarker, createGameMap, fitPath, textElement } from '../map/gameMap.ts';
import { createShapes, line } from '../map/shapes.ts';

type Place = Pick<Airport, 'icao' | 'lat' | 'lon'>;

/** Pixels. Leaves room for the names above both ends of the route, and for the buttons in two corners. */
const room = { left: 160, top: 42, right: 150, bottom: 30 };

export const createRouteMap = (container: HTMLElement, dep: Place, arr: Place) => {
  const map = createGameMap(container, { hasButtons: false });
  const [route, flown] = [createShapes(map), createShapes(map)];
  const direct = greatCircleRoute(dep, arr);
  let shown = direct;
  const showWholeRoute = () => {
    if (container.clientWidth > 0) fitPath(map, shown, room);
  };

  const showPlan = (fixes: readonly Position[] | null): void => {
    const hasPlan = fixes !== null && fixes.length >= 2;
    // Adds both airports, because a flight plan might leave them out.
    shown = hasPlan ? greatCirclePolyline([dep, ...fixes, arr].map(({ lat, lon }): PathPoint => [lat, lon])) : direct;
    route.show([
      hasPlan
        ? line(shown, { color: '#4ac8ff', width: 2, opacity: 0.8 })
        : line(shown, { color: '#4a90d9', width: 2, dash: [4, 1.5], opacity: 0.85 }),
    ]);
    showWholeRoute();
  };
  showPlan(null);
  for (const [place, kind] of [[dep, 'departure'] as const, [arr, 'arrival'] as const])
    addMarker(map, place, textElement(`route-pin ${kind}`, msfsAirportCode(place.icao)), { level: 3 });
  // Fits the route into the map again when the window's size changes, or when a hidden map is shown again.
  map.on('resize', showWholeRoute);

  return {
    map,
    /** Shows the flights of the company's hired crews. */
    crews: createFlightLayer(map, crewFlightStyle),
    remove: () => map.remove(),
    /** Draws a flight plan in place of the direct line. Without one, the direct line returns. */
    showPlan,
    /** Draws where the player's aircraft has been. */
    showTrail: (trail: readonly (readonly [lat: number, lon: number])[]) => {
      const path = unwrapLongitudePath(trail);
      flown.show(path.length < 2 ? [] : [line(path, { color: '#ffa726', width: 2.5, opacity: 0.9 })]);
    },
  };
};
