/**
 * Keeps a copy of the server's database file, which holds the careers of all who play here. The copy is made soon after the
 * server starts, when it stops, and when somebody founds a company, but never from a damaged file.
 *
 * When the server starts, it mends a damaged file with this copy. If the damaged records haven't changed since the copy was made,
 * only they come from it. Otherwise, all companies go back to their state in the copy. If the copy is damaged, too, each company
 * is restored from its player's save.
 */
import { chmodSync, existsSync, renameSync, rmSync } from 'node:fs';
import Sqlite, { type Database, type Statement } from 'better-sqlite3';
import { checksumOf, type DatabaseRow, findDamagedTable, isDamagedRow } from './databaseRowChecksums.ts';

const copyOf = (file: string): string => `${file}.copy`;
const mendedOf = (file: string): string => `${file}.mended`;

/** The suffixes of the main file (none) and of the files beside it, which can hold the newest changes. */
const endings = ['', '-wal', '-shm'];

/**
 * Whether the error means that the file is damaged. Any other cause, such as a locked file or a full disk, will pass. A file that
 * can only be read counts as damaged, too. SQLite reports `READONLY` for it, or `IOERR_LOCK` if it has to lock the file first.
 */
const isDamage = (error: unknown): boolean =>
  /^SQLITE_(CORRUPT|NOTADB|TOOBIG|CANTOPEN|IOERR_(READ|SHORT_READ|LOCK)|READONLY|ERROR|CONSTRAINT)/.test(
    String(Object(error).code),
  );

/**
 * Repeats `work` for a while if the file can't be read, because a disk or a virus scanner can block it for a moment. Only a file
 * that stays blocked counts as damaged.
 */
const insist = <Result>(work: () => Result): Result => {
  for (let left = 8; ; left -= 1) {
    try {
      return work();
    } catch (error) {
      if (left === 0 || !/^SQLITE_(CANTOPEN|IOERR_READ)/.test(String(Object(error).code))) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 250);
    }
  }
};

/** Opens a database for reading. Returns an empty one if the file is missing or can't be opened. */
const openToRead = (file: string): Database => {
  try {
    if (existsSync(file)) return insist(() => new Sqlite(file, { readonly: true }));
  } catch (error) {
    if (!isDamage(error)) throw error;
  }
  return new Sqlite(':memory:');
};

/** The number of rows, or 0 when they can't be read. */
const count = (db: Database, rows: string): number => {
  try {
    return Number(db.prepare(`SELECT COUNT(*) FROM ${rows}`).pluck().get());
  } catch (error) {
    if (!isDamage(error)) throw error;
    return 0;
  }
};

const refuse = (reason: unknown): never => {
  throw Object.assign(new Error(String(reason)), { code: 'SQLITE_CORRUPT' });
};

const readSchema = (db: Database): readonly string[] => db.prepare('SELECT sql FROM sqlite_schema').pluck().all().map(String);

/**
 * Whether the schema contains this definition. Further columns after `checksum` are accepted, because a later version of the game
 * might have added them.
 */
const isIn = (schema: readonly string[], definition: string): boolean => {
  const [start = '', end = ''] = definition.split(/(?<=checksum INTEGER)/);
  return schema.some((one) => one.startsWith(start) && one.endsWith(end));
};

const refuseDamaged = (db: Database, open: (file: string) => Database): void => {
  const found = db.pragma('integrity_check', { simple: true });
  if (found !== 'ok') refuse(found);
  // If a letter of the schema is damaged, SQLite can read wrong rows or refuse each change, although `integrity_check` finds
  // nothing. So the schema is compared with that of a new database.
  const fresh = open(':memory:');
  const known = readSchema(db);
  const isWhole = readSchema(fresh).every((definition) => isIn(known, definition));
  fresh.close();
  if (!isWhole) refuse('the schema is not as it was written');
  const table = findDamagedTable(db);
  if (table) refuse(`a row of "${table}" is not as it was written`);
};

/** Returns the columns of the primary key. */
const readKey = (db: Database, table: string): readonly string[] =>
  db.prepare<[], string>(`SELECT name FROM pragma_table_info('${table}') WHERE pk > 0 ORDER BY pk`).pluck().all();

