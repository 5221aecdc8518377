import type { Database } from 'better-sqlite3';

/** Made here, the objects take half as long as made by the database's driver: the page may stand still meanwhile. */
export const readWideRows = <Row>(db: Database, table: 'owned_aircraft' | 'hired_employees'): Row[] => {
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
