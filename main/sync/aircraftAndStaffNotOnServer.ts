/** Removes from the save the aircraft and staff that the server no longer lists, unless its lists may be incomplete. */
import type { Database } from 'better-sqlite3';
import { flightStageOf } from '../../rules/flight/flightStage.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { removeAircraft } from '../mirror/leaseReturn.ts';
import { clearStoredMission, readLocalActiveMission, readStoredMissionCrewState } from '../save/storedMission.ts';

/** To be called within a transaction, when everything that the server lists is already in the save. */
export const removeServerAbsentAssets = (db: Database, state: CompanyStateOnServer): void => {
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
  /**
   * Whether the player's flight is over. Its mission stays in the save until the page has shown the pay, even if the flight's
   * leased aircraft has been returned.
   */
  const isReported = () => ['REPORTED', 'PAID'].includes(flightStageOf(readStoredMissionCrewState(db)));
  for (const { id, server_instance_id } of aircraft) {
    if (owned.aircraft.has(server_instance_id ?? '')) continue;
    if (id === missionAircraft && !isReported()) clearStoredMission(db);
    removeAircraft(db, id);
  }
  // If damage has changed an aircraft's `server_instance_id`, a new row has just replaced its old one. While both were there, the
  // new row could have the registration only in `reg`.
  db.exec("UPDATE OR IGNORE owned_aircraft SET registration = reg WHERE registration IS NULL AND reg <> ''");
  const dismiss = [
    'UPDATE owned_aircraft SET assigned_mechanic_id = NULL WHERE assigned_mechanic_id = ?',
    'DELETE FROM hired_employees WHERE hired_id = ?',
  ].map((sql) => db.prepare(sql));
  for (const { hired_id, server_instance_id } of staff) {
    if (!owned.staff.has(server_instance_id ?? '')) for (const statement of dismiss) statement.run(hired_id);
  }
};

/** Returns the ids of the company's aircraft and staff. Throws a code if the server's lists are invalid or incomplete. */
const readOwnedIds = ({ economy, migration, aircraft, employees }: CompanyStateOnServer) => {
  if (!economy || !migration?.economy_imported) throw new Error('AUTHORITATIVE_STATE_MISSING');
  if (!Array.isArray(aircraft) || !Array.isArray(employees)) throw new Error('INCOMPLETE_ASSET_SNAPSHOT');
  for (const list of [aircraft, employees]) {
    const ids = list.map(({ instance_id }) => instance_id);
    const areTexts = ids.every((id) => typeof id === 'string' && id !== '');
    if (!areTexts || new Set(ids).size < ids.length) throw new Error('INVALID_ASSET_SNAPSHOT');
  }
  const hired = employees.filter(({ contract_status }) => contract_status === 'CONTRACTED');
  // "PENDING" is an employee who was chosen at random for the player, but hasn't been hired yet.
  const isKnown = employees.every(({ contract_status: status }) => status === 'CONTRACTED' || status === 'PENDING');
  if (!isKnown) throw new Error('INCOMPLETE_EMPLOYEE_ROSTER');
  return {
    aircraft: new Set(aircraft.map(({ instance_id }) => instance_id)),
    staff: new Set(hired.map(({ instance_id }) => instance_id)),
  };
};
