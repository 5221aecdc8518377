/** Saves of any age gain what they lack at each opening. */
import type { Database } from 'better-sqlite3';

/** Definitions by column name, in the order in which a table gains them. */
export type ColumnDefinitions = Readonly<Record<string, string>>;

/** In table order; none when the table is missing. */
export const readColumnNames = (db: Database, table: string): string[] =>
  db.prepare<[string], string>('SELECT name FROM pragma_table_info(?)').pluck().all(table);

export const addMissingColumns = (db: Database, table: string, columns: ColumnDefinitions): void => {
  const present = new Set(readColumnNames(db, table).map((name) => name.toLowerCase()));
  if (present.size === 0) return;
  for (const [name, definition] of Object.entries(columns)) {
    if (!present.has(name.toLowerCase())) db.exec(`ALTER TABLE ${table} ADD COLUMN ${name} ${definition}`);
  }
};
