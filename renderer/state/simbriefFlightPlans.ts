/** Works with the outside service on which players plan their flights: builds the link to its page, and reads the newest plan. */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { SIMBRIEF_AIRCRAFT, WL_SIMBRIEF_AIRFRAMES, WL_SIMBRIEF_TYPES } from '../../rules/fleet/simbriefAircraftTypeCodes.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import type { FlightData } from '../../rules/records/simulatorMessages.ts';
import { anyObject, type Fields, fittingOrNull, parseAndCheckJson } from '../../rules/valueShapes.ts';
import { t } from '../texts/texts.ts';
import type { PlannedRoute, PlannedWaypoint } from './missionStoreTypes.ts';
import type { AircraftIdentity, AircraftRecognition } from './recogniseSimulatorAircraft.ts';
import { useSimConnectStore } from './simConnectStore.ts';

const identityFields = [
  'title',
  'atcType',
  'atcModel',
  'liveryName',
  'liveryFolder',
] as const satisfies (keyof AircraftIdentity)[];

/** Returns the maker of the engines, General Electric or Rolls-Royce, if the aircraft's names mention exactly one of them. */
const engineMaker = ({ title = '', atcModel = '' }: Partial<FlightData>): 'GE' | 'RR' | null => {
  const words = `${title} ${atcModel}`.toUpperCase().split(/[^A-Z0-9]+/);
  const makers = (['GE', 'RR'] as const).filter((maker) => words.includes(maker));
  return makers.length === 1 ? (makers[0] ?? null) : null;
};

const dedicatedAirframe = (aircraftId: string, live: FlightData): string | undefined => {
  const airframe = WL_SIMBRIEF_AIRFRAMES[aircraftId];
  if (!airframe) return undefined;
  if ('default' in airframe) return airframe.default;
  const maker = engineMaker(live);
  return maker ? airframe[maker] : undefined;
};

/** Returns the planning service's name for the aircraft, but only while it is certain that this aircraft is loaded. */
const recognizedSimbriefAircraftType = (recognition: AircraftRecognition | null, live: FlightData | null): string | undefined => {
  if (!live || !recognition?.matched || recognition.notice) return undefined;
  const { sourceIdentity, aircraft_id } = recognition;
  if (identityFields.some((field) => sourceIdentity[field] !== live[field])) return undefined;
  const type = WL_SIMBRIEF_TYPES[aircraft_id];
  return dedicatedAirframe(aircraft_id, live) ?? (type && SIMBRIEF_AIRCRAFT.has(type) ? type : undefined);
};

export const simbriefDispatchUrl = (
  pilotId: string,
  departure: string,
  arrival: string,
  recognition: AircraftRecognition | null,
): string => {
  const query = new URLSearchParams({ pid: pilotId, orig: msfsAirportCode(departure), dest: msfsAirportCode(arrival) });
  const { bridgeConnected, simConnected, simState, simSessionActive, flightData } = useSimConnectStore.getState();
  const isFlying = bridgeConnected && simConnected && simState === 1 && simSessionActive !== false;
  const type =
    isFlying && isMissionTelemetryFresh(flightData, Date.now())
      ? recognizedSimbriefAircraftType(recognition, flightData)
      : undefined;
  if (type) query.set('type', type);
  return `https://${outsideHosts.flightPlanDispatch}/options/custom?${query}`;
};

const fieldsOf = (value: unknown): Fields => fittingOrNull(anyObject, value) ?? {};
const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/**
 * Reads a coordinate in degrees. Plans use different names for the same field, so this reads the first of `names` that the fix
 * has.
 */
const degreesOf = (fix: Fields, ...names: readonly string[]): number =>
  Number.parseFloat(String(names.map((name) => fix[name]).find((value) => value != null)));

