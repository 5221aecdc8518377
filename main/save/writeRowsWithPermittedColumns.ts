/**
 * Writes records into the save. The names of their fields become part of SQL statements, so only names of known columns are let
 * through.
 */
import type { Database } from 'better-sqlite3';
import type { ColumnValues } from '../../rules/records/columnTypes.ts';
import { aircraftColumnOwners, employeeColumnOwners, userStatusColumnOwners } from './columnOwners.ts';

type ColumnOwners = Readonly<Record<string, string>>;

/**
 * Returns the names of the fields whose owner is one of the `wanted` ones, such as "page". The owner of a field without a column
 * is "unknown".
 */
const columnsOf = (fields: ColumnValues, owners: ColumnOwners, ...wanted: string[]): string[] =>
  Object.keys(fields).filter((name) => wanted.includes((Object.hasOwn(owners, name) && owners[name]) || 'unknown'));

const pick = (fields: ColumnValues, names: readonly string[]): ColumnValues =>
  Object.fromEntries(names.map((name) => [name, fields[name]]));

/**
 * `accepted` holds the fields that the page may write. `rejectedAuthoritative` holds the names of fields that only the server may
 * write.
 */
interface FilteredColumns {
  readonly accepted: ColumnValues;
  readonly rejectedAuthoritative: readonly string[];
}

interface FilteredUserColumns extends FilteredColumns {
  readonly rejectedUnknown: readonly string[];
}

const filterRendererColumns = (fields: ColumnValues): FilteredUserColumns => ({
  accepted: pick(fields, columnsOf(fields, userStatusColumnOwners, 'page')),
  rejectedAuthoritative: columnsOf(fields, userStatusColumnOwners, 'server'),
  rejectedUnknown: columnsOf(fields, userStatusColumnOwners, 'main', 'unknown'),
});

/**
 * Separates the fields that the page may write from those that only the server may write. `isLinked` tells whether the server
 * knows the aircraft. Throws when a field has no column.
 */
export const filterAircraftColumns = (fields: ColumnValues, isLinked: boolean): FilteredColumns => {
  refuseUnknownColumns('owned_aircraft', aircraftColumnOwners, fields);
  const ofPage = isLinked ? ['page'] : ['page', 'movement', 'condition'];
  const ofServer = isLinked ? ['server', 'condition'] : ['server'];
  return {
    accepted: pick(fields, columnsOf(fields, aircraftColumnOwners, ...ofPage)),
    rejectedAuthoritative: columnsOf(fields, aircraftColumnOwners, ...ofServer),
  };
};

/** Separates the fields that the page may write from those that only the server may write. Throws when a field has no column. */
export const filterEmployeeColumns = (fields: ColumnValues): FilteredColumns => {
  refuseUnknownColumns('hired_employees', employeeColumnOwners, fields);
  return {
    accepted: pick(fields, columnsOf(fields, employeeColumnOwners, 'page')),
    rejectedAuthoritative: columnsOf(fields, employeeColumnOwners, 'server'),
  };
};

/** Throws when a field has no column. `columns` has a key for each column of the table. */
export const refuseUnknownColumns = (table: string, columns: Readonly<Record<string, unknown>>, fields: ColumnValues): void => {
  const unknown = Object.keys(fields).find((name) => !Object.hasOwn(columns, name));
  if (unknown !== undefined) throw new Error(`UNKNOWN_COLUMN:${table}.${unknown}`);
};

/** Returns the fields of the player's row that the server may write. */
const filterMirrorColumns = (fields: ColumnValues): ColumnValues =>
  pick(fields, columnsOf(fields, userStatusColumnOwners, 'server'));

// The functions below put the names of `fields` into SQL. Only pass them fields that one of the checks above has accepted.

/** Updates the row that `key` names, such as `{ id: 1 }`. Returns false when there is nothing to write. */
export const writeColumns = (
  db: Database,
  table: string,
  fields: ColumnValues,
  key: Readonly<Record<string, number>>,
): boolean => {
  const names = Object.keys(fields);
  if (names.length === 0) return false;
  const [keyName = '', keyValue] = Object.entries(key)[0] ?? [];
  db.prepare(`UPDATE ${table} SET ${names.map((name) => `${name} = ?`).join(', ')} WHERE ${keyName} = ?`).run(
    ...Object.values(fields),
    keyValue,
  );
  return true;
};

/** Returns the id of the new row. `onConflict` is SQL such as "ON CONFLICT (source_key) DO NOTHING". */
export const insertColumns = (db: Database, table: string, fields: ColumnValues, onConflict = ''): number => {
  const names = Object.keys(fields);
  if (names.length === 0) throw new Error('NO_COLUMNS');
  const { lastInsertRowid } = db
    .prepare(`INSERT INTO ${table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')}) ${onConflict}`)
    .run(...Object.values(fields));
  return Number(lastInsertRowid);
};

const playerRow = { id: 1 };

export interface UserStatusWrite extends FilteredUserColumns {
  readonly written: boolean;
}

export const applyRendererUserStatus = (db: Database, fields: ColumnValues): UserStatusWrite => {
  const filtered = filterRendererColumns(fields);
  return { ...filtered, written: writeColumns(db, 'user_status', filtered.accepted, playerRow) };
};

/** Updates the player's row with those `fields` that the server may write. Returns false when there is nothing to write. */
export const applyMirrorUserStatus = (db: Database, fields: ColumnValues): boolean =>
  writeColumns(db, 'user_status', filterMirrorColumns(fields), playerRow);
