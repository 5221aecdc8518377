/** Draws the route of an offer on a map, with the flights of the company that are under way. */
import { divIcon, type FitBoundsOptions, type Layer, marker, polyline } from 'leaflet';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { greatCirclePolyline, greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { type PathPoint, unwrapLongitudePath } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import { createFlightLayer } from '../map/fleet/drawFlightsOnMap.ts';
import { crewFlightStyle } from '../map/fleet/flightStyles.ts';
import { createGameMap } from '../map/gameMap.ts';

type Place = Pick<Airport, 'icao' | 'lat' | 'lon'>;

const pin = (icao: string, kind: 'departure' | 'arrival'): HTMLElement => {
  const label = document.createElement('span');
  label.className = `route-pin ${kind}`;
  label.textContent = msfsAirportCode(icao);
  return label;
};

/** Pixels. Leaves room for the names above both ends of the route, and for the buttons in two corners. */
const room = { paddingTopLeft: [160, 42], paddingBottomRight: [150, 30], animate: false } satisfies FitBoundsOptions;

export const createRouteMap = (container: HTMLElement, dep: Place, arr: Place) => {
  // A route can lead past the 180° meridian. There the view must not jump to another copy of the world, which lacks the route.
  const map = createGameMap(container, { zoomControl: false, worldCopyJump: false });
  const direct = greatCircleRoute(dep, arr);
  const directLine = polyline(direct, { color: '#4a90d9', weight: 2, dashArray: '6 5', opacity: 0.85 }).addTo(map);
  map.fitBounds(directLine.getBounds(), room);

  // The pins stand at the ends of the line. The map repeats the world, so the airports' own longitudes could put the pins on
  // another copy of it.
  const ends = [
    [direct[0], dep.icao, 'departure'],
    [direct.at(-1), arr.icao, 'arrival'],
  ] as const;
  for (const [point, icao, kind] of ends) {
    const icon = divIcon({ className: '', html: pin(icao, kind), iconSize: [56, 32], iconAnchor: [28, 32] });
    if (point) marker(point, { icon, zIndexOffset: 1500, interactive: false, keyboard: false }).addTo(map);
  }

  // Fits the route into the map again when the window's size changes, or when a hidden map is shown again.
  let shown = directLine.getBounds();
  const resize = new ResizeObserver(() => {
    if (container.clientWidth === 0) return;
    map.invalidateSize({ animate: false });
    map.fitBounds(shown, room);
  });
  resize.observe(container);

  let planLine: Layer | undefined;
  let trailLine: Layer | undefined;

  return {
    map,
    /** Shows the flights of the company's hired crews. */
    crews: createFlightLayer(map, crewFlightStyle),
    remove: () => {
      resize.disconnect();
      map.remove();
    },
    /** Draws a flight plan in place of the direct line. Without one, the direct line returns. */
    showPlan: (fixes: readonly Position[] | null) => {
      planLine?.remove();
      if (!fixes || fixes.length < 2) {
        directLine.addTo(map);
        shown = directLine.getBounds();
        return;
      }
      directLine.remove();
      const path = greatCirclePolyline(
        // Adds both airports, because a flight plan might leave them out.
        [dep, ...fixes, arr].map(({ lat, lon }): PathPoint => [lat, lon]),
        map.getCenter().lng,
      );
      const line = polyline(path, { color: '#4ac8ff', weight: 2, opacity: 0.8 }).addTo(map);
      planLine = line;
      shown = line.getBounds();
      map.fitBounds(shown, room);
    },
    /** Draws where the player's aircraft has been. */
    showTrail: (trail: readonly (readonly [lat: number, lon: number])[]) => {
      trailLine?.remove();
      if (trail.length < 2) return;
      const path = unwrapLongitudePath(
        trail.map(([lat, lon]): PathPoint => [lat, lon]),
        map.getCenter().lng,
      );
      trailLine = polyline(path, { color: '#ffa726', weight: 2.5, opacity: 0.9 }).addTo(map);
    },
  };
};
