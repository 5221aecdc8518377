/** The flights of hired crews on a map, as they are now. */
import {
  CRS,
  circleMarker,
  divIcon,
  type LatLngTuple,
  type Layer,
  type Map as LeafletMap,
  latLng,
  marker,
  polyline,
} from 'leaflet';
import { greatCircleFlight } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columns.ts';
import { msfsAirportCode } from '../../rules/staff/airportCode.ts';

export interface CrewFlight {
  readonly from: Position;
  readonly to: Position;
  readonly toIcao: string;
  /** 0 to 1. */
  readonly progress: number;
  readonly pilot: string;
}

const SYMBOL = '#4d8dff';
const LINE = 'rgba(77,141,255,0.50)';

/** Degrees clockwise from the map's north. */
const headingOnMap = ([before, after]: readonly [LatLngTuple, LatLngTuple]): number => {
  const [from, to] = [before, after].map((point) => CRS.EPSG3857.project(latLng(point)));
  return from && to ? (Math.atan2(to.x - from.x, to.y - from.y) * 180) / Math.PI : 0;
};

/** Texts are set as such: an icon takes a string for HTML. */
const element = (className: string, text: string): HTMLElement => {
  const span = document.createElement('span');
  span.className = className;
  span.textContent = text;
  return span;
};

/** On the copy of the world that the map shows. */
export const drawCrewFlight = (map: LeafletMap, { from, to, toIcao, progress, pilot }: CrewFlight): Layer[] => {
  const { route, aircraft, direction } = greatCircleFlight(from, to, progress, map.getCenter().lng);
  const [start, end] = [route[0] ?? aircraft, route.at(-1) ?? aircraft];
  const plane = element('crew-plane', '✈');
  // The sign looks to the right.
  plane.style.rotate = `${headingOnMap(direction) - 90}deg`;
  const dot = { radius: 4, color: '#000', weight: 1.5, fillColor: SYMBOL, fillOpacity: 1, interactive: false };
  const label = divIcon({ className: '', html: element('crew-destination', msfsAirportCode(toIcao)), iconAnchor: [-6, 7] });
  return [
    polyline(route, { color: LINE, weight: 2, dashArray: '6 4', opacity: 0.8, interactive: false }),
    ...[start, end].map((point) => circleMarker(point, dot)),
    marker(end, { icon: label, interactive: false, keyboard: false }),
    marker(aircraft, {
      icon: divIcon({ className: '', html: plane, iconSize: [24, 24], iconAnchor: [12, 12] }),
      title: pilot,
      zIndexOffset: 900,
      keyboard: false,
    }),
  ];
};
