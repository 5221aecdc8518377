/** Draws the company's flights on any map: the route of each, and the aircraft where it is now. */
import { type Marker, MercatorCoordinate, type Point } from 'maplibre-gl';
import { greatCircleFlight } from '../../../rules/flight/greatCircle.ts';
import type { PathPoint } from '../../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Position } from '../../../rules/records/columnTypes.ts';
import { createAircraftSymbol } from '../aircraftSymbol.ts';
import { addMarker, type GameMap, onMarkerPress, setMarkerTooltip } from '../gameMap.ts';
import { arrangeLabels } from '../mapLabels.ts';
import { addRouteCodes, type RouteEnds, type RouteStyle, routeShapes } from '../routes.ts';
import { createShapes, type LineStyle } from '../shapes.ts';
import './fleet.css';

export interface CompanyFlight extends RouteEnds {
  /** The id of the mission's database row. For a flight without a mission, the id of the aircraft. */
  readonly id: number;
  readonly aircraftId: number;
  /** How much of the route the aircraft has flown, from 0 to 1. */
  readonly progress: number;
  /** The text beside the aircraft. */
  readonly name: string;
  /** The text of the tooltip. */
  readonly title: string;
}

export interface FlightStyle extends RouteStyle {
  readonly className: string;
  /** The aircraft lies above the markers with a smaller number. */
  readonly level: number;
  /** How the chosen route's line is drawn. If this is given, only the chosen route shows the airports at its ends. */
  readonly chosen?: LineStyle;
}

/** Returns where the aircraft is drawn, and its direction on the map in degrees clockwise from the top. */
export const projectAiOverlay = (from: Position, to: Position, progress: number) => {
  const { aircraft, direction } = greatCircleFlight(from, to, progress);
  const [before, after] = direction.map(([lat, lon]: PathPoint) => MercatorCoordinate.fromLngLat({ lat, lon }));
  const heading = before && after ? (Math.atan2(after.x - before.x, before.y - after.y) * 180) / Math.PI : 0;
  return { aircraft: { lat: aircraft[0], lon: aircraft[1] }, bearing: (heading + 360) % 360 };
};

interface Drawn {
  readonly flight: CompanyFlight;
  readonly aircraft: Marker;
  readonly symbol: ReturnType<typeof createAircraftSymbol>;
}

/** Returns a string that changes only when the flight has to be drawn again, and not when its aircraft moves on. */
const routeOf = ({ id, from, to, toIcao, name, title }: CompanyFlight): string =>
  JSON.stringify([id, from.lat, from.lon, to.lat, to.lon, toIcao, name, title]);

export const createFlightLayer = (map: GameMap, style: FlightStyle, onChoose?: (id: number, at: Point) => void) => {
  const drawn = new Map<number, Drawn>();
  const routes = createShapes(map);
  let codes: readonly Marker[] = [];
  let chosen: number | null = null;

  const drawRoutes = (): void => {
    for (const code of codes) code.remove();
    const flights = [...drawn.values()].map(({ flight }) => flight);
    const hasEnds = ({ id }: CompanyFlight) => !style.chosen || id === chosen;
    const lineOf = ({ id }: CompanyFlight) => (id === chosen && style.chosen) || style.line;
    routes.show(flights.flatMap((flight) => routeShapes(flight, { ...style, line: lineOf(flight) }, hasEnds(flight))));
    codes = flights.filter(hasEnds).flatMap((flight) => addRouteCodes(map, flight, style));
    arrangeLabels(map);
  };

  const moveAircraft = ({ flight, aircraft, symbol }: Drawn): void => {
    const place = projectAiOverlay(flight.from, flight.to, flight.progress);
    symbol.turn(place.bearing);
    symbol.glideTo(map, aircraft, place.aircraft);
  };

  const draw = (flight: CompanyFlight): void => {
    const symbol = createAircraftSymbol(style.className, flight.name);
    const aircraft = addMarker(map, flight.from, symbol.element, { level: style.level });
    setMarkerTooltip(aircraft, flight.title);
    if (onChoose) onMarkerPress(aircraft, () => onChoose(flight.id, map.project(aircraft.getLngLat())));
    drawn.set(flight.id, { flight, aircraft, symbol });
  };

  const { unsubscribe } = map.on('moveend', () => arrangeLabels(map));

  return {
    show: (flights: readonly CompanyFlight[]): void => {
      const wanted = new Set(flights.map(routeOf));
      let hasChanged = false;
      for (const { flight, aircraft } of [...drawn.values()]) {
        if (wanted.has(routeOf(flight))) continue;
        aircraft.remove();
        drawn.delete(flight.id);
        hasChanged = true;
      }
      for (const flight of flights) {
        const before = drawn.get(flight.id);
        if (before) drawn.set(flight.id, { ...before, flight });
        else {
          draw(flight);
          hasChanged = true;
        }
      }
      for (const entry of drawn.values()) moveAircraft(entry);
      if (hasChanged) drawRoutes();
      else arrangeLabels(map);
    },
    choose: (id: number | null): void => {
      chosen = id;
      drawRoutes();
    },
    remove: (): void => {
      unsubscribe();
      routes.remove();
      for (const marker of [...codes, ...[...drawn.values()].map(({ aircraft }) => aircraft)]) marker.remove();
    },
  };
};
