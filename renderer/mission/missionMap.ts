/** Draws the map of a mission: its route, the way that has been flown, and the aircraft. */
import { DivIcon, type LatLng, layerGroup, type Marker, marker, type Polyline, polyline } from 'leaflet';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { calcBearing, greatCirclePolyline, greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { nearestWorldLongitude, type PathPoint, unwrapLongitudePath } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { createGameMap } from '../map/gameMap.ts';
import { isValidPosition } from '../map/own/flownAircraftMarker.ts';
import type { MapPoint, PlannedWaypoint } from '../state/missionStoreTypes.ts';
import { createDeferredFitBoundsQueue } from './mapFitQueue.ts';

type Ends = readonly [departure: Airport, arrival: Airport];

const planned = { color: '#4ac8ff', weight: 2, opacity: 0.8 };
const direct = { color: 'rgb(74 144 217 / 0.55)', weight: 2, dashArray: '6 4' };
const flown = { color: '#ffa726', weight: 2.5, opacity: 0.9 };
/** How many pixels an airport's label stands above the airport, so that an aircraft there doesn't hide it. */
const ABOVE_AIRCRAFT = 28;
const FIT_PADDING: [number, number] = [44, 44];
/** The zoom level from which the map names the fixes of the flight plan. */
const FIX_NAMES_ZOOM = 8;

/**
 * Returns an icon whose text is centred on the marked position, or `above` pixels higher. The text is never read as HTML, because
 * names come from outside the game.
 */
const label = (text: string, className: string, iconSize: [number, number], above = 0): DivIcon => {
  const element = document.createElement('span');
  element.textContent = text;
  const [width, height] = iconSize;
  return new DivIcon({ html: element, className, iconSize, iconAnchor: [width / 2, height / 2 + above] });
};

const pointOf = ({ lat, lon }: Airport): PathPoint => [lat, lon];

const pointsOf = (line: Polyline | undefined): LatLng[] => (line?.getLatLngs() ?? []) as LatLng[];

export const createMissionMap = (container: HTMLElement) => {
  const map = createGameMap(container, { zoomAnimation: false, center: [20, 0], zoom: 2, minZoom: 2, maxZoom: 14 });
  const fits = createDeferredFitBoundsQueue();
  const fixNames = layerGroup();
  const sign = label('✈', 'flown-aircraft', [24, 24]);
  let ends: Ends | null = null;
  let airports: readonly Marker[] = [];
  let fixes: readonly PlannedWaypoint[] = [];
  let route: Polyline | undefined;
  let trail: Polyline | undefined;
  let drawnTrail: readonly MapPoint[] = [];
  let aircraft: { readonly marker: Marker; readonly sample: ReceivedFlightData; readonly heading: number } | undefined;
  let isShown = false;
  /** Whether the map has just been out of sight. If the flight has begun, the map then moves to the aircraft. */
  let recentres = false;

  const centre = (): number => map.getCenter().lng;
  const move = (one: Marker | undefined, lat: number, lng: number): void => {
    if (one && !one.getLatLng().equals([lat, lng])) one.setLatLng([lat, lng]);
  };
  const turnLine = (line: Polyline | undefined): void => {
    const points = pointsOf(line);
    const [first] = points;
    const shift = first ? nearestWorldLongitude(first.lng, centre()) - first.lng : 0;
    if (shift !== 0) line?.setLatLngs(points.map(({ lat, lng }) => [lat, lng + shift]));
  };

  const drawFixNames = (): void => {
    fixNames.clearLayers();
    const first = pointsOf(route)[0]?.lng ?? centre();
    const path = unwrapLongitudePath(
      fixes.map(({ lat, lon }): PathPoint => [lat, lon]),
      first,
    );
    fixes.forEach(({ ident }, index) => {
      const place = path[index];
      if (place && ident)
        marker(place, { icon: label(ident, 'fix-name', [0, 0]), interactive: false, keyboard: false }).addTo(fixNames);
    });
  };
  const showFixNames = (): void => {
    if (map.getZoom() >= FIX_NAMES_ZOOM) fixNames.addTo(map);
    else fixNames.remove();
  };

  /** Moves everything into the copy of the world that is in view. The map repeats the world to the east and west. */
  const reproject = (): void => {
    turnLine(route);
    turnLine(trail);
    const line = pointsOf(route);
    ends?.forEach(({ lat, lon }, index) => {
      move(airports[index], lat, nearestWorldLongitude(lon, line.at(-index)?.lng ?? centre()));
    });
    if (aircraft) {
      const { latitude, longitude } = aircraft.sample;
      move(aircraft.marker, latitude, nearestWorldLongitude(longitude, centre()));
    }
    drawFixNames();
  };
  map.on('moveend zoomend', reproject);
  map.on('zoomend', showFixNames);

  const isVisible = (): boolean => isShown && container.clientWidth > 0 && container.clientHeight > 0;
  const resize = new ResizeObserver(() => {
    map.invalidateSize({ animate: false });
    if (isVisible()) fits.flush();
  });
  resize.observe(container);

  return {
    map,
    /** Draws the flight plan, or the shortest way if there is none. */
    showRoute: (between: Ends, waypoints: readonly MapPoint[] | null, plannedFixes: readonly PlannedWaypoint[] | null): void => {
      const [departure, arrival] = between;
      const isPlanned = waypoints !== null && waypoints.length >= 2;
      ends = between;
      fixes = isPlanned ? (plannedFixes ?? []) : [];
      route?.remove();
      // The airports are added, because the waypoints of a flight plan may leave them out.
      const path = isPlanned
        ? greatCirclePolyline(
            [pointOf(departure), ...waypoints.map(([lat, lon]): PathPoint => [lat, lon]), pointOf(arrival)],
            centre(),
          )
        : greatCircleRoute(departure, arrival, centre());
      route = polyline(path, { ...(isPlanned ? planned : direct), interactive: false }).addTo(map);
      for (const one of airports) one.remove();
      airports = between.map(({ icao, lat, lon }, index) =>
        marker([lat, lon], {
          icon: label(msfsAirportCode(icao), `end-label ${index === 0 ? 'from' : 'to'}`, [60, 26], ABOVE_AIRCRAFT),
          interactive: false,
          keyboard: false,
        }).addTo(map),
      );
      const bounds = route.getBounds();
      fits.runOrDefer(isVisible(), () => map.fitBounds(bounds, { padding: FIT_PADDING, animate: false }));
      reproject();
      showFixNames();
    },

    showTrail: (points: readonly MapPoint[]): void => {
      if (points === drawnTrail) return;
      drawnTrail = points;
      if (points.length < 2) {
        trail?.remove();
        trail = undefined;
        return;
      }
      const path = unwrapLongitudePath(
        points.map(([lat, lon]): PathPoint => [lat, lon]),
        centre(),
      );
      if (trail) trail.setLatLngs(path);
      else trail = polyline(path, { ...flown, interactive: false }).addTo(map);
    },

    /** Before the flight has begun, the aircraft can be far away from the route, so the map stays at the route. */
    showAircraft: (sample: ReceivedFlightData | null, hasBegun: boolean): void => {
      if (!sample) {
        aircraft?.marker.remove();
        aircraft = undefined;
        return;
      }
      if (!isValidPosition(sample)) return;
      const { latitude, longitude } = sample;
      const before = aircraft?.sample;
      if (before?.latitude === latitude && before.longitude === longitude && !recentres) return;
      const place: [number, number] = [latitude, nearestWorldLongitude(longitude, centre())];
      const moved =
        before && sample.groundSpeed >= 3 ? calcBearing(positionOfSample(before), positionOfSample(sample)) : Number.NaN;
      const heading = [sample.heading, moved].find(Number.isFinite) ?? aircraft?.heading ?? 0;
      const drawn = aircraft?.marker ?? marker(place, { icon: sign, interactive: false, keyboard: false, zIndexOffset: 1000 });
      if (sign.options.html instanceof HTMLElement) sign.options.html.style.rotate = `${heading - 90}deg`;
      drawn.setLatLng(place).addTo(map);
      aircraft = { marker: drawn, sample, heading };
      // `recentres` is checked first, because asking for the size of the map makes the browser compute its layout.
      if (recentres && isVisible()) {
        recentres = false;
        if (hasBegun) map.setView(place, map.getZoom(), { animate: false });
      }
    },

    setShown: (shown: boolean): void => {
      recentres ||= isShown && !shown;
      isShown = shown;
      if (!shown) return;
      map.invalidateSize({ animate: false });
      if (isVisible()) fits.flush();
    },
    remove: (): void => {
      resize.disconnect();
      map.remove();
    },
  };
};

export type MissionMapRenderer = ReturnType<typeof createMissionMap>;
