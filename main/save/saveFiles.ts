/** The files of the save folder: their names, and how they are opened, deleted and set aside. */
import { existsSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { onceFree } from '../../desktop/system/onceFree.ts';
import { findEndless, readWithLog } from './endlessSave.ts';
import { dropForeignSchema, listFirstPages } from './plainSchema.ts';

export const SAVE_NAMES = ['game_state.db', 'flight_log.db'] as const;
export type SaveName = (typeof SAVE_NAMES)[number];

/** A database without this table is no save. */
export const SAVE_DB_CORE_TABLE: Readonly<Record<SaveName, string>> = {
  'game_state.db': 'user_status',
  'flight_log.db': 'flight_log',
};

/** Where the sealed form of a database lies. */
export const packagePathOf = (dbPath: string): string => dbPath.replace(/\.db$/, '.wldb');

/** The package of the exit before, which has what a damaged one has lost. */
export const previousPackagePathOf = (dbPath: string): string =>
  path.join(path.dirname(dbPath), 'backups', `${path.basename(dbPath, '.db')}.previous.wldb`);

/** Says which tables of a database have lost rows. */
export const lostRowsPathOf = (dbPath: string): string => dbPath.replace(/\.db$/, '.lost.json');

/** When another game takes the place of the one in them: none of it may ever mend that. */
export const removePackages = (dbPath: string): void => {
  for (const sealed of [packagePathOf(dbPath), previousPackagePathOf(dbPath)]) {
    try {
      onceFree(() => rmSync(sealed, { force: true }));
    } catch (error) {
      // The plain save beside it counts, and replaces it when it is sealed.
      console.warn(`[save] ${sealed} stays:`, error);
    }
  }
};

/** Undefined when there is no such file. */
const describeFile = (file: string): string | undefined => {
  const found = statSync(file, { throwIfNoEntry: false });
  return found && `${found.ino} ${found.size} ${found.mtimeMs}`;
};

/** What each file was like when it was last checked: a start opens the same one up to twenty times. */
const judged = new Map<string, string | undefined>();

/**
 * Opens the file. If SQLite would read it for ever, this raises the error that SQLite has for other damage. No other connection
 * of the program may be open: it would lose its lock on the file.
 */
const openSaveFile = (dbPath: string, options?: Sqlite.Options): Database => {
  const open = () => new Sqlite(dbPath, { ...options, fileMustExist: true });
  const state = describeFile(dbPath);
  if (!state || state === judged.get(dbPath)) return open();
  const isEndless = findEndless(readWithLog(dbPath));
  // SQLite reads the list of tables, which begins on the first page, before anything else.
  const db = isEndless(1) ? null : open();
  if (!db || listFirstPages(db).some(isEndless)) {
    db?.close();
    throw new Sqlite.SqliteError(`${dbPath} has no end`, 'SQLITE_CORRUPT');
  }
  judged.set(dbPath, describeFile(dbPath));
  return db;
};

export const openSaveFileReadOnly = (dbPath: string): Database => openSaveFile(dbPath, { readonly: true });

export const openSaveFileReadWrite = (dbPath: string): Database => {
  const db = openSaveFile(dbPath);
  try {
    dropForeignSchema(db);
    return db;
  } catch (error) {
    closeQuietly(db);
    throw error;
  }
};

/** Requests are forgotten once their answer stands in the save: what has been committed outlives a power cut, not only a kill. */
export const flushEachCommit = (db: Database): void => {
  db.pragma('journal_mode = WAL');
  db.pragma('synchronous = FULL');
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

/** A free name beside the file, such as "game_state.damaged-20260131T094500123.db". No start reads it. */
export const asidePath = (filePath: string, why: string, now: number): string => {
  const [, stem = filePath, ending = ''] = /^(.*?)(\.[^./\\]*)?$/s.exec(filePath) ?? [];
  const time = new Date(now).toISOString().replace(/[-:.Z]/g, '');
  for (let attempt = 0; ; attempt += 1) {
    const free = `${stem}.${why}-${time}${attempt ? `-${attempt}` : ''}${ending}`;
    if (!existsSync(free)) return free;
  }
};
