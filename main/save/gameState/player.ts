/** The one row of player and company, as the page changes it. */
import type { Database } from 'better-sqlite3';
import type { ColumnValues } from '../../../rules/records/columns.ts';
import type { PendingRequest } from '../../../rules/records/server/result.ts';
import { applyMirrorUserStatus, applyRendererUserStatus, type UserWrite } from '../columnAuthority.ts';
import { assertMissionCrewMutationAllowed } from '../crewLock.ts';
import { guardAircraftHubReturnConflict } from '../hubReturnGuard.ts';
import { applyPlayerAircraftAssignment, readPlayerAircraftId } from '../playerAircraft.ts';
import { readAircraftInstanceId } from './fleet.ts';
import { warnOfServerColumns } from './pageRecords.ts';

/** Null counts too: whoever names the column chooses, or gives back, the player's aircraft. */
export const choosesAircraft = (fields: ColumnValues): boolean => Object.hasOwn(fields, 'assigned_aircraft_id');

/** False when the page may write none of the fields. `pending`: requests of the account that the server hasn't answered. */
export const saveRendererUserStatus = (db: Database, fields: ColumnValues, pending: readonly PendingRequest[]): boolean => {
  // Fields that name the aircraft take the stricter path, which can throw before anything is
  // written. Refused columns don't throw: they are only logged below.
  const { written, rejectedAuthoritative, rejectedUnknown } = choosesAircraft(fields)
    ? chooseAircraft(db, fields, pending)
    : applyRendererUserStatus(db, fields);
  warnOfServerColumns('gamestate:save-user', rejectedAuthoritative);
  if (rejectedUnknown.length > 0) console.error('[gamestate:save-user] 알 수 없는 컬럼 차단:', rejectedUnknown.join(', '));
  return written;
};

const chooseAircraft = (db: Database, fields: ColumnValues, pending: readonly PendingRequest[]): UserWrite => {
  const previous = readPlayerAircraftId(db);
  const next = fields.assigned_aircraft_id;
  // Null and undefined drop out: from aircraft 3 to none this is [3], and from 3 to 5 it is [3,
  // 5], so both the aircraft left and the one taken are checked.
  const concerned = [previous, next].filter((id): id is number => Number.isInteger(id));
  // Sending the same aircraft again skips the crew check, but not the check against open requests
  // below.
  if (previous !== next) assertMissionCrewMutationAllowed(db, { targetAircraftIds: concerned });
  const instanceIds = concerned.flatMap((id) => readAircraftInstanceId(db, id) ?? []);
  const refusal = guardAircraftHubReturnConflict(db, pending, instanceIds);
  if (refusal) throw new Error(refusal.code);
  return applyPlayerAircraftAssignment(db, fields);
};

const highestStartBonus = 100_000;

export const applyStartBonus = (db: Database, amount: number): void => {
  // Rounds down and keeps the bonus between 0 and the limit: 1200.7 becomes 1200, -5 becomes 0 and
  // 250000 becomes 100000.
  const bonus = Math.min(Math.max(Math.floor(amount), 0), highestStartBonus);
  // A missing row and a null balance both count as 0. The sum is stored, not the bonus: a balance
  // of 5000 and a bonus of 1200 give 6200.
  const balance = db.prepare<[], number | null>('SELECT balance FROM user_status WHERE id = 1').pluck().get() ?? 0;
  applyMirrorUserStatus(db, { balance: balance + bonus });
};
