/** Reads the hired employees, and stores the page's changes to them. */
import type { Database } from 'better-sqlite3';
import type { PilotAssignment, StaffAssignment } from '../../../bridge/gameState.ts';
import type { ColumnValues } from '../../../rules/records/columnTypes.ts';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { filterEmployeeColumns, insertColumns, writeColumns } from '../writeRowsWithPermittedColumns.ts';
import { changeAircraftCrew } from './changeAircraftCrew.ts';
import { readRowId, warnAboutRefusedColumns } from './pageRecordChecks.ts';

export const readEmployees = (db: Database): HiredEmployeeRow[] =>
  db.prepare<[], HiredEmployeeRow>('SELECT * FROM hired_employees ORDER BY hired_id').all();

/** Stores an employee. Returns the id of a new employee, or true for one that the save already had. */
export const upsertEmployee = (db: Database, { hired_id, ...fields }: ColumnValues): true | number => {
  const hiredId = readRowId(hired_id);
  const { accepted, rejectedAuthoritative } = filterEmployeeColumns(fields);
  warnAboutRefusedColumns('gamestate:upsert-employee', rejectedAuthoritative);
  if (hiredId === null) return insertEmployee(db, accepted);

  const write = (): void => void writeColumns(db, 'hired_employees', accepted, { hired_id: hiredId });
  if (changesCrew(db, hiredId, accepted)) changeAircraftCrew(db, { hiredId }, write);
  else write();
  return true;
};

const changesCrew = (db: Database, hiredId: number, fields: ColumnValues): boolean => {
  const stored = db
    .prepare<[number], Pick<HiredEmployeeRow, 'status' | 'role'>>('SELECT status, role FROM hired_employees WHERE hired_id = ?')
    .get(hiredId);
  return (['status', 'role'] as const).some((column) => Object.hasOwn(fields, column) && fields[column] !== stored?.[column]);
};

const insertEmployee = (db: Database, fields: ColumnValues): number => {
  const given = Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null));
  // The server sends the rating later. Until then it is an empty string, because the column can't be null.
  return insertColumns(db, 'hired_employees', { ...given, current_rating: '' });
};

export const assignStaff = (db: Database, { hired_id, assigned_icao, status }: StaffAssignment): void =>
  changeAircraftCrew(db, { hiredId: hired_id }, () => {
    writeColumns(db, 'hired_employees', { assigned_icao, status }, { hired_id });
  });

export const assignPilot = (db: Database, { hired_id, assigned_aircraft_id, pilot_slot, status }: PilotAssignment): void =>
  changeAircraftCrew(db, { hiredId: hired_id, aircraftId: assigned_aircraft_id }, () => {
    writeColumns(db, 'hired_employees', { assigned_aircraft_id, pilot_slot, status }, { hired_id });
  });

export const deleteEmployee = (db: Database, hiredId: number): void =>
  changeAircraftCrew(db, { hiredId }, () => {
    db.prepare('DELETE FROM hired_employees WHERE hired_id = ?').run(hiredId);
  });
