/**
 * The way from a record into the save. A name gets into a statement only when it stands among the known columns,
 * whatever the record holds.
 */
import type { Database } from 'better-sqlite3';
import type { ColumnValues } from '../../rules/records/columns.ts';
import { hiredEmployeeWriters, ownedAircraftWriters, userStatusWriters } from './columnWriters.ts';

type Writers = Readonly<Record<string, string>>;

/** The columns of a record that these may write. `unknown`: no such column. */
const columnsOf = (fields: ColumnValues, writers: Writers, ...wanted: string[]): string[] =>
  Object.keys(fields).filter((name) => wanted.includes((Object.hasOwn(writers, name) && writers[name]) || 'unknown'));

const pick = (fields: ColumnValues, names: readonly string[]): ColumnValues =>
  Object.fromEntries(names.map((name) => [name, fields[name]]));

/** What the page may write, and the names of what it may not. */
interface FilteredColumns {
  readonly accepted: ColumnValues;
  readonly rejectedAuthoritative: readonly string[];
}

interface FilteredUserColumns extends FilteredColumns {
  readonly rejectedUnknown: readonly string[];
}

const filterRendererColumns = (fields: ColumnValues): FilteredUserColumns => ({
  accepted: pick(fields, columnsOf(fields, userStatusWriters, 'page')),
  rejectedAuthoritative: columnsOf(fields, userStatusWriters, 'server'),
  rejectedUnknown: columnsOf(fields, userStatusWriters, 'main', 'unknown'),
});

/** `isLinked`: the server knows the aircraft, and moves it. Fails on a name that is no column. */
export const filterAircraftColumns = (fields: ColumnValues, isLinked: boolean): FilteredColumns => {
  requireColumns('owned_aircraft', ownedAircraftWriters, fields);
  const ofPage = isLinked ? ['page'] : ['page', 'movement', 'condition'];
  const ofServer = isLinked ? ['server', 'condition'] : ['server'];
  return {
    accepted: pick(fields, columnsOf(fields, ownedAircraftWriters, ...ofPage)),
    rejectedAuthoritative: columnsOf(fields, ownedAircraftWriters, ...ofServer),
  };
};

/** Fails on a name that is no column. */
export const filterEmployeeColumns = (fields: ColumnValues): FilteredColumns => {
  requireColumns('hired_employees', hiredEmployeeWriters, fields);
  return {
    accepted: pick(fields, columnsOf(fields, hiredEmployeeWriters, 'page')),
    rejectedAuthoritative: columnsOf(fields, hiredEmployeeWriters, 'server'),
  };
};

/** `columns` has a key for each column of the table. */
export const requireColumns = (table: string, columns: Readonly<Record<string, unknown>>, fields: ColumnValues): void => {
  const unknown = Object.keys(fields).find((name) => !Object.hasOwn(columns, name));
  if (unknown !== undefined) throw new Error(`UNKNOWN_COLUMN:${table}.${unknown}`);
};

/** What the server's economy and company write of the player's row. */
const filterMirrorColumns = (fields: ColumnValues): ColumnValues => pick(fields, columnsOf(fields, userStatusWriters, 'server'));

// The names of `fields` become SQL: only such as passed a check above may come here.

/** `key` names the row. False when there is nothing to write. */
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

/** Gives the id of the new row. `onConflict` is SQL. */
export const insertColumns = (db: Database, table: string, fields: ColumnValues, onConflict = ''): number => {
  const names = Object.keys(fields);
  if (names.length === 0) throw new Error('NO_COLUMNS');
  const { lastInsertRowid } = db
    .prepare(`INSERT INTO ${table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')}) ${onConflict}`)
    .run(...Object.values(fields));
  return Number(lastInsertRowid);
};

const playerRow = { id: 1 };

export interface UserWrite extends FilteredUserColumns {
  readonly written: boolean;
}

export const applyRendererUserStatus = (db: Database, fields: ColumnValues): UserWrite => {
  const filtered = filterRendererColumns(fields);
  return { ...filtered, written: writeColumns(db, 'user_status', filtered.accepted, playerRow) };
};

/** False when none of the fields belongs to the server. */
export const applyMirrorUserStatus = (db: Database, fields: ColumnValues): boolean =>
  writeColumns(db, 'user_status', filterMirrorColumns(fields), playerRow);
