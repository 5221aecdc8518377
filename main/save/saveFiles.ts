/** The files of the save folder: their names, and how they are opened, deleted and set aside. */
import { randomUUID } from 'node:crypto';
import { existsSync, readdirSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { moveFile, retryWhileInUse } from '../../desktop/system/retryWhileInUse.ts';
import { isTableListOfFileEndless } from './endlessTableList.ts';
import { dropForeignSchema } from './schemaCleanup.ts';

export const SAVE_NAMES = ['game_state.db', 'flight_log.db'] as const;
export type SaveName = (typeof SAVE_NAMES)[number];

/** A database without this table is no save. */
export const SAVE_DB_CORE_TABLE: Readonly<Record<SaveName, string>> = {
  'game_state.db': 'user_status',
  'flight_log.db': 'flight_log',
};

/** Returns the path of the sealed package that belongs to a database. */
export const packagePathOf = (dbPath: string): string => dbPath.replace(/\.db$/, '.wldb');

/**
 * Returns the path of the second-newest package, which is kept in reserve: it might still have what a damaged newest package has
 * lost.
 */
export const previousPackagePathOf = (dbPath: string): string =>
  path.join(path.dirname(dbPath), 'backups', `${path.basename(dbPath, '.db')}.previous.wldb`);

/** Returns the path of the file that lists which tables have lost rows. */
export const lostRowsPathOf = (dbPath: string): string => dbPath.replace(/\.db$/, '.lost.json');

/** Deletes both packages of a database that was replaced by another game. They must never be used to mend the new database. */
export const removePackages = (dbPath: string): void => {
  for (const sealed of [packagePathOf(dbPath), previousPackagePathOf(dbPath)]) {
    try {
      retryWhileInUse(() => rmSync(sealed, { force: true }));
    } catch (error) {
      // If a package can't be deleted, it does no harm: the unsealed database is preferred to it, and replaces it at the next
      // sealing.
      console.warn(`[save] ${sealed} stays:`, error);
    }
  }
};

/** Returns a string that changes whenever the file does, or undefined when there is no such file. */
const describeFile = (file: string): string | undefined => {
  const found = statSync(file, { throwIfNoEntry: false });
  return found && `${found.ino} ${found.size} ${found.mtimeMs}`;
};

/**
 * The state of each file when it was last checked. While the program starts, it opens the same file up to twenty times, and has
 * to check it only once.
 */
const judged = new Map<string, string | undefined>();

/**
 * Opens the file. If SQLite would never finish reading its list of tables, throws the error that SQLite uses for damage. No other
 * connection of the program may have the file open, because that connection would lose its lock on the file.
 */
const openSaveFile = (dbPath: string, options?: Sqlite.Options): Database => {
  const open = () => new Sqlite(dbPath, { ...options, fileMustExist: true });
  const state = describeFile(dbPath);
  if (!state || state === judged.get(dbPath)) return open();
  if (isTableListOfFileEndless(dbPath)) throw new Sqlite.SqliteError(`${dbPath} has no end`, 'SQLITE_CORRUPT');
  judged.set(dbPath, describeFile(dbPath));
  return open();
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

/**
 * Makes each commit outlive a power cut. A request is forgotten once its answer is in the save, so the answer must not get lost.
 */
export const flushEachCommit = (db: Database): void => {
  db.pragma('journal_mode = WAL');
  db.pragma('synchronous = FULL');
};

/**
 * Closes a connection on which something has failed. A second failure is ignored, because the first one is the reason that
 * counts.
 */
export const closeQuietly = (db: Database): void => {
  try {
    db.close();
  } catch {
    // If a statement is still running, the connection stays open.
  }
};

export const withDatabase = <Answer>(db: Database, ask: (db: Database) => Answer): Answer => {
  try {
    return ask(db);
  } finally {
    db.close();
  }
};

/** Whether the file is a database with this table. */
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

/**
 * Deletes the `-wal` and `-shm` files. Returns false when one stays: SQLite would replay the `-wal` file into the next database
 * of this name.
 */
export const removeSqliteSidecars = (dbPath: string): boolean => {
  try {
    for (const ending of ['-wal', '-shm']) retryWhileInUse(() => rmSync(dbPath + ending, { recursive: true, force: true }));
    return true;
  } catch {
    // The caller learns of the failure from `false`.
    return false;
  }
};

/**
 * Deletes the `-wal` and `-shm` files of a database, before another file takes its place. Throws when one of them can't be
 * deleted.
 */
export const removeSidecarsOrThrow = (dbPath: string): void => {
  if (!removeSqliteSidecars(dbPath)) throw new Error(`SQLITE_SIDECAR_REMOVE_FAILED:${dbPath}`);
};

/** Deletes a working copy of a database. What can't be deleted stays, and does no harm. */
export const removeDatabaseFile = (dbPath: string): void => {
  try {
    rmSync(dbPath, { force: true });
  } catch {
    // If the database can't be deleted, its `-wal` and `-shm` files perhaps can.
  }
  removeSqliteSidecars(dbPath);
};

/** Returns where the `-wal` file of the damaged database is kept until the repaired one has taken its place. */
const logBehind = (candidatePath: string): string => `${candidatePath}-log`;

/**
 * Deletes the working copies of repairs, each of which is as large as the database itself. If a repair has ended before its copy
 * replaced the damaged database, that first gets its `-wal` file back. No connection may have the database open.
 */
export const removeWorkingCopies = (dbPath: string): void => {
  const { dir, base } = path.parse(dbPath);
  const copies = readdirSync(dir)
    .filter((name) => ['mended', 'repair'].some((kind) => name.startsWith(`${base}.${kind}-`)))
    .map((name) => path.join(dir, name));
  for (const copy of copies) if (existsSync(logBehind(copy))) moveFile(logBehind(copy), `${dbPath}-wal`);
  for (const copy of copies) removeDatabaseFile(copy);
};

/**
 * Lets `build` write a repaired database to another path, and puts it in the place of the damaged one if `build` returns true. No
 * connection may have either file open.
 */
export const replaceDatabase = (dbPath: string, build: (candidatePath: string) => boolean): boolean => {
  const candidatePath = `${dbPath}.mended-${process.pid}-${randomUUID()}.tmp`;
  try {
    if (!build(candidatePath)) return false;
    // SQLite would replay the `-wal` file into the repaired database. But the damaged one still needs it if it can't be replaced.
    if (existsSync(`${dbPath}-wal`)) moveFile(`${dbPath}-wal`, logBehind(candidatePath));
    removeSidecarsOrThrow(dbPath);
    moveFile(candidatePath, dbPath);
    return true;
  } finally {
    removeWorkingCopies(dbPath);
  }
};

/**
 * Returns an unused path beside the file, such as "game_state.damaged-20260131T094500123.db". The program never opens such files.
 */
export const unusedPathBeside = (filePath: string, why: string, now: number): string => {
  const [, stem = filePath, ending = ''] = /^(.*?)(\.[^./\\]*)?$/s.exec(filePath) ?? [];
  const time = new Date(now).toISOString().replace(/[-:.Z]/g, '');
  for (let attempt = 0; ; attempt += 1) {
    const free = `${stem}.${why}-${time}${attempt ? `-${attempt}` : ''}${ending}`;
    if (!existsSync(free)) return free;
  }
};
