/** Reads and changes which aircraft the player flies. */
import type { Database } from 'better-sqlite3';
import { computeNextAircraftState } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ColumnValues } from '../../rules/records/columnTypes.ts';
import { applyRendererUserStatus, type UserStatusWrite } from './writeRowsWithPermittedColumns.ts';

export const readPlayerAircraftId = (db: Database): number | null =>
  db.prepare<[], number | null>('SELECT assigned_aircraft_id FROM user_status WHERE id = 1').pluck().get() ?? null;

/**
 * Stores a change of the player's aircraft, together with the other `fields`. Hired crews can use the player's previous aircraft
 * only after the player has approved that. Otherwise they might fly it away at once.
 */
export const applyPlayerAircraftAssignment = (db: Database, fields: ColumnValues): UserStatusWrite => {
  const next = fields.assigned_aircraft_id;
  if (next !== null && !(Number.isInteger(next) && Number(next) > 0)) throw new Error('INVALID_PLAYER_AIRCRAFT_ID');
  const assign = db.transaction(() => {
    const previous = readPlayerAircraftId(db);
    const result = applyRendererUserStatus(db, fields);
    if (result.written && previous !== null && previous !== next) releaseAircraft(db, previous);
    return result;
  });
  return assign.immediate();
};

const releaseAircraft = (db: Database, id: number): void => {
  const aircraft = db
    .prepare<[number], Pick<OwnedAircraftRow, 'ai_status' | 'hub_move_reserved'>>(
      'SELECT ai_status, hub_move_reserved FROM owned_aircraft WHERE id = ?',
    )
    .get(id);
  if (aircraft?.ai_status !== 'IDLE') return;
  const next = computeNextAircraftState(
    { state: 'IDLE', hub_move_reserved: aircraft.hub_move_reserved === 1 },
    'FORCE_AWAITING_APPROVAL',
  );
  const { changes } = db
    .prepare(
      `UPDATE owned_aircraft SET ai_status = ?, hub_move_reserved = ?, hub_move_eta = NULL, dispatch_countdown_until = NULL
       WHERE id = ? AND ai_status = 'IDLE'`,
    )
    .run(next.state, Number(next.hub_move_reserved), id);
  if (changes !== 1) throw new Error('PLAYER_AIRCRAFT_RELEASE_STALE');
};
