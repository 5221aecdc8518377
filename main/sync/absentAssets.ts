/** Removes what the company no longer owns. Nothing is removed before the server's lists have proved to be whole. */
import type { Database } from 'better-sqlite3';
import { flightStageOf } from '../../rules/flight/flightStage.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerState } from '../../rules/records/server/accountCalls.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { removeAircraft } from '../mirror/leaseReturn.ts';
import { clearStoredMission, readLocalActiveMission, readStoredMissionCrewState } from '../save/storedMission.ts';

/** Within the caller's transaction, once everything that the server lists has its row. */
export const removeServerAbsentAssets = (db: Database, state: ServerState): void => {
  const owned = readOwnedIds(state);
  const aircraft = db
    .prepare<[], Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>>('SELECT id, server_instance_id FROM owned_aircraft')
    .all();
  const staff = db
    .prepare<[], Pick<HiredEmployeeRow, 'hired_id' | 'server_instance_id'>>(
      'SELECT hired_id, server_instance_id FROM hired_employees',
    )
    .all();
  const isLocal = (ids: ReadonlySet<string>, rows: readonly { readonly server_instance_id: string | null }[]) => {
    const local = new Set(rows.map(({ server_instance_id }) => server_instance_id));
    return [...ids].every((id) => local.has(id));
  };
  if (!isLocal(owned.aircraft, aircraft) || !isLocal(owned.staff, staff)) throw new Error('INCOMPLETE_LOCAL_ASSET_PROJECTION');

  const missionAircraft = readLocalActiveMission(db)?.selectedAircraftId;
  /** A leased aircraft may go back with its last flight, whose receipt the player hasn't seen yet. */
  const isReported = () => ['REPORTED', 'PAID'].includes(flightStageOf(readStoredMissionCrewState(db)));
  for (const { id, server_instance_id } of aircraft) {
    if (owned.aircraft.has(server_instance_id ?? '')) continue;
    if (id === missionAircraft && !isReported()) clearStoredMission(db);
    removeAircraft(db, id);
  }
  const dismiss = [
    'UPDATE owned_aircraft SET assigned_mechanic_id = NULL WHERE assigned_mechanic_id = ?',
    'DELETE FROM hired_employees WHERE hired_id = ?',
  ].map((sql) => db.prepare(sql));
  for (const { hired_id, server_instance_id } of staff) {
    if (!owned.staff.has(server_instance_id ?? '')) for (const statement of dismiss) statement.run(hired_id);
  }
};

/** No contract has checked what the server's state holds. */
const readOwnedIds = ({ economy, migration, aircraft, employees }: ServerState) => {
  if (!economy || !migration?.economy_imported) throw new Error('AUTHORITATIVE_STATE_MISSING');
  if (!Array.isArray(aircraft) || !Array.isArray(employees)) throw new Error('INCOMPLETE_ASSET_SNAPSHOT');
  for (const list of [aircraft, employees]) {
    const ids = list.map(({ instance_id }) => instance_id);
    const areTexts = ids.every((id) => typeof id === 'string' && id !== '');
    if (!areTexts || new Set(ids).size < ids.length) throw new Error('INVALID_ASSET_SNAPSHOT');
  }
  const hired = employees.filter(({ contract_status }) => contract_status === 'CONTRACTED');
  // Whoever has been drawn, but not hired, isn't on the staff yet.
  const isKnown = employees.every(({ contract_status: status }) => status === 'CONTRACTED' || status === 'PENDING');
  if (!isKnown) throw new Error('INCOMPLETE_EMPLOYEE_ROSTER');
  return {
    aircraft: new Set(aircraft.map(({ instance_id }) => instance_id)),
    staff: new Set(hired.map(({ instance_id }) => instance_id)),
  };
};