/** Returns the fixes that have a valid position. `raw` is a single fix or a list. */
export const parseSimbriefFixes = (raw: unknown): PlannedWaypoint[] =>
  [raw ?? []].flat().flatMap((each) => {
    const fix = fieldsOf(each);
    const lat = degreesOf(fix, 'pos_lat', 'posLat', 'latitude', 'lat');
    const lon = degreesOf(fix, 'pos_long', 'pos_lon', 'posLon', 'longitude', 'lon');
    return Math.abs(lat) <= 90 && Math.abs(lon) <= 180 ? [{ ident: textOf(fix.ident), lat, lon }] : [];
  });

interface FlightPlan {
  readonly fixes: readonly PlannedWaypoint[];
  /** Length and surface of the runways are missing here. `addRunwayDetails` adds them from the game's data. */
  readonly route: PlannedRoute;
}

const downloadFlightPlan = async (pilotId: string): Promise<string> => {
  const query = new URLSearchParams({ userid: pilotId, json: '1' });
  try {
    return await window.httpAPI.get(`https://${outsideHosts.flightPlans}/api/xml.fetcher.php?${query}`);
  } catch (error) {
    // The service answers with this status if it doesn't know the id, or if the player has never made a plan.
    throw String(error).includes('HTTP_STATUS:400') ? new Error(t('mds_sb_no_plan')) : error;
  }
};

/** Returns the player's newest flight plan. Throws when there is none, or when it can't be loaded. */
export const fetchFlightPlan = async (pilotId: string): Promise<FlightPlan> => {
  const plan = parseAndCheckJson(await downloadFlightPlan(pilotId), anyObject);
  if (!plan) throw new Error('FLIGHT_PLAN_UNREADABLE');
  const [origin, destination, general, navlog] = [plan.origin, plan.destination, plan.general, plan.navlog].map(fieldsOf);
  if (!textOf(origin?.icao_code)) throw new Error(t('mds_sb_no_plan'));
  return {
    fixes: parseSimbriefFixes(navlog?.fix),
    route: {
      route: textOf(general?.route),
      routeSid: textOf(origin?.sid_ident),
      routeStar: textOf(destination?.star_ident),
      routeDeparture: textOf(origin?.icao_code),
      routeArrival: textOf(destination?.icao_code),
      depRwy: textOf(origin?.plan_rwy),
      depSid: textOf(origin?.sid_trans),
      arrRwy: textOf(destination?.plan_rwy),
      arrStar: textOf(destination?.star_trans),
      depLengthFt: null,
      depSurface: null,
      arrLengthFt: null,
      arrSurface: null,
    },
  };
};

const findRunway = (icao: string, ident: string | null) => (ident ? window.airportsAPI.getRunway(icao, ident) : null);

/** Adds length and surface of both runways, which come from the game's data. */
export const addRunwayDetails = async (route: PlannedRoute, departure: string, arrival: string): Promise<PlannedRoute> => {
  const [from, to] = await Promise.all([findRunway(departure, route.depRwy), findRunway(arrival, route.arrRwy)]);
  return {
    ...route,
    depLengthFt: from?.length_ft ?? null,
    depSurface: from?.surface ?? null,
    arrLengthFt: to?.length_ft ?? null,
    arrSurface: to?.surface ?? null,
  };
};

/** Whether the plan has the mission's route. An airport can have several codes, and any of them matches. */
export const isPlanFor = ({ routeDeparture, routeArrival }: PlannedRoute, departure: string, arrival: string): boolean =>
  msfsAirportCode(routeDeparture) === msfsAirportCode(departure) && msfsAirportCode(routeArrival) === msfsAirportCode(arrival);

/** Returns runways and route in one line. The SID and the STAR are added only if the route doesn't name them itself. */
export const formatRoute = ({ route, routeSid, routeStar, depRwy, arrRwy }: PlannedRoute): string => {
  const words = route.trim().split(/\s+/);
  const sid = routeSid?.trim() === words[0] ? '' : routeSid?.trim();
  const star = routeStar?.trim() === words.at(-1) ? '' : routeStar?.trim();
  return [depRwy && `RWY ${depRwy}`, sid, words.join(' '), star, arrRwy && `RWY ${arrRwy}`].filter(Boolean).join(' ');
};
