/** Looks up in the save which aircraft and employees a crew change concerns. The change names them by the server's ids. */
import type { Database } from 'better-sqlite3';
import { fieldsOf } from '../readUntypedValues.ts';
import type { AircraftAndStaffOfCrewChange } from '../save/crewSnapshotInMission.ts';

/** The calls in which `instance_id` names an aircraft, and those in which it names an employee. */
const namesAircraft: ReadonlySet<string> = new Set(['sellAircraft', 'returnLeasedAircraft']);
const namesEmployee: ReadonlySet<string> = new Set(['employeeAssign', 'employeeFire']);

export const workerCrewMutationIds = (db: Database, mutation: string, body: unknown): AircraftAndStaffOfCrewChange => {
  const { entries, instance_id } = fieldsOf(body);
  const crews = [fieldsOf(body), ...(Array.isArray(entries) ? entries.map(fieldsOf) : [])];
  const aircraft = crews.map((crew) => crew.aircraft_instance_id);
  const employees = crews.flatMap((crew) => [crew.captain_instance_id, crew.copilot_instance_id]);
  if (namesAircraft.has(mutation)) aircraft.push(instance_id);
  if (namesEmployee.has(mutation)) employees.push(instance_id);
  return {
    targetAircraftIds: localIds(db, 'SELECT id FROM owned_aircraft', aircraft),
    employeeHiredIds: localIds(db, 'SELECT hired_id FROM hired_employees', employees),
  };
};

const localIds = (db: Database, select: string, instanceIds: readonly unknown[]): number[] =>
  db
    .prepare<[string], number>(`${select} WHERE server_instance_id IN (SELECT value FROM json_each(?))`)
    .pluck()
    .all(JSON.stringify(instanceIds.filter((id) => typeof id === 'string' && id !== '')));
