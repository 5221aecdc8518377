/** Draws the map of a mission: its route, the way that has been flown, and the aircraft. */
import type { Marker } from 'maplibre-gl';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { calcBearing, greatCirclePolyline, greatCircleRoute } from '../../rules/flight/greatCircle.ts';
import { type PathPoint, unwrapLongitudePath } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { addMarker, createGameMap, fitPath, getZoomLevel, moveMarker, textElement } from '../map/gameMap.ts';
import { isValidPosition } from '../map/own/flownAircraftMarker.ts';
import { createShapes, type LineStyle, line } from '../map/shapes.ts';
import type { MapPoint, PlannedWaypoint } from '../state/missionStoreTypes.ts';
import { createDeferredFitBoundsQueue } from './mapFitQueue.ts';

type Ends = readonly [departure: Airport, arrival: Airport];

const planned: LineStyle = { color: '#4ac8ff', width: 2, opacity: 0.8 };
const direct: LineStyle = { color: 'rgba(74,144,217,0.55)', width: 2, dash: [4, 1] };
const flown: LineStyle = { color: '#ffa726', width: 2.5, opacity: 0.9 };
/** How many pixels an airport's label stands above the airport, so that an aircraft there doesn't hide it. */
const ABOVE_AIRCRAFT = 28;
/**
 * The aircraft's symbol hides this many pixels at the end of the trail. Until the trail has grown by more, it isn't drawn again,
 * because the map draws itself anew each time.
 */
const HIDDEN_BY_AIRCRAFT = 8;
const FIT_PADDING = 44;
/** The zoom level from which the map names the fixes of the flight plan. */
const FIX_NAMES_ZOOM = 8;

const pointOf = ({ lat, lon }: Airport): PathPoint => [lat, lon];

export const createMissionMap = (container: HTMLElement) => {
  const map = createGameMap(container, { center: { lat: 20, lon: 0 }, zoom: 2, minZoom: 2, maxZoom: 14 });
  const fits = createDeferredFitBoundsQueue();
  const [route, trail] = [createShapes(map), createShapes(map)];
  const sign = textElement('flown-aircraft', '✈');
  let airports: readonly Marker[] = [];
  let fixNames: readonly Marker[] = [];
  let drawnTrail: readonly MapPoint[] = [];
  let aircraft: { readonly marker: Marker; readonly sample: ReceivedFlightData; readonly heading: number } | undefined;
  let isShown = false;
  /** Whether the map has just been out of sight. If the flight has begun, the map then moves to the aircraft. */
  let recentres = false;

  const showFixNames = (): void => {
    container.classList.toggle('with-fix-names', getZoomLevel(map) >= FIX_NAMES_ZOOM);
  };
  map.on('zoomend', showFixNames);

  const isVisible = (): boolean => isShown && container.clientWidth > 0 && container.clientHeight > 0;
  const flush = (): void => {
    if (isVisible()) fits.flush();
  };
  map.on('resize', flush);

  return {
    map,
    /** Draws the flight plan, or the shortest way if there is none. */
    showRoute: (between: Ends, waypoints: readonly MapPoint[] | null, fixes: readonly PlannedWaypoint[] | null): void => {
      const [departure, arrival] = between;
      const isPlanned = waypoints !== null && waypoints.length >= 2;
      // The airports are added, because the waypoints of a flight plan may leave them out.
      const path = isPlanned
        ? greatCirclePolyline([pointOf(departure), ...waypoints, pointOf(arrival)])
        : greatCircleRoute(departure, arrival);
      route.show([line(path, isPlanned ? planned : direct)]);
      for (const marker of [...airports, ...fixNames]) marker.remove();
      airports = between.map((airport, index) =>
        addMarker(map, airport, textElement(`end-label ${index === 0 ? 'from' : 'to'}`, msfsAirportCode(airport.icao)), {
          offset: [0, -ABOVE_AIRCRAFT],
        }),
      );
      fixNames = (isPlanned ? (fixes ?? []) : []).flatMap((fix) =>
        fix.ident ? [addMarker(map, fix, textElement('fix-name', fix.ident))] : [],
      );
      showFixNames();
      fits.runOrDefer(isVisible(), () => fitPath(map, path, FIT_PADDING));
    },

    showTrail: (points: readonly MapPoint[]): void => {
      if (points === drawnTrail) return;
      const [before, now] = [drawnTrail.at(-1), points.at(-1)].map((end) => end && map.project({ lat: end[0], lon: end[1] }));
      const hasGrown = points.length >= drawnTrail.length;
      if (hasGrown && before && now && before.dist(now) < HIDDEN_BY_AIRCRAFT) return;
      drawnTrail = points;
      const path = unwrapLongitudePath(points);
      trail.show(path.length < 2 ? [] : [line(path, flown)]);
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
      const place = positionOfSample(sample);
      const moved = before && sample.groundSpeed >= 3 ? calcBearing(positionOfSample(before), place) : Number.NaN;
      const heading = [sample.heading, moved].find(Number.isFinite) ?? aircraft?.heading ?? 0;
      sign.style.rotate = `${heading - 90}deg`;
      const marker = aircraft ? moveMarker(aircraft.marker, place) : addMarker(map, place, sign, { level: 3 });
      aircraft = { marker, sample, heading };
      // `recentres` is checked first, because asking for the size of the map makes the browser compute its layout.
      if (recentres && isVisible()) {
        recentres = false;
        if (hasBegun) map.jumpTo({ center: place });
      }
    },

    setShown: (shown: boolean): void => {
      recentres ||= isShown && !shown;
      isShown = shown;
      if (!shown) return;
      map.resize();
      flush();
    },
    remove: () => map.remove(),
  };
};

export type MissionMapRenderer = ReturnType<typeof createMissionMap>;
