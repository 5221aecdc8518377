/** Writes into the save what the page changes about the player and the company. */
import type { Database } from 'better-sqlite3';
import type { ColumnValues } from '../../../rules/records/columnTypes.ts';
import type { PendingRequest } from '../../../rules/records/server/callResult.ts';
import { assertMissionCrewMutationAllowed } from '../crewLock.ts';
import { applyPlayerAircraftAssignment, readPlayerAircraftId } from '../playersCurrentAircraft.ts';
import { guardAircraftHubReturnConflict } from '../refuseChangesUntilAircraftArrives.ts';
import { applyMirrorUserStatus, applyRendererUserStatus, type UserStatusWrite } from '../writeRowsWithPermittedColumns.ts';
import { findServerIdOfAircraft } from './fleet.ts';
import { warnAboutRefusedColumns } from './pageRecordChecks.ts';

/** Whether `fields` change the player's aircraft. Null is a change, too: then no aircraft is assigned to the player any more. */
export const isPlayerSwitchingAircraft = (fields: ColumnValues): boolean => Object.hasOwn(fields, 'assigned_aircraft_id');

/**
 * Stores those fields that the page is allowed to write, and returns false when there are none. Throws when the player's aircraft
 * can't be changed now, for example because an open request in `pending` might move it.
 */
export const saveRendererUserStatus = (db: Database, fields: ColumnValues, pending: readonly PendingRequest[]): boolean => {
  const { written, rejectedAuthoritative, rejectedUnknown } = isPlayerSwitchingAircraft(fields)
    ? chooseAircraft(db, fields, pending)
    : applyRendererUserStatus(db, fields);
  warnAboutRefusedColumns('gamestate:save-user', rejectedAuthoritative);
  if (rejectedUnknown.length > 0) console.error('[gamestate:save-user] 알 수 없는 컬럼 차단:', rejectedUnknown.join(', '));
  return written;
};

const chooseAircraft = (db: Database, fields: ColumnValues, pending: readonly PendingRequest[]): UserStatusWrite => {
  const previous = readPlayerAircraftId(db);
  const next = fields.assigned_aircraft_id;
  const concerned = [previous, next].filter((id): id is number => Number.isInteger(id));
  if (previous !== next) assertMissionCrewMutationAllowed(db, { targetAircraftIds: concerned });
  const instanceIds = concerned.flatMap((id) => findServerIdOfAircraft(db, id) ?? []);
  const refusal = guardAircraftHubReturnConflict(db, pending, instanceIds);
  if (refusal) throw new Error(refusal.code);
  return applyPlayerAircraftAssignment(db, fields);
};

const highestStartBonus = 100_000;

export const applyStartBonus = (db: Database, amount: number): void => {
  const bonus = Math.min(Math.max(Math.floor(amount), 0), highestStartBonus);
  const balance = db.prepare<[], number | null>('SELECT balance FROM user_status WHERE id = 1').pluck().get() ?? 0;
  applyMirrorUserStatus(db, { balance: balance + bonus });
};
