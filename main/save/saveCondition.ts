/** Whether a file in the place of a save database serves as one, asked before it is opened for good. */
import { chmodSync, closeSync, existsSync, openSync, rmSync, statSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { openSaveFileReadWrite, SAVE_DB_CORE_TABLE, type SaveName } from './saveFiles.ts';

/** False for a folder, and for what its owner may not read. A save that was copied back may only have become read-only. */
export const isAccessible = (filePath: string): boolean => {
  if (!existsSync(filePath)) return true;
  if (!statSync(filePath).isFile()) return false;
  return canBeOpened(filePath) || (tryToUnlock(filePath) && canBeOpened(filePath));
};

const canBeOpened = (filePath: string): boolean => {
  try {
    closeSync(openSync(filePath, 'r+'));
    return true;
  } catch (error) {
    if (isRefusal(error)) return false;
    throw error;
  }
};

const tryToUnlock = (filePath: string): boolean => {
  try {
    chmodSync(filePath, 0o600);
    return true;
  } catch (error) {
    if (isRefusal(error)) return false;
    throw error;
  }
};

const isRefusal = (error: unknown): boolean =>
  error instanceof Error && 'code' in error && (error.code === 'EACCES' || error.code === 'EPERM');

export const isSave = (dbPath: string, name: SaveName): boolean => answers(dbPath, (db) => holdsCoreTable(db, name));

/** Looks at every page. */
export const isSoundSave = (dbPath: string, name: SaveName): boolean =>
  answers(dbPath, (db) => holdsCoreTable(db, name) && (isWhole(db) || canBeRead(db)));

const answers = (dbPath: string, question: (db: Database) => boolean): boolean => {
  // SQLite makes the index of a log anew, but trips over one that it can't read.
  if (!isAccessible(`${dbPath}-shm`)) rmSync(`${dbPath}-shm`, { recursive: true });
  if (!isAccessible(dbPath) || !isAccessible(`${dbPath}-wal`)) return false;
  let db: Database | undefined;
  try {
    db = openSaveFileReadWrite(dbPath);
    return question(db);
  } catch (error) {
    // Any other trouble, such as a full disk, says nothing of the file: it may be sound, and the newest.
    if (error instanceof Sqlite.SqliteError && /^SQLITE_(CORRUPT|NOTADB|IOERR_(SHORT_)?READ)/.test(error.code)) return false;
    throw error;
  } finally {
    db?.close();
  }
};

const readTables = (db: Database): string[] =>
  db.prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all();

const holdsCoreTable = (db: Database, name: SaveName): boolean => readTables(db).includes(SAVE_DB_CORE_TABLE[name]);

const isWhole = (db: Database): boolean => db.pragma('quick_check(1)', { simple: true }) === 'ok';

/** A row that breaks a rule of its table hinders nobody. */
const canBeRead = (db: Database): boolean => {
  for (const table of readTables(db)) {
    // Each row is read whole, and none by way of an index.
    for (const _row of db.prepare(`SELECT * FROM "${table}" NOT INDEXED`).iterate());
  }
  return true;
};