/**
 * Reads the rows one by one. If a page is damaged, the rows behind it are read backwards, from the last one on. Returns true when
 * all rows could be read.
 */
const readRows = (db: Database, table: string, read: (row: DatabaseRow) => void, which = ''): boolean => {
  for (const direction of ['ASC', 'DESC']) {
    try {
      const order = readKey(db, table).map((name) => `${name} ${direction}`);
      const rows = db.prepare<[], DatabaseRow>(`SELECT * FROM ${table} NOT INDEXED ${which} ORDER BY ${order.join()}`);
      for (const row of rows.iterate()) read(row);
      return direction === 'ASC';
    } catch (error) {
      if (!isDamage(error)) throw error;
    }
  }
  return false;
};

/**
 * Returns a number for each account, which shows how new its data is: it grows with each company that the player has given up,
 * and with each change of the current company's economy. An account is left out when its number can't be read.
 */
const readAges = (db: Database): ReadonlyMap<unknown, number> => {
  const games = new Map<unknown, number>();
  readRows(db, 'accounts', (row) => {
    if (!isDamagedRow('accounts', row)) games.set(row.user_id, JSON.parse(String(row.record)).resetCount * 1e9);
  });
  const ages = new Map(games);
  const read = (row: DatabaseRow): void => {
    const game = games.get(row.owner);
    if (game === undefined || isDamagedRow('records', row)) ages.delete(row.owner);
    else ages.set(row.owner, game + JSON.parse(String(row.value)).version);
  };
  return readRows(db, 'records', read, "WHERE part = 'economy'") ? ages : new Map();
};

/**
 * Whether `db` has lost its newest changes: it has fewer accounts than the copy, or `readAges` returns a lower number for one of
 * the accounts.
 */
const isOlder = (db: Database, copy: Database): boolean => {
  const copied = new Set<unknown>();
  readRows(copy, 'accounts', (row) => void (isDamagedRow('accounts', row) || copied.add(row.user_id)));
  const ages = readAges(db);
  return count(db, 'accounts') < copied.size || [...readAges(copy)].some(([owner, age]) => (ages.get(owner) ?? age) < age);
};

/** Returns false when the row was there before. */
type Insert = (table: string, row: DatabaseRow, orElse?: 'IGNORE' | 'REPLACE') => boolean;

/** Prepares each SQL statement only once: a long career has hundreds of thousands of rows, and the player waits for them. */
const createInsert = (to: Database): Insert => {
  const statements = new Map<string, Statement<[DatabaseRow]>>();
  const columns = new Map<string, readonly string[]>();
  return (table, row, orElse = 'IGNORE') => {
    const known = columns.get(table) ?? to.prepare<[], string>(`SELECT name FROM pragma_table_info('${table}')`).pluck().all();
    columns.set(table, known);
    // If the player has returned from a later version of the game, the row can have columns that are unknown here. These are left
    // out.
    const names = known.filter((name) => name in row);
    const sql = `INSERT OR ${orElse} INTO ${table} (${names}) VALUES (${names.map((name) => `@${name}`)})`;
    const statement = statements.get(sql) ?? to.prepare<[DatabaseRow]>(sql);
    statements.set(sql, statement);
    return statement.run(row).changes > 0;
  };
};

/**
 * Copies the companies from `from`. A record that is damaged there comes from `other`, but only if both files had the same state
 * of it. Another state wouldn't fit the rest, and could give money or aircraft twice. Returns true when every company is
 * complete.
 */
