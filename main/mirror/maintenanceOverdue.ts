import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { aircraftMaintenanceStatus } from '../../rules/fleet/maintenanceInterval.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { employeeSkillShape } from '../../rules/records/staffShapes.ts';
import { fittingEntries, parseAndCheckJson } from '../../rules/valueShapes.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';
import { rebuildSkillsFromMaster } from '../save/staffSkillsFromCatalogue.ts';

/** Whether the aircraft has to go to the workshop before it flies for the company again. */
export const localAircraftMaintenanceOverdue = (
  db: Database,
  catalogue: Pick<ReferenceQueries, 'employees'>,
  aircraft: OwnedAircraftRow,
): boolean => {
  const mechanics = db
    .prepare<[], HiredEmployeeRow>("SELECT * FROM hired_employees WHERE role = 'MECHANIC'")
    .all()
    .map((row) => ({
      ...row,
      skills: parseAndCheckJson(rebuildSkillsFromMaster(catalogue, row), fittingEntries(employeeSkillShape)) ?? [],
    }));
  return aircraftMaintenanceStatus(aircraft, mechanics, readMainHub(db)).overdue;
};
