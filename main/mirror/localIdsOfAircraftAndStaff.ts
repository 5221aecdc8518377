/** Finds the local ids of aircraft and employees, which have different ids on the server. */
import type { Database } from 'better-sqlite3';

/** Maps the server's ids to the local ones. */
export type LocalIdsByServerId = ReadonlyMap<string, number>;

export const readAircraftLocalIds = (db: Database): LocalIdsByServerId =>
  readLocalIds(db, 'SELECT server_instance_id, id FROM owned_aircraft');
export const readEmployeeLocalIds = (db: Database): LocalIdsByServerId =>
  readLocalIds(db, 'SELECT server_instance_id, hired_id FROM hired_employees');

const readLocalIds = (db: Database, select: string): LocalIdsByServerId =>
  new Map(db.prepare<[], [string, number]>(`${select} WHERE server_instance_id <> ''`).raw().all());
