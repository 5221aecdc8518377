/** Draws the company's flights on any map: the route of each, and the aircraft where it is now. */
import { CRS, LayerGroup, type Map as LeafletMap, latLng, type Marker, marker, type PathOptions, type Point } from 'leaflet';
import { greatCircleFlight } from '../../../rules/flight/greatCircle.ts';
import { nearestWorldLongitude, type PathPoint } from '../../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Position } from '../../../rules/records/columnTypes.ts';
import { createAircraftSymbol } from '../aircraftSymbol.ts';
import { onMapMove, onMarkerPress, setMarkerTooltip } from '../gameMap.ts';
import { arrangeLabels } from '../mapLabels.ts';
import { createRoute, type RouteEnds, type RouteStyle } from '../routes.ts';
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
  /** How far the aircraft lies above other markers, or below them when negative. */
  readonly zIndexOffset: number;
  /** How the chosen route's line is drawn. If this is given, only the chosen route shows the airports at its ends. */
  readonly chosen?: PathOptions;
}

/** Returns where the aircraft is drawn, and its direction on the map in degrees clockwise from the top. */
export const projectAiOverlay = (from: Position, to: Position, progress: number, referenceLongitude: number) => {
  const { aircraft, direction } = greatCircleFlight(from, to, progress, referenceLongitude);
  const [before, after] = direction.map((point: PathPoint) => CRS.EPSG3857.project(latLng(point)));
  const heading = before && after ? (Math.atan2(after.x - before.x, after.y - before.y) * 180) / Math.PI : 0;
  return { aircraft, bearing: (heading + 360) % 360 };
};

interface Drawn {
  readonly flight: CompanyFlight;
  readonly route: ReturnType<typeof createRoute>;
  readonly aircraft: Marker;
  readonly symbol: ReturnType<typeof createAircraftSymbol>;
}

/** Returns a string that changes only when the flight has to be drawn again, and not when its aircraft moves on. */
const routeOf = ({ from, to, toIcao, name, title }: CompanyFlight): string =>
  JSON.stringify([from.lat, from.lon, to.lat, to.lon, toIcao, name, title]);

export const createFlightLayer = (map: LeafletMap, style: FlightStyle, onChoose?: (id: number, at: Point) => void) => {
  const drawn = new Map<number, Drawn>();
  const all = new LayerGroup().addTo(map);
  let chosen: number | null = null;

  const showChoice = ({ flight, route }: Drawn): void => {
    if (!style.chosen) return;
    const isChosen = flight.id === chosen;
    route.line.setStyle(isChosen ? style.chosen : style.line);
    if (isChosen) route.layers.addLayer(route.ends);
    else route.layers.removeLayer(route.ends);
  };

  const moveAircraft = ({ flight, aircraft, symbol }: Drawn, centre: number): void => {
    const place = projectAiOverlay(flight.from, flight.to, flight.progress, centre);
    symbol.turn(place.bearing);
    symbol.glideTo(map, aircraft, place.aircraft);
  };

  const remove = ({ flight, route, aircraft }: Drawn): void => {
    all.removeLayer(route.layers).removeLayer(aircraft);
    drawn.delete(flight.id);
  };

  const draw = (flight: CompanyFlight): void => {
    const route = createRoute(flight, style);
    const symbol = createAircraftSymbol(style.className, flight.name);
    const aircraft = marker([0, 0], { icon: symbol.icon, zIndexOffset: style.zIndexOffset, keyboard: Boolean(onChoose) });
    setMarkerTooltip(aircraft, flight.title);
    if (onChoose) onMarkerPress(aircraft, () => onChoose(flight.id, map.latLngToContainerPoint(aircraft.getLatLng())));
    const entry = { flight, route, aircraft, symbol };
    const centre = map.getCenter().lng;
    route.turnTo(centre);
    moveAircraft(entry, centre);
    all.addLayer(route.layers).addLayer(aircraft);
    drawn.set(flight.id, entry);
    showChoice(entry);
  };

  const unfollow = onMapMove(map, (centre) => {
    for (const entry of drawn.values()) {
      // The map repeats the world to the east and west. If the route is already in the copy of the world that is in view, it
      // stays there.
      const start = (entry.route.line.getLatLngs() as { lng: number }[])[0]?.lng ?? centre;
      if (nearestWorldLongitude(start, centre) === start) continue;
      entry.route.turnTo(centre);
      moveAircraft(entry, centre);
    }
  });

  const arrange = () => arrangeLabels(map);
  map.on('moveend', arrange);

  return {
    show: (flights: readonly CompanyFlight[]): void => {
      for (const entry of [...drawn.values()]) if (!flights.some(({ id }) => id === entry.flight.id)) remove(entry);
      for (const flight of flights) {
        const before = drawn.get(flight.id);
        if (before && routeOf(before.flight) === routeOf(flight)) {
          const entry = { ...before, flight };
          drawn.set(flight.id, entry);
          moveAircraft(entry, map.getCenter().lng);
        } else {
          if (before) remove(before);
          draw(flight);
        }
      }
      arrange();
    },
    choose: (id: number | null): void => {
      chosen = id;
      for (const entry of drawn.values()) showChoice(entry);
      arrange();
    },
    remove: (): void => {
      unfollow();
      map.off('moveend', arrange);
      all.remove();
    },
  };
};
