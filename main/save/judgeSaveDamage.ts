/**
 * Judges how much of a save database can still be used. This is done before a file is used as the save, and before it replaces an
 * older package.
 */
import { closeSync, openSync, readFileSync, readSync, statSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { areEndless, removeRepeatedPagePointers } from './circularPointersInDatabaseFile.ts';
import {
  describeTablesOfNewSave,
  findDamagedTableDefinitions,
  hasExpectedTables,
  hasOnlyKnownTables,
  readTableDefinitions,
} from './expectedSaveTables.ts';
import { isDiskFailure } from './makeFilesAccessible.ts';
import { closeQuietly, openSaveFileReadWrite, SAVE_DB_CORE_TABLE, type SaveName } from './saveFiles.ts';
import { readColumnNames } from './schema/columns.ts';
import { dropForeignSchema, listTablePositionsInFile } from './schemaCleanup.ts';

type SaveCondition =
  /** Every page can be read. */
  | 'sound'
  /** The player can be read, but not all the rest: `mendSave` can make the save whole again. */
  | 'broken'
  /** The player can be read, but the tables aren't those of a save. For example, a column is missing, or is a generated one. */
  | 'misshapen'
  /** The player or the table of flights is lost, but other rows are left. They are of use only together with an older save. */
  | 'headless'
  /** Nothing can be read. */
  | 'lost';

/** Whether the file can be used as the save, if need be after mending. */
export const isUsableSave = (condition: SaveCondition): boolean => condition !== 'headless' && condition !== 'lost';

const HEAD_LENGTH = 100;

/**
 * Only `integrity_check` finds an index that contradicts its table, which would make writing fail. The flight log doesn't get
 * this check: it may be large, and each start would take longer.
 */
const checksAtStart: Readonly<Record<SaveName, Check>> = { 'game_state.db': 'integrity_check', 'flight_log.db': 'quick_check' };

/**
 * Judges how much of the file can be used. Throws when the file can't be read at the moment, because it might still be intact. No
 * connection of this program may have it open.
 */
export const judgeSaveDamage = (dbPath: string, name: SaveName, check: Check = checksAtStart[name]): SaveCondition => {
  // The layout is checked first, because the table definitions of a forged save could keep the checks below busy for ever.
  const isFit = isReadRight(dbPath) && askFile(dbPath, (db) => hasExpectedTables(db, name) && isSpeltRight(db, name));
  const isSound = (db: Database): boolean =>
    endsWithPage(db) && holdsPlayer(db, name) && isWhole(db, check) && isNumbered(db, name);
  if (isFit && askFile(dbPath, isSound)) return 'sound';
  const isLeft = (db: Database): boolean =>
    holdsPlayer(db, name) && (name !== 'game_state.db' || judgeTable(db, 'user_status') !== 'foreign');
  if (!ask(openDamagedSave(dbPath), isLeft)) {
    return ask(openDamagedSave(dbPath), (db) => holdsRows(db, name)) ? 'headless' : 'lost';
  }
  return isFit ? 'broken' : 'misshapen';
};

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

const isSpeltRight = (db: Database, name: SaveName): boolean =>
  hasOnlyKnownTables(db, name) ||
  findDamagedTableDefinitions(readTableDefinitions(db), describeTablesOfNewSave(name).definitions).length === 0;

/** Whether the save has a table or an index that this program never creates, for example one with a wrong letter in its name. */
export const hasUnknownTables = (dbPath: string, name: SaveName): boolean =>
  !askFile(dbPath, (db) => hasOnlyKnownTables(db, name));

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

export const openSaveInMemory = (content: Buffer): Database => {
  const db = openFinite(restoreFileHeader(content));
  runOrFalseIfDamaged(() => {
    dropForeignSchema(db);
    return true;
  });
  return tolerateDamage(db);
};

const openFinite = (content: Buffer): Database => {
  if (areEndless(content, [1])) removeRepeatedPagePointers(content, [1]);
  const db = tolerateDamage(new Sqlite(content));
  const firstPages = listTablePositionsInFile(db);
  if (!areEndless(content, firstPages)) return db;
  db.close();
  removeRepeatedPagePointers(content, firstPages);
  return tolerateDamage(new Sqlite(content));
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

export const isDatabase = (db: Database): boolean =>
  runOrFalseIfDamaged(() => db.prepare('SELECT 1 FROM sqlite_master LIMIT 0').all().length === 0);

const ask = (db: Database, question: (db: Database) => boolean): boolean => {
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

/** Whether the most important table can be read: the player's, or in the flight log the table of flights. */
const holdsPlayer = (db: Database, name: SaveName): boolean => {
  const core = SAVE_DB_CORE_TABLE[name];
  if (readColumnNames(db, core).length === 0) return false;
  // The player has one row. A forged save may have so many that they would fill the memory, so only two are read.
  if (name === 'game_state.db') db.prepare(`SELECT * FROM ${core} LIMIT 2`).all();
  return true;
};

/** Whether the player's row has the id 1, which all queries of the program expect. */
const isNumbered = (db: Database, name: SaveName): boolean =>
  name !== 'game_state.db' || db.prepare('SELECT 1 FROM user_status WHERE id <> 1').get() === undefined;

const holdsRows = (db: Database, name: SaveName): boolean =>
  [...describeTablesOfNewSave(name).firstColumns.keys()].some((table) =>
    runOrFalseIfDamaged(() => readColumnNames(db, table).length > 0 && db.prepare(`SELECT 1 FROM ${table}`).get() !== undefined),
  );

type Check = 'integrity_check' | 'quick_check';

/**
 * Returns one line for each fault. SQLite reports all faulty pages in one string of many lines, which is split here. If the check
 * stops with an error at an unreadable page, `found` still has the lines up to there.
 */
export const listFaults = (db: Database, check: Check, about: string, found: string[] = []): string[] => {
  for (const text of db.prepare<[], string>(`PRAGMA ${check}(${about})`).pluck().iterate())
    found.push(...text.split('\n').filter((line) => !line.startsWith('*** in database ')));
  return found;
};

/**
 * Whether the file ends with a whole page. SQLite doesn't notice when the last page is cut short, but can't read the rows that
 * continue there.
 */
const endsWithPage = (db: Database): boolean => statSync(db.name).size % Number(db.pragma('page_size', { simple: true })) === 0;

const isWhole = (db: Database, check: Check): boolean => listFaults(db, check, '1').every((fault) => fault === 'ok');

/**
 * SQLite's message for a value of the wrong type, such as a number stored as text. SQLite never stores such a value, so the row
 * must belong to another table.
 */
const foreignRow = /^(?:NUMERIC|TEXT) value in /;
const foreignPage = /out of order|2nd reference/;
const otherFault = /^ok$|value in |constraint failed|index|never used|Freelist/i;

/** "holey": rows are missing, even if reading the table causes no error. "foreign": the table contains rows of another one. */
export const judgeTable = (db: Database, table: string): 'sound' | 'holey' | 'foreign' => {
  try {
    if (readColumnNames(db, table).length === 0) return 'holey';
    const root = db.prepare('SELECT rootpage FROM sqlite_master WHERE name = ?').pluck().get(table);
    const faults: string[] = [];
    const isRead = runOrFalseIfDamaged(() => listFaults(db, 'quick_check', quoteSqlName(table), faults).length > 0);
    // SQLite's messages name a table by the number of its first page. A message without such a number counts as one about this
    // table.
    const ofTree = faults.filter(
      (fault) => (/Tree (\d+) /.exec(fault)?.[1] ?? `${root}`) === `${root}` && !otherFault.test(fault),
    );
    if (faults.some((fault) => foreignRow.test(fault)) || ofTree.some((fault) => foreignPage.test(fault))) return 'foreign';
    return isRead && ofTree.length === 0 ? 'sound' : 'holey';
  } catch (error) {
    if (isDamageError(error)) return 'holey';
    throw error;
  }
};

export const quoteSqlName = (name: string): string => `"${name.replaceAll('"', '""')}"`;
