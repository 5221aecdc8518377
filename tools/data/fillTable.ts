import type { Database } from 'better-sqlite3';

/** Fills a table with rows that all have the same columns. */
export const fillTable = (
  db: Database,
  table: string,
  rows: readonly Readonly<Record<string, unknown>>[],
  insertCommand = 'INSERT',
) => {
  const columns = Object.keys(rows[0] ?? {});
  const insert = db.prepare(`${insertCommand} INTO ${table} (${columns}) VALUES (${columns.map((column) => `@${column}`)})`);
  for (const row of rows) insert.run(row);
};
