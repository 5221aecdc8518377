/** The way of an offer on a map, with the flights of the company that are under way. */
import { map as createMap, divIcon, type Layer, layerGroup, marker, polyline } from 'leaflet';
import { greatCirclePolyline, greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { type PathPoint, unwrapLongitudePath } from '../../rules/flight/longitudes.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { Position } from '../../rules/records/columns.ts';
import { msfsAirportCode } from '../../rules/staff/airportCode.ts';
import { createMapBaseLayer, type MapTileOption } from '../map/baseLayers.ts';
import { WORLD_COPY_MAP_OPTIONS } from '../map/worldCopies.ts';
import { type CrewFlight, drawCrewFlight } from './crewFlights.ts';

type Place = Pick<Airport, 'icao' | 'lat' | 'lon'>;

const pin = (icao: string, kind: 'departure' | 'arrival'): HTMLElement => {
  const label = document.createElement('span');
  label.className = `route-pin ${kind}`;
  label.textContent = msfsAirportCode(icao);
  return label;
};

export const createRouteMap = (container: HTMLElement, dep: Place, arr: Place) => {
  const map = createMap(container, { ...WORLD_COPY_MAP_OPTIONS, zoomControl: false, attributionControl: true });
  map.attributionControl.setPrefix(false);
  const direct = greatCircleRoute(dep, arr);
  const directLine = polyline(direct, { color: '#4a90d9', weight: 2, dashArray: '6 5', opacity: 0.85 }).addTo(map);
  map.fitBounds(directLine.getBounds(), { padding: [30, 30], animate: false });

  // Both stand at the line's ends, on its copy of the world.
  const ends = [
    [direct[0], dep.icao, 'departure'],
    [direct.at(-1), arr.icao, 'arrival'],
  ] as const;
  for (const [point, icao, kind] of ends) {
    const icon = divIcon({ className: '', html: pin(icao, kind), iconSize: [56, 32], iconAnchor: [28, 32] });
    if (point) marker(point, { icon, zIndexOffset: 1500, interactive: false, keyboard: false }).addTo(map);
  }

  let baseLayer: Layer | undefined;
  let planLine: Layer | undefined;
  let trailLine: Layer | undefined;
  const crews = layerGroup().addTo(map);
  let flights: readonly CrewFlight[] = [];
  const drawCrews = () => {
    crews.clearLayers();
    for (const layer of flights.flatMap((flight) => drawCrewFlight(map, flight))) crews.addLayer(layer);
  };
  // Another copy of the world may have come into view.
  map.on('moveend', drawCrews);

  return {
    remove: () => {
      map.remove();
    },
    showBaseLayer: (option: MapTileOption) => {
      baseLayer?.remove();
      baseLayer = createMapBaseLayer(option).addTo(map);
    },
    /** Of a loaded flight plan, in place of the direct way. */
    showPlan: (fixes: readonly Position[] | null) => {
      planLine?.remove();
      if (!fixes || fixes.length < 2) {
        directLine.addTo(map);
        return;
      }
      directLine.remove();
      const path = greatCirclePolyline(
        // Plans may leave out the airports.
        [dep, ...fixes, arr].map(({ lat, lon }): PathPoint => [lat, lon]),
        map.getCenter().lng,
      );
      const line = polyline(path, { color: '#4ac8ff', weight: 2, opacity: 0.8 }).addTo(map);
      planLine = line;
      map.fitBounds(line.getBounds(), { padding: [20, 20], animate: false });
    },
    /** Where the player's aircraft has been. */
    showTrail: (trail: readonly (readonly [lat: number, lon: number])[]) => {
      trailLine?.remove();
      if (trail.length < 2) return;
      const path = unwrapLongitudePath(
        trail.map(([lat, lon]): PathPoint => [lat, lon]),
        map.getCenter().lng,
      );
      trailLine = polyline(path, { color: '#ffa726', weight: 2.5, opacity: 0.9 }).addTo(map);
    },
    showCrews: (shown: readonly CrewFlight[]) => {
      flights = shown;
      drawCrews();
    },
  };
};
