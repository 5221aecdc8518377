/** Adds missing columns to the tables of an older save, each time the save is opened. */
import type { Database } from 'better-sqlite3';

/** The SQL definition of each column, in the order in which a table gains them. */
export type ColumnDefinitions = Readonly<Record<string, string>>;

/** Returns the names in table order, and none when the table is missing. */
export const readColumnNames = (db: Database, table: string): string[] =>
  db.prepare<[string], string>('SELECT name FROM pragma_table_info(?)').pluck().all(table);

export const addMissingColumns = (db: Database, table: string, columns: ColumnDefinitions): void => {
  const present = new Set(readColumnNames(db, table).map((name) => name.toLowerCase()));
  if (present.size === 0) return;
  for (const [name, definition] of Object.entries(columns)) {
    if (!present.has(name.toLowerCase())) db.exec(`ALTER TABLE ${table} ADD COLUMN ${name} ${definition}`);
  }
};
