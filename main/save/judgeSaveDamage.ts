/**
 * Finds out whether a save database is damaged. This is done before a file is used as the save, and before it replaces an older
 * package.
 */
import { closeSync, openSync, readFileSync, readSync, statSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { isTableListEndless } from './endlessTableList.ts';
import { describeTablesOfNewSave, hasExpectedTables } from './expectedSaveTables.ts';
import { isDiskFailure } from './makeFilesAccessible.ts';
import { closeQuietly, openSaveFileReadWrite, SAVE_DB_CORE_TABLE, type SaveName } from './saveFiles.ts';
import { dropForeignSchema } from './schemaCleanup.ts';

const HEAD_LENGTH = 100;

/**
 * Only `integrity_check` finds an index that contradicts its table, which would make writing fail. The flight log doesn't get
 * this check: it may be large, and each start would take longer.
 */
const checksAtStart: Readonly<Record<SaveName, Check>> = { 'game_state.db': 'integrity_check', 'flight_log.db': 'quick_check' };

/**
 * Whether the file can be used as the save without any repair. Throws when the file can't be read at the moment, because it might
 * still be intact. No connection of this program may have it open.
 */
export const isSaveSound = (dbPath: string, name: SaveName, check: Check = checksAtStart[name]): boolean =>
  // The layout is checked first, because the table definitions of a forged save could keep the next check busy for ever.
  isTableListSound(dbPath, name) && askFile(dbPath, (db) => endsWithPage(db) && isWhole(db, check) && isNumbered(db, name));

/** Whether the first pages are right, which say how to read the file and which tables it has. */
export const isTableListSound = (dbPath: string, name: SaveName): boolean =>
  isReadRight(dbPath) && askFile(dbPath, (db) => hasExpectedTables(db, name));

/** Whether the player, or in the flight log the flights, can still be read. */
export const isSaveUsable = (dbPath: string, name: SaveName): boolean =>
  isSaveSound(dbPath, name) ||
  ask(openDamagedSave(dbPath), (db) => {
    db.prepare(`SELECT * FROM ${SAVE_DB_CORE_TABLE[name]} LIMIT 2`).all();
    return true;
  });

/**
 * Whether the file's header has the values that every save has. With other values, SQLite would misread the pages, or refuse to
 * change them.
 */
const isReadRight = (dbPath: string): boolean => {
  const file = openSync(dbPath, 'r');
  try {
    const head = Buffer.alloc(HEAD_LENGTH);
    readSync(file, head, 0, HEAD_LENGTH, 0);
    const [form, , unusedBytes] = head.subarray(18);
    return Number(form) <= 2 && unusedBytes === 0 && head.readUInt32BE(52) === 0;
  } finally {
    closeSync(file);
  }
};

/** Whether the file on the disk can be read. An open connection may still have a page in memory that is damaged on the disk. */
export const isReadableOnDisk = (dbPath: string): boolean => ask(new Sqlite(dbPath, { fileMustExist: true }), isDatabaseReadable);

export const isDatabaseReadable = (db: Database): boolean => runOrFalseIfDamaged(() => isWhole(db, 'quick_check'));

/** Reads the damaged save into memory and opens it there. From then on, a failing disk can't be mistaken for damage. */
export const openDamagedSave = (dbPath: string): Database => {
  // This writes the newest changes from the `-wal` file into the database file.
  askFile(dbPath, (db) => {
    if (tolerateDamage(db).pragma('wal_checkpoint(TRUNCATE)', { simple: true })) throw new Error(`SAVE_IN_USE:${dbPath}`);
    return true;
  });
  return openSaveInMemory(readFileSync(dbPath));
};

/** Opens a copy of `content`, whose first bytes this may change. */
export const openSaveInMemory = (content: Buffer): Database => {
  const restored = restoreFileHeader(content);
  const isEndless = isTableListEndless(restored.length, (start, end) => restored.subarray(start, end));
  const db = tolerateDamage(new Sqlite(isEndless ? Buffer.alloc(0) : restored));
  runOrFalseIfDamaged(() => {
    dropForeignSchema(db);
    return true;
  });
  return tolerateDamage(db);
};

/**
 * Replaces the first 100 bytes, which tell SQLite how to read the file, by those of a new save. Only the page size and the number
 * of pages are adapted. The new bytes also say that there is no `-wal` file. A file that is shorter than these bytes counts as
 * empty, because SQLite can't open it.
 */
export const restoreFileHeader = (content: Buffer): Buffer => {
  if (content.length < HEAD_LENGTH) return Buffer.alloc(0);
  const ownSize = content.readUInt16BE(16);
  describeTablesOfNewSave('game_state.db').files[0]?.copy(content, 0, 0, HEAD_LENGTH);
  // A save from elsewhere may have another page size, which is valid if it is a power of two.
  if (ownSize >= 512 && (ownSize & (ownSize - 1)) === 0) content.writeUInt16BE(ownSize, 16);
  content.writeUInt32BE(Math.floor(content.length / content.readUInt16BE(16)), 28);
  // The list of unused pages is emptied, because nothing tells which pages are unused.
  return content.fill(0, 32, 40);
};

/** Makes SQLite accept a database that is too short, or whose list of tables is damaged. */
const tolerateDamage = (db: Database): Database => {
  db.unsafeMode(true).pragma('writable_schema = ON');
  return db;
};

/** Asks a question about the database, and closes it. Returns false when damage prevents the answer. */
export const ask = (db: Database, question: (db: Database) => boolean): boolean => {
  try {
    return runOrFalseIfDamaged(() => question(db));
  } finally {
    closeQuietly(db);
  }
};

const askFile = (dbPath: string, question: (db: Database) => boolean): boolean =>
  runOrFalseIfDamaged(() => ask(openSaveFileReadWrite(dbPath), question));

/**
 * Whether the error comes from the file's content. Every SQLite error counts, except those of a failing disk. If some damage
 * weren't recognised, a single wrong byte could keep the game from ever starting.
 */
export const isDamageError = (error: unknown): boolean => error instanceof Sqlite.SqliteError && !isDiskFailure(error);

export const runOrFalseIfDamaged = (question: () => boolean): boolean => {
  try {
    return question();
  } catch (error) {
    if (isDamageError(error)) return false;
    throw error;
  }
};

/** Whether the player's row has the id 1, which all queries of the program expect. */
const isNumbered = (db: Database, name: SaveName): boolean =>
  name !== 'game_state.db' || db.prepare('SELECT 1 FROM user_status WHERE id <> 1').get() === undefined;

type Check = 'integrity_check' | 'quick_check';

/**
 * Whether the file ends with a whole page. SQLite doesn't notice when the last page is cut short, but can't read the rows that
 * continue there.
 */
const endsWithPage = (db: Database): boolean => statSync(db.name).size % Number(db.pragma('page_size', { simple: true })) === 0;

/** With the limit of one fault, SQLite stops before it reads the rows of a table whose pages lead back to each other. */
const isWhole = (db: Database, check: Check): boolean => db.pragma(`${check}(1)`, { simple: true }) === 'ok';

/**
 * Whether the database has no other faults than unused pages, which VACUUM removes. SQLite reports all faulty pages in one text,
 * before it reads any rows. In a forged save, reading the rows could never end. The limit is high, because each unused page counts
 * as a fault.
 */
export const isWholeExceptUnusedPages = (db: Database, check: Check): boolean => {
  for (const text of db.prepare<[], string>(`PRAGMA ${check}(100000)`).pluck().iterate()) {
    if (!text.split('\n').every((line) => /^ok$|^\*\*\* in database|never used$/.test(line))) return false;
  }
  return true;
};

/**
 * Whether this is an ordinary table that can be read completely. In a forged save, reading a view or a computed column might never
 * end.
 */
export const isTableWhole = (db: Database, table: string): boolean =>
  runOrFalseIfDamaged(
    () =>
      db.prepare("SELECT 1 FROM pragma_table_list(?) WHERE type = 'table'").get(table) !== undefined &&
      db.prepare('SELECT 1 FROM pragma_table_xinfo(?) WHERE hidden').get(table) === undefined &&
      db.pragma(`quick_check(${quoteSqlName(table)})`, { simple: true }) === 'ok',
  );

export const quoteSqlName = (name: string): string => `"${name.replaceAll('"', '""')}"`;
