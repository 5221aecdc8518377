/**
 * Some aircraft exist only in the save, because the save is older than the game server. Moves these aircraft. The main process
 * and the server move all others, so code must check `isAircraftUnknownToServer` before it changes what an aircraft does.
 */

import { type AircraftEvent, computeAircraftColumnsAfterEvent } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import { lifecycleChangedFields, lifecycleSnapshot } from '../../rules/fleet/aircraftStateBeforeAndAfterChange.ts';
import { ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { estimateAiHubMoveDurations, hubMoveDurationMs } from '../../rules/fleet/timeToMoveAircraftToHub.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { logFerryArrived, logFerryStart } from './eventLogLines.ts';
import { announceAircraftBackAtHub } from './maintenanceMails.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';
import { findAircraft, usePlayerStore } from './playerStore.ts';
import { writeSave } from './readAndWriteSave.ts';
import { useStaffStore } from './staffStore.ts';

type Columns = Partial<OwnedAircraftRow & OwnedAircraft>;

export const isAircraftUnknownToServer = ({ server_instance_id }: Pick<OwnedAircraft, 'server_instance_id'>): boolean =>
  !server_instance_id;

export const changeAircraftWithoutServer = (id: number, columns: Columns): void => {
  usePlayerStore.getState().patchAircraft(id, columns);
  writeSave((save) => save.upsertAircraft({ id, ...columns }));
};

/** The names that some events have in the aircraft's audit log. All other events keep their own names there. */
const reasons: Readonly<Partial<Record<AircraftEvent, string>>> = {
  USER_APPROVE_DISPATCH: 'DISPATCH_APPROVED',
  TRANSIT_ARRIVED: 'DELIVERY_COMPLETED',
  FORCE_IDLE: 'LOCAL_RECOVERY_FORCE_IDLE',
  FORCE_AWAITING_APPROVAL: 'LOCAL_RECOVERY_AWAITING_APPROVAL',
};

/**
 * Applies an event to the aircraft, and saves the new state together with the values in `more`. Throws when the aircraft's state
 * forbids the event.
 */
export const applyAircraftEventWithoutServer = (aircraft: OwnedAircraft, event: AircraftEvent, more: Columns = {}): void => {
  const { aiCheckAnchorAt, assignedAircraftId } = usePlayerStore.getState();
  const changes = { ...computeAircraftColumnsAfterEvent(aircraft, event, { now: Date.now(), aiCheckAnchorAt }), ...more };
  changeAircraftWithoutServer(aircraft.id, changes);
  const player_assigned = aircraft.id === assignedAircraftId;
  const before = lifecycleSnapshot({ ...aircraft, player_assigned });
  const after = lifecycleSnapshot({ ...aircraft, ...changes, player_assigned });
  window.aircraftAuditAPI.record({
    event: 'AIRCRAFT_STATE_TRANSITION',
    aircraft_instance_id: null,
    aircraft_id: aircraft.aircraft_id,
    registration: aircraft.registration,
    state_event: event,
    reason: reasons[event] ?? event,
    source: 'playerStore.transitionAircraftState',
    before,
    after,
    changed_fields: lifecycleChangedFields(before, after),
  });
};

/** Moves the aircraft's pilots to this airport. */
const placeCrew = (aircraftId: number, icao: string): void => {
  const { employees } = useStaffStore.getState();
  const isAboard = (each: (typeof employees)[number]) => each.assigned_aircraft_id === aircraftId && each.pilot_slot !== null;
  for (const { hired_id, status } of employees.filter(isAboard)) {
    writeSave((save) => save.assignStaff({ hired_id, assigned_icao: icao, status }));
  }
  useStaffStore.setState({ employees: employees.map((each) => (isAboard(each) ? { ...each, assigned_icao: icao } : each)) });
};

/** Moves the aircraft's crew to this airport. Returns the new values for the aircraft itself, which the caller has to store. */
export const moveCrewAndComputeAircraftColumns = (
  { id, hub_visited }: OwnedAircraft,
  icao: string,
): Pick<OwnedAircraft, 'parked_icao' | 'hub_visited'> => {
  placeCrew(id, icao);
  const isFirstHub = hub_visited === 0 && usePlayerStore.getState().hubIcaos.includes(icao);
  return { parked_icao: icao, hub_visited: isFirstHub ? 1 : hub_visited };
};

const noTransit = {
  transit_from_icao: null,
  transit_to_icao: null,
  transit_eta: null,
  transit_started_at: null,
  transit_from_lat: null,
  transit_from_lon: null,
  ferry_eta: null,
  dealer_icao: null,
  hub_move_eta: null,
} satisfies Columns;

/** Completes the aircraft's delivery, ferry flight or return to the hub at this airport. */
export const landAircraftWithoutServer = (aircraft: OwnedAircraft, icao: string): void => {
  const columns = { ...noTransit, ...moveCrewAndComputeAircraftColumns(aircraft, icao), status: '대기중' } as const;
  if (aircraft.ai_status === 'TRANSIT') applyAircraftEventWithoutServer(aircraft, 'TRANSIT_ARRIVED', columns);
  else changeAircraftWithoutServer(aircraft.id, columns);
  logFerryArrived(formatAircraftLabel(aircraft), icao);
  if (aircraft.hub_move_eta) announceAircraftBackAtHub(aircraft, icao);
};

/** Starts the aircraft's return to the hub. `mission` is the mission that its crew breaks off for this, if any. */
export const sendAircraftHomeWithoutServer = async (
  aircraft: OwnedAircraft,
  hubIcao: string,
  mission?: AiMissionRow,
): Promise<void> => {
  const { id, aircraft_id, category, parked_icao } = aircraft;
  const codes = [parked_icao, hubIcao, ...(mission ? [mission.from_icao, mission.to_icao] : [])];
  const [type, ...airports] = await Promise.all([
    window.aircraftAPI.getById(aircraft_id),
    ...codes.map((icao) => window.airportsAPI.getByIcao(icao)),
  ]);
  const speed = ferrySpeedKts(type?.cruise_speed_kts, category);
  const [from, hub] = airports;
  const places = new Map(airports.flatMap((airport) => (airport ? [[airport.icao, airport] as const] : [])));
  const duration = mission
    ? estimateAiHubMoveDurations(mission, hubIcao, places, speed).nowMs
    : from && hub && hubMoveDurationMs(from, hub, speed);
  if (!duration) throw new Error('HUB_MOVE_TIME_UNKNOWN');
  const now = getUtcNow();
  const eta = new Date(now + duration).toISOString();
  const current = findAircraft(id) ?? aircraft;
  applyAircraftEventWithoutServer(current, current.ai_status === 'ON_MISSION_AI' ? 'USER_FORCE_TRANSIT' : 'USER_TRANSIT_START', {
    hub_move_eta: eta,
    transit_eta: eta,
    transit_started_at: new Date(now).toISOString(),
    transit_from_icao: parked_icao,
    transit_to_icao: hubIcao,
  });
  logFerryStart(formatAircraftLabel(aircraft), parked_icao, hubIcao);
};
