/** Draws the shortest way between two places, with a dot at each end. */
import { circleMarker, type LatLngExpression, LayerGroup, marker, type PathOptions, polyline } from 'leaflet';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { createIconFromHtmlElement, textElement } from './gameMap.ts';

export interface RouteStyle {
  /** The colour of the dots and airport codes at both ends. */
  readonly color: string;
  readonly line: PathOptions;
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

const codeMarker = (icao: string, color: string) => {
  const code = textElement('route-code', msfsAirportCode(icao));
  code.style.color = color;
  return marker([0, 0], { icon: createIconFromHtmlElement(code, 0), interactive: false, keyboard: false });
};

/** Creates a route that can't be clicked. */
export const createRoute = ({ from, to, fromIcao, toIcao }: RouteEnds, { color, line: lineStyle, dot }: RouteStyle) => {
  const line = polyline([], { ...lineStyle, interactive: false });
  const dots = [0, 1].map(() =>
    circleMarker([0, 0], { radius: dot, color: '#000', weight: 1.5, fillColor: color, fillOpacity: 1, interactive: false }),
  );
  const codes = [fromIcao, toIcao].map((icao) => (icao ? codeMarker(icao, color) : null));
  const ends = new LayerGroup([...dots, ...codes.filter((code) => code !== null)]);
  return {
    layers: new LayerGroup([line, ends]),
    line,
    ends,
    /** The map repeats the world to the east and west. Moves the route into the copy that is nearest to `longitude`. */
    turnTo: (longitude: number): void => {
      const path = greatCircleRoute(from, to, longitude);
      line.setLatLngs(path);
      for (const [index, point] of [path[0], path.at(-1)].entries()) {
        const place: LatLngExpression = point ?? [from.lat, from.lon];
        dots[index]?.setLatLng(place);
        codes[index]?.setLatLng(place);
      }
    },
  };
};