const takeCompanies = (to: Database, insert: Insert, from: Database, other: Database): boolean => {
  const wrong: DatabaseRow[] = [];
  const isRead = readRows(from, 'records', (row) => {
    if (isDamagedRow('records', row)) wrong.push(row);
    // If the index was damaged, the same record can have been stored twice. The later row is newer, so it replaces the earlier
    // one.
    else insert('records', row, 'REPLACE');
  });
  // In a damaged row, either the values or the checksum are wrong. So the intact copy of the record has either the row's stored
  // checksum, or the one that is computed from the row's values.
  const lost = new Set(wrong.flatMap((row) => [row.checksum, checksumOf('records', row)]));
  let found = 0;
  readRows(other, 'records', (row) => {
    if (isDamagedRow('records', row) || !lost.has(checksumOf('records', row))) return;
    insert('records', row);
    found += 1;
  });
  // The index still lists records that were lost with their page, and so tells how many there should be.
  const indexed = count(from, '(SELECT DISTINCT owner, part, id FROM records)');
  return isRead && found === wrong.length && count(to, 'records') >= indexed;
};

/**
 * Copies every row that can still be found. `readRows` finds none between two damaged pages. But the newest offers can be there,
 * and a flight whose offer is lost can't be paid. So the search goes on behind each row that `copy` has.
 */
const takeRows = (insert: Insert, from: Database, table: string, copy: Database): void => {
  const take = (row: DatabaseRow): boolean => !isDamagedRow(table, row) && insert(table, row);
  if (readRows(from, table, take) || from === copy) return;
  let behind: Statement<[DatabaseRow], DatabaseRow> | undefined;
  readRows(copy, table, (known) => {
    // If `from` lacks the table, this throws an error, which ends `readRows`.
    behind ??= prepareRowsBehind(from, table);
    try {
      for (const row of behind.iterate(known)) if (!take(row)) return;
    } catch (error) {
      if (!isDamage(error)) throw error;
    }
  });
};

const prepareRowsBehind = (db: Database, table: string): Statement<[DatabaseRow], DatabaseRow> => {
  const key = readKey(db, table);
  return db.prepare(`SELECT * FROM ${table} WHERE (${key}) > (${key.map((name) => `@${name}`)}) ORDER BY ${key}`);
};

/** The tables of the players, and then those of their companies. */
const lasting = ['settings', 'accounts', 'cloud_saves'];
const ofCompanies = ['shelves', 'answers', 'books'];

/**
 * Fills the empty database `to` with what is left in `file` and `copy`. Returns which of the two the companies come from. Returns
 * null, and copies no companies, when some of them can't be restored.
 */
const mend = (to: Database, file: Database, copy: Database): 'file' | 'copy' | null => {
  const insert = createInsert(to);
  const isFrom = (one: Database, other: Database): boolean => {
    if (takeCompanies(to, insert, one, other)) return true;
    to.exec('DELETE FROM records');
    return false;
  };
  const newestFirst = isOlder(file, copy) ? [copy, file] : [file, copy];
  const whose = newestFirst[0] === file && isFrom(file, copy) ? 'file' : isFrom(copy, file) ? 'copy' : null;
  for (const table of lasting) for (const from of newestFirst) takeRows(insert, from, table, copy);
  // If the companies come from the copy, they have lost their newest changes. So the rows that the file holds about those changes
  // are left out.
  const sources = { file: [file, copy], copy: [copy], none: [] }[whose ?? 'none'];
  for (const table of ofCompanies) for (const from of sources) takeRows(insert, from, table, copy);
  // Deletes the rows of lost accounts. Otherwise a new account could get the id of a lost one, and its rows with it.
  for (const table of ['records', 'cloud_saves', ...ofCompanies]) {
    to.exec(`DELETE FROM ${table} WHERE owner > 0 AND owner NOT IN (SELECT user_id FROM accounts)`);
  }
  return whose;
};

/** Renames the damaged file instead of deleting it, because somebody might be able to read more of it. */
const setAside = (file: string): void => {
  const aside = `${file}.damaged-${Date.now()}`;
  for (const ending of endings) if (existsSync(file + ending)) renameSync(file + ending, aside + ending);
  console.error(`[sandbox] set aside: ${aside}`);
};

/**
 * Puts the mended file in the place of the damaged one. If the server is killed just before this step, it does the step when it
 * starts again.
 */
const takeMended = (file: string): void => {
  // Otherwise SQLite would replay the write-ahead log of the damaged file into the mended one.
  for (const ending of ['-wal', '-shm']) rmSync(file + ending, { force: true });
  renameSync(mendedOf(file), file);
};

