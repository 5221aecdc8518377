/**
 * What a database of the save is worth. One measure for all that may lie in its place: it is asked before a file is used,
 * and before a file is sealed over an older package.
 */
import { closeSync, openSync, readFileSync, readSync, statSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { cutRepeats, findEndless } from './endlessSave.ts';
import { isTroubleOfDisk } from './fileAccess.ts';
import { dropForeignSchema, listFirstPages } from './plainSchema.ts';
import { closeQuietly, openSaveFileReadWrite, SAVE_DB_CORE_TABLE, type SaveName } from './saveFiles.ts';
import { findMisspelt, fitsLayout, isOfOurs, readDefinitions, todaysLayout } from './saveLayout.ts';
import { readColumnNames } from './schema/columns.ts';

type SaveCondition =
  /** Every page can be read. */
  | 'sound'
  /** The player can be read, but not all the rest: `mendSave` makes a whole save of it. */
  | 'broken'
  /** So can this, but its tables aren't those of a save: they lack something, or do more than hold rows. */
  | 'misshapen'
  /** Its player or its flights are lost, but not all the rest: of use only together with an older one. */
  | 'headless'
  /** Nothing can be read. */
  | 'lost';

/** It can take its place as the save, mended or not. */
export const isSave = (condition: SaveCondition): boolean => condition !== 'headless' && condition !== 'lost';

const HEAD_LENGTH = 100;

/** An index that contradicts its table makes writing fail. In the log, which may be large, each start would take long to see it. */
const checksAtStart: Readonly<Record<SaveName, Check>> = { 'game_state.db': 'integrity_check', 'flight_log.db': 'quick_check' };

/** Raises when the file can't be read just now, which says nothing of it. No connection of this program may hold it. */
export const judgeSave = (dbPath: string, name: SaveName, check: Check = checksAtStart[name]): SaveCondition => {
  // First: what definitions have SQLite work out may take for ever.
  const isFit = isReadRight(dbPath) && askFile(dbPath, (db) => fitsLayout(db, name) && isSpeltRight(db, name));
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

/** Where each save says the same, SQLite believes anything else: it would misread the pages, or refuse to change them. */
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
  isOfOurs(db, name) || findMisspelt(readDefinitions(db), todaysLayout(name).definitions).length === 0;

/** Definitions that only an older save can explain, or a wrong letter. */
export const hasStrangeTables = (dbPath: string, name: SaveName): boolean => !askFile(dbPath, (db) => isOfOurs(db, name));

/** As it lies on the disk: a connection that is open may still have a page in memory that is bad there. */
export const isReadableOnDisk = (dbPath: string): boolean => ask(new Sqlite(dbPath, { fileMustExist: true }), isReadable);

export const isReadable = (db: Database): boolean => unlessDamaged(() => isWhole(db, 'quick_check'));

/** What can be read of it. In memory, since no trouble of the disk may pass for damage here. */
export const openDamagedSave = (dbPath: string): Database => {
  // The newest changes stand in the log.
  askFile(dbPath, (db) => {
    if (tolerateDamage(db).pragma('wal_checkpoint(TRUNCATE)', { simple: true })) throw new Error(`SAVE_IN_USE:${dbPath}`);
    return true;
  });
  return openSaveInMemory(readFileSync(dbPath));
};

export const openSaveInMemory = (content: Buffer): Database => {
  const db = openFinite(restoreHead(content));
  unlessDamaged(() => {
    dropForeignSchema(db);
    return true;
  });
  return tolerateDamage(db);
};

const openFinite = (content: Buffer): Database => {
  const isEndless = findEndless(content);
  if (isEndless(1)) cutRepeats(content, 1);
  const db = tolerateDamage(new Sqlite(content));
  const endless = listFirstPages(db).filter(isEndless);
  if (endless.length === 0) return db;
  db.close();
  for (const firstPage of endless) cutRepeats(content, firstPage);
  return tolerateDamage(new Sqlite(content));
};

/**
 * The first bytes say how the rest is to be read. They are the same in each save, but for what its length tells. Writes them into
 * `content`, as if no log lay beside it.
 */
export const restoreHead = (content: Buffer): Buffer => {
  const [newSave] = todaysLayout('game_state.db').files;
  if (!newSave || content.length < HEAD_LENGTH) return content;
  const ownSize = content.readUInt16BE(16);
  newSave.copy(content, 0, 0, HEAD_LENGTH);
  // A save from elsewhere may have pages of another size: a power of two.
  if (ownSize >= 512 && (ownSize & (ownSize - 1)) === 0) content.writeUInt16BE(ownSize, 16);
  content.writeUInt32BE(Math.floor(content.length / content.readUInt16BE(16)), 28);
  // Which pages are unused nobody knows.
  return content.fill(0, 32, 40);
};

/** SQLite refuses a database that is shorter than it should be, or whose list of tables has a hole, unless it is told. */
const tolerateDamage = (db: Database): Database => {
  db.unsafeMode(true).pragma('writable_schema = ON');
  return db;
};

export const isDatabase = (db: Database): boolean =>
  unlessDamaged(() => db.prepare('SELECT 1 FROM sqlite_master LIMIT 0').all().length === 0);

const ask = (db: Database, question: (db: Database) => boolean): boolean => {
  try {
    return unlessDamaged(() => question(db));
  } finally {
    closeQuietly(db);
  }
};

const askFile = (dbPath: string, question: (db: Database) => boolean): boolean =>
  unlessDamaged(() => ask(openSaveFileReadWrite(dbPath), question));

/** Whatever is no trouble of the disk: else a single byte could keep the game from ever starting. */
export const isDamage = (error: unknown): boolean => error instanceof Sqlite.SqliteError && !isTroubleOfDisk(error);

export const unlessDamaged = (question: () => boolean): boolean => {
  try {
    return question();
  } catch (error) {
    if (isDamage(error)) return false;
    throw error;
  }
};

/** A log of flights has none, but its flights. */
const holdsPlayer = (db: Database, name: SaveName): boolean => {
  const core = SAVE_DB_CORE_TABLE[name];
  if (readColumnNames(db, core).length === 0) return false;
  // He has one row. More of them, as a save from elsewhere may bring, could fill the memory.
  if (name === 'game_state.db') db.prepare(`SELECT * FROM ${core} LIMIT 2`).all();
  return true;
};

/** Everybody asks for the player by the same number. */
const isNumbered = (db: Database, name: SaveName): boolean =>
  name !== 'game_state.db' || db.prepare('SELECT 1 FROM user_status WHERE id <> 1').get() === undefined;

const holdsRows = (db: Database, name: SaveName): boolean =>
  [...todaysLayout(name).firstColumns.keys()].some((table) =>
    unlessDamaged(() => readColumnNames(db, table).length > 0 && db.prepare(`SELECT 1 FROM ${table}`).get() !== undefined),
  );

type Check = 'integrity_check' | 'quick_check';

/**
 * Returns one line for each fault. SQLite tells of all faulty pages in one text of many lines. `found` has the lines even if
 * the check ends with an error, at a page that can't be read at all.
 */
export const listFaults = (db: Database, check: Check, about: string, found: string[] = []): string[] => {
  for (const text of db.prepare<[], string>(`PRAGMA ${check}(${about})`).pluck().iterate())
    found.push(...text.split('\n').filter((line) => !line.startsWith('*** in database ')));
  return found;
};

/** Where a file was cut within its last page, SQLite finds nothing wrong, but can't read the rows that go on there. */
const endsWithPage = (db: Database): boolean => statSync(db.name).size % Number(db.pragma('page_size', { simple: true })) === 0;

const isWhole = (db: Database, check: Check): boolean => listFaults(db, check, '1').every((fault) => fault === 'ok');

/** SQLite itself stores no number as text, nor the reverse: such a row belongs to another table. */
const foreignRow = /^(?:NUMERIC|TEXT) value in /;
const foreignPage = /out of order|2nd reference/;
const otherFault = /^ok$|value in |constraint failed|index|never used|Freelist/i;

/** "holey": rows are missing, also where no error says so. "foreign": there are rows of another table among them. */
export const judgeTable = (db: Database, table: string): 'sound' | 'holey' | 'foreign' => {
  try {
    if (readColumnNames(db, table).length === 0) return 'holey';
    const root = db.prepare('SELECT rootpage FROM sqlite_master WHERE name = ?').pluck().get(table);
    const faults: string[] = [];
    const isRead = unlessDamaged(() => listFaults(db, 'quick_check', quote(table), faults).length > 0);
    // What is said of a page names no tree.
    const ofTree = faults.filter(
      (fault) => (/Tree (\d+) /.exec(fault)?.[1] ?? `${root}`) === `${root}` && !otherFault.test(fault),
    );
    if (faults.some((fault) => foreignRow.test(fault)) || ofTree.some((fault) => foreignPage.test(fault))) return 'foreign';
    return isRead && ofTree.length === 0 ? 'sound' : 'holey';
  } catch (error) {
    if (isDamage(error)) return 'holey';
    throw error;
  }
};

export const quote = (name: string): string => `"${name.replaceAll('"', '""')}"`;
