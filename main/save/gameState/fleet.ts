/** Finds, stores and deletes the company's aircraft in the save. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { ColumnValues } from '../../../rules/records/columnTypes.ts';
import { assertMissionCrewMutationAllowed } from '../crewLock.ts';
import { filterAircraftColumns, insertColumns, writeColumns } from '../writeRowsWithPermittedColumns.ts';
import { changeAircraftCrew } from './changeAircraftCrew.ts';
import { readRowId, warnAboutRefusedColumns } from './pageRecordChecks.ts';

export const findAircraft = (db: Database, id: number): OwnedAircraftRow | undefined =>
  db.prepare<[number], OwnedAircraftRow>('SELECT * FROM owned_aircraft WHERE id = ?').get(id);

export const findAircraftByInstanceId = (db: Database, instanceId: string): OwnedAircraftRow | undefined =>
  db.prepare<[string], OwnedAircraftRow>('SELECT * FROM owned_aircraft WHERE server_instance_id = ?').get(instanceId);

/** Returns the server's id of the aircraft, or null when the server doesn't know the aircraft. */
export const findServerIdOfAircraft = (db: Database, id: number): string | null =>
  db.prepare<[number], string | null>('SELECT server_instance_id FROM owned_aircraft WHERE id = ?').pluck().get(id) || null;

/**
 * Inserts a row when the page gives no id or 0, and otherwise updates the row with that id. `id`
 * is split off from the fields, so it selects the row and isn't among the columns to write.
 */
export const upsertAircraft = (db: Database, { id, ...fields }: ColumnValues): { readonly id: number } => {
  const known = readRowId(id);
  // A new aircraft counts as not linked. For a stored one, it depends on the server's id, and
  // `filterAircraftColumns` gets the answer along with the fields.
  const isLinked = known !== null && findServerIdOfAircraft(db, known) !== null;
  const { accepted, rejectedAuthoritative } = filterAircraftColumns(fields, isLinked);
  warnAboutRefusedColumns('gamestate:upsert-aircraft', rejectedAuthoritative);
  if (known === null) return { id: insertColumns(db, 'owned_aircraft', accepted) };
  writeColumns(db, 'owned_aircraft', accepted, { id: known });
  return { id: known };
};

type AircraftDeletion =
  { readonly ok: true } | { readonly ok: false; readonly reason: 'active_maintenance' | 'active_ai_mission' };

/**
 * A locked crew makes this throw, while maintenance and an active AI mission are returned as a
 * reason. Nothing is deleted in these cases.
 */
export const deleteAircraft = (db: Database, id: number): AircraftDeletion => {
  assertMissionCrewMutationAllowed(db, { targetAircraftIds: [id] });
  // One of the two columns is enough to refuse the deletion.
  const isMaintained = db.prepare(
    "SELECT 1 FROM owned_aircraft WHERE id = ? AND (status = '정비중' OR ai_status = 'MAINTENANCE')",
  );
  if (isMaintained.get(id)) return { ok: false, reason: 'active_maintenance' };
  if (db.prepare("SELECT 1 FROM ai_missions WHERE aircraft_own_id = ? AND status = 'ACTIVE'").get(id)) {
    console.warn(`[gamestate:delete-aircraft] 진행 중인 AI 의뢰가 있어 삭제 거부: aircraft id=${id}`);
    return { ok: false, reason: 'active_ai_mission' };
  }
  // The crew check runs again inside the transaction of `changeAircraftCrew`. That function also
  // finds out before the delete whether the aircraft belongs to the player's active mission, and
  // if so marks the mission's crew for a new sync afterwards.
  changeAircraftCrew(db, { aircraftId: id }, () => {
    db.prepare('DELETE FROM owned_aircraft WHERE id = ?').run(id);
  });
  return { ok: true };
};
