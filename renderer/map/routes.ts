/** Draws the shortest way between two places, with a dot at each end. */
import type { Marker } from 'maplibre-gl';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { addMarker, type GameMap, textElement } from './gameMap.ts';
import { createShapes, dot, type LineStyle, line } from './shapes.ts';

export interface RouteStyle {
  /** The colour of the dots and airport codes at both ends. */
  readonly color: string;
  readonly line: LineStyle;
  /** The radius of the dots at both ends, in pixels. */
  readonly dot: number;
}

export interface RouteEnds {
  readonly from: Position;
  readonly to: Position;
  /** The airport codes to show at the ends. An end without a code shows only its dot. */
  readonly fromIcao?: string | null;
  readonly toIcao?: string | null;
}

/** Returns the route's line and dots. */
export const routeShapes = ({ from, to }: RouteEnds, style: RouteStyle, hasDots = true) => [
  line(greatCircleRoute(from, to), style.line),
  ...(hasDots ? [from, to].map((end) => dot(end, { color: style.color, radius: style.dot, borderWidth: 1.5 })) : []),
];

/** Adds the airport codes at the ends of the route. */
export const addRouteCodes = (map: GameMap, { from, to, fromIcao, toIcao }: RouteEnds, { color }: RouteStyle): Marker[] =>
  (
    [
      [from, fromIcao],
      [to, toIcao],
    ] as const
  ).flatMap(([place, icao]) => {
    if (!icao) return [];
    const code = textElement('route-code', msfsAirportCode(icao));
    code.style.color = color;
    return [addMarker(map, place, code)];
  });

/** Draws routes with the airport codes at their ends. Returns the function that removes them. */
export const addRoutes = (map: GameMap, routes: readonly RouteEnds[], style: RouteStyle): (() => void) => {
  const shapes = createShapes(map);
  shapes.show(routes.flatMap((route) => routeShapes(route, style)));
  const codes = routes.flatMap((route) => addRouteCodes(map, route, style));
  return () => {
    shapes.remove();
    for (const code of codes) code.remove();
  };
};
