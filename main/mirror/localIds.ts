/** The save and the server know the same aircraft and people by different ids. */
import type { Database } from 'better-sqlite3';

/** Local ids by the server's. */
export type LocalIds = ReadonlyMap<string, number>;

export const readAircraftLocalIds = (db: Database): LocalIds =>
  readLocalIds(db, 'SELECT server_instance_id, id FROM owned_aircraft');
export const readEmployeeLocalIds = (db: Database): LocalIds =>
  readLocalIds(db, 'SELECT server_instance_id, hired_id FROM hired_employees');

const readLocalIds = (db: Database, select: string): LocalIds =>
  new Map(db.prepare<[], [string, number]>(`${select} WHERE server_instance_id <> ''`).raw().all());
