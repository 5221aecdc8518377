/** Refuses changes to aircraft that are moving, or whose move the server may have begun already. */
import type { Database } from 'better-sqlite3';
import { parseAiSearch } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { PendingRequest } from '../../rules/records/server/callResult.ts';
import { pendingRelocations } from './openRequestsForAircraft.ts';

type HubReturnRefusal =
  | { readonly ok: false; readonly status: 0; readonly code: 'HUB_RETURN_PENDING'; readonly retryable: true }
  | { readonly ok: false; readonly status: 409; readonly code: 'AIRCRAFT_IN_MAINTENANCE'; readonly retryable: false };

type MovingAircraft = Pick<OwnedAircraftRow, 'transit_to_icao' | 'ai_search_json' | 'status' | 'ai_status'>;

/**
 * Returns why these aircraft can't be changed now, or null. `pending` holds the account's open requests. `disposal` tells whether
 * the aircraft are about to be sold, or returned to their lessor.
 */
export const guardAircraftHubReturnConflict = (
  db: Database,
  pending: readonly PendingRequest[],
  instanceIds: readonly string[],
  disposal = false,
): HubReturnRefusal | null => {
  const find = db.prepare<[string], MovingAircraft>(
    'SELECT transit_to_icao, ai_search_json, status, ai_status FROM owned_aircraft WHERE server_instance_id = ?',
  );
  for (const instanceId of new Set(instanceIds)) {
    const aircraft = find.get(instanceId);
    if (disposal && (aircraft?.status === '정비중' || aircraft?.ai_status === 'MAINTENANCE')) {
      return { ok: false, status: 409, code: 'AIRCRAFT_IN_MAINTENANCE', retryable: false };
    }
    if (aircraft?.transit_to_icao || isMovePending(pending, instanceId, aircraft)) {
      return { ok: false, status: 0, code: 'HUB_RETURN_PENDING', retryable: true };
    }
  }
  return null;
};

/**
 * Whether an open request might have made the server move the aircraft: to the hub, or to the airport where the crew's next
 * mission begins.
 */
const isMovePending = (pending: readonly PendingRequest[], instanceId: string, aircraft: MovingAircraft | undefined): boolean =>
  pendingRelocations(pending, instanceId).some(
    ({ kind }) => kind === 'HUB_MOVE' || parseAiSearch(aircraft?.ai_search_json)?.phase === 'ferry',
  );

/**
 * Returns why a crew change isn't possible now, or null. Checks the given aircraft, and those to which the employees are still
 * assigned.
 */
export const guardCrewHubReturnConflict = (
  db: Database,
  pending: readonly PendingRequest[],
  employeeInstanceIds: readonly string[],
  aircraftInstanceIds: readonly string[],
): HubReturnRefusal | null => {
  const left = db
    .prepare<[string], string>(
      `SELECT owned_aircraft.server_instance_id FROM owned_aircraft JOIN hired_employees ON assigned_aircraft_id = id
       WHERE hired_employees.server_instance_id IN (SELECT value FROM json_each(?)) AND owned_aircraft.server_instance_id <> ''`,
    )
    .pluck()
    .all(JSON.stringify(employeeInstanceIds));
  return guardAircraftHubReturnConflict(db, pending, [...aircraftInstanceIds, ...left]);
};