/** Replaces a damaged file by a mended one. Returns true when the companies come from the copy. */
const mendFile = (file: string, open: (file: string) => Database): boolean => {
  const mended = mendedOf(file);
  for (const ending of endings) rmSync(mended + ending, { force: true });
  const [to, damaged, copy] = [open(mended), openToRead(file), openToRead(copyOf(file))];
  let whose: ReturnType<typeof mend>;
  try {
    whose = to.transaction(() => mend(to, damaged, copy))();
    // Moves the rows from the write-ahead log into the file, which throws an error if the disk is full. Closing the database
    // would do the same, but hide the error.
    to.pragma('wal_checkpoint(TRUNCATE)');
  } finally {
    for (const db of [to, damaged, copy]) db.close();
  }
  setAside(file);
  if (!whose) setAside(copyOf(file));
  if (whose === 'copy') console.warn('[sandbox] the games go on from their last copy');
  takeMended(file);
  return whose === 'copy';
};

/**
 * Copies the database. The older copy stays until the new one is complete, so that there is a copy even if the server is killed
 * meanwhile.
 */
const writeCopy = (db: Database, file: string): void => {
  const unfinished = `${copyOf(file)}.new`;
  try {
    rmSync(unfinished, { force: true });
    // Moves the write-ahead log into the file first. Otherwise the file would be older than its copy if the log got lost.
    db.pragma('wal_checkpoint(TRUNCATE)');
    // The database writes the copy itself. If this program opened its own database file a second time and closed it, it would
    // lose its lock on the file.
    db.prepare('VACUUM INTO ?').run(unfinished);
    renameSync(unfinished, copyOf(file));
  } catch (error) {
    console.error('[sandbox] the games have no new copy:', error);
  }
};

interface Opened {
  readonly db: Database;
  /** True when the companies were restored from the copy, so that all later changes are lost. */
  readonly isCopy: boolean;
  /** Makes a new copy. While the file is damaged, the older copy stays. */
  readonly keepCopy: () => void;
}

/** Makes the file writable. A file that the player has restored from a disc or a backup can be read-only. */
const makeWritable = (file: string): void => {
  try {
    chmodSync(file, 0o600);
  } catch {
    // If the file is missing or belongs to another user, nothing can be done here. A file that stays read-only counts as damaged,
    // so `openSound` replaces it.
  }
};

/** Opens the server's file, and mends it first if it is damaged. `open` throws an error when it can't read the file. */
export const openOrRepairDatabase = (file: string, open: (file: string) => Database): Opened => {
  if (!existsSync(file) && existsSync(mendedOf(file))) takeMended(file);
  for (const one of [...endings.map((ending) => file + ending), copyOf(file)]) makeWritable(one);
  // A write-ahead log means that the server wasn't shut down properly, and so made no copy when it stopped.
  const wasKilled = existsSync(`${file}-wal`);
  const { db, isCopy } = openSound(file, open);
  if (wasKilled || !existsSync(copyOf(file))) writeCopy(db, file);
  return {
    db,
    isCopy,
    keepCopy: () => {
      try {
        refuseDamaged(db, open);
        writeCopy(db, file);
      } catch (error) {
        console.error('[sandbox] the games are damaged, and keep their older copy:', error);
      }
    },
  };
};

const openSound = (file: string, open: (file: string) => Database): Pick<Opened, 'db' | 'isCopy'> => {
  const openNow = (): Database => {
    const copy = openToRead(copyOf(file));
    let db: Database | undefined;
    try {
      db = open(file);
      refuseDamaged(db, open);
      if (isOlder(db, copy)) refuse('older than the copy');
      return db;
    } catch (error) {
      db?.close();
      throw error;
    } finally {
      copy.close();
    }
  };
  try {
    return { db: insist(openNow), isCopy: false };
  } catch (error) {
    if (!isDamage(error)) throw error;
    console.error('[sandbox] the file of the games is damaged, and gets mended:', error);
    const isCopy = mendFile(file, open);
    return { db: open(file), isCopy };
  }
};
