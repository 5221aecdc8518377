/** The files of the save folder: their names, and how they are opened, deleted and set aside. */
import { existsSync, rmSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { moveFile, onceFree } from '../../desktop/system/onceFree.ts';
import { dropForeignSchema } from './plainSchema.ts';

export const SAVE_NAMES = ['game_state.db', 'flight_log.db'] as const;
export type SaveName = (typeof SAVE_NAMES)[number];

/** A database without this table is no save. */
export const SAVE_DB_CORE_TABLE: Readonly<Record<SaveName, string>> = {
  'game_state.db': 'user_status',
  'flight_log.db': 'flight_log',
};

/** Where the sealed form of a database lies. */
export const packagePathOf = (dbPath: string): string => dbPath.replace(/\.db$/, '.wldb');

export const openSaveFileReadOnly = (dbPath: string): Database => new Sqlite(dbPath, { readonly: true, fileMustExist: true });

export const openSaveFileReadWrite = (dbPath: string): Database => {
  const db = new Sqlite(dbPath, { fileMustExist: true });
  try {
    dropForeignSchema(db);
    return db;
  } catch (error) {
    closeQuietly(db);
    throw error;
  }
};

/** For a connection on which something has failed before: that is the reason that counts. */
export const closeQuietly = (db: Database): void => {
  try {
    db.close();
  } catch {
    // A statement that is still running keeps it open.
  }
};

/** False too for a file that is missing or no database. */
export const hasCoreTable = (dbPath: string, table: string): boolean => {
  let db: Database | undefined;
  try {
    db = openSaveFileReadOnly(dbPath);
    return db.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?").get(table) !== undefined;
  } catch {
    // Whatever is wrong with the file, it holds no such table.
    return false;
  } finally {
    db?.close();
  }
};

/** False when one of them can't be deleted: SQLite would replay it into the next database of this name. */
export const removeSqliteSidecars = (dbPath: string): boolean => {
  try {
    for (const ending of ['-wal', '-shm']) onceFree(() => rmSync(dbPath + ending, { recursive: true, force: true }));
    return true;
  } catch {
    // The answer says so.
    return false;
  }
};

/** Before a file is put in the place of a database. */
export const requireNoSidecars = (dbPath: string): void => {
  if (!removeSqliteSidecars(dbPath)) throw new Error(`SQLITE_SIDECAR_REMOVE_FAILED:${dbPath}`);
};

/** Working copies only. What can't be deleted stays, and hinders nobody. */
export const removeDatabaseFile = (dbPath: string): void => {
  try {
    rmSync(dbPath, { force: true });
  } catch {
    // Its sidecars may still go.
  }
  removeSqliteSidecars(dbPath);
};

/** A free name beside the file, such as "game_state.damaged-20260131T094500123.db". No start reads it, and none deletes it. */
export const asidePath = (filePath: string, why: string, now: number): string => {
  const [, stem = filePath, ending = ''] = /^(.*?)(\.[^./\\]*)?$/s.exec(filePath) ?? [];
  const time = new Date(now).toISOString().replace(/[-:.Z]/g, '');
  for (let attempt = 0; ; attempt += 1) {
    const free = `${stem}.${why}-${time}${attempt ? `-${attempt}` : ''}${ending}`;
    if (!existsSync(free)) return free;
  }
};

/** Keeps a file that can't be used, whatever it is, under another name. Gives that name. */
export const setAside = (filePath: string, why: string, now: number): string => {
  const aside = asidePath(filePath, why, now);
  moveFile(filePath, aside);
  // The newest changes of a database may stand in its log.
  if (existsSync(`${filePath}-wal`)) moveFile(`${filePath}-wal`, `${aside}-wal`);
  return aside;
};
