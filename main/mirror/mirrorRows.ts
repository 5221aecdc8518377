/** Writes the server's values into the rows of the save, even into columns that the page isn't allowed to write. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ColumnValues } from '../../rules/records/columnTypes.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { aircraftColumnOwners, employeeColumnOwners, userStatusColumnOwners } from '../save/columnOwners.ts';
import { insertColumns, refuseUnknownColumns } from '../save/writeRowsWithPermittedColumns.ts';

interface MirrorRows {
  readonly user_status: UserStatusRow;
  readonly owned_aircraft: OwnedAircraftRow;
  readonly hired_employees: HiredEmployeeRow;
}
type MirrorTable = keyof MirrorRows;

/** Values for the columns of a new or known row. A column that is undefined stays as it is. */
export type ColumnsToWrite<Table extends MirrorTable> = {
  readonly [Column in keyof MirrorRows[Table]]?: MirrorRows[Table][Column] | undefined;
};

const tables = {
  user_status: { key: 'id', columns: userStatusColumnOwners },
  owned_aircraft: { key: 'id', columns: aircraftColumnOwners },
  hired_employees: { key: 'hired_id', columns: employeeColumnOwners },
} as const;

/** Updates a row of the save. Throws when the save lacks the row. */
export const applyMirrorRow = <Table extends MirrorTable>(
  db: Database,
  table: Table,
  id: number,
  fields: ColumnsToWrite<Table>,
): void => {
  const values = definedFields(table, fields);
  const names = Object.keys(values);
  if (names.length === 0) return;
  const { changes } = db
    .prepare(`UPDATE ${table} SET ${names.map((name) => `${name} = ?`).join(', ')} WHERE ${tables[table].key} = ?`)
    .run(...Object.values(values), id);
  if (changes !== 1) throw new Error(`MOVEMENT_PROJECTION_ROW_MISSING:${table}:${id}`);
};

/** Returns the id of the new row. */
export const insertMirrorRow = <Table extends MirrorTable>(db: Database, table: Table, fields: ColumnsToWrite<Table>): number =>
  insertColumns(db, table, definedFields(table, fields));

const definedFields = (table: MirrorTable, fields: object): ColumnValues => {
  const defined = Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
  refuseUnknownColumns(table, tables[table].columns, defined);
  return defined;
};
