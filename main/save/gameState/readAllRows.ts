import type { Database } from 'better-sqlite3';

/**
 * Reads all rows of a table. The objects are built here, because the database driver would take twice as long, and the page may
 * be waiting.
 */
export const readAllRows = <Row>(db: Database, table: 'owned_aircraft' | 'hired_employees'): Row[] => {
  const select = db.prepare<[], unknown[]>(`SELECT * FROM ${table}`).raw();
  const names = select.columns().map(({ name }) => name);
  return select.all().map((values) => {
    const row: Record<string, unknown> = {};
    names.forEach((name, place) => {
      row[name] = values[place];
    });
    return row as Row;
  });
};
