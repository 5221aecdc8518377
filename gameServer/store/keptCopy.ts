/**
 * The server's file is the career of all who play here, so a copy of it is kept: soon after each start, at the end, and when
 * somebody founds a company. Nothing damaged is played on or copied. What the file has lost comes from the copy: single records
 * where that has the very same, else all of them. Where it has lost some, too, each company comes from its player's save.
 */
import { chmodSync, existsSync, renameSync, rmSync } from 'node:fs';
import Sqlite, { type Database, type Statement } from 'better-sqlite3';
import { checksumOf, findWrongTable, isWrong, type Row } from './checksums.ts';

const copyOf = (file: string): string => `${file}.copy`;
const mendedOf = (file: string): string => `${file}.mended`;

/** The newest changes may still lie beside the file itself. */
const endings = ['', '-wal', '-shm'];

/** Anything else, such as a locked file or a full disk, is a trouble of the moment. */
const isDamage = (error: unknown): boolean =>
  /^SQLITE_(CORRUPT|NOTADB|CANTOPEN|IOERR_READ|IOERR_SHORT_READ|READONLY|ERROR|CONSTRAINT)/.test(String(Object(error).code));

/** A disk or a virus scanner may keep the file back for a moment: only what stays so is damage. */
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

/** One that is missing, or can't be opened, reads like one without tables. */
const openToRead = (file: string): Database => {
  try {
    if (existsSync(file)) return insist(() => new Sqlite(file, { readonly: true }));
  } catch (error) {
    if (!isDamage(error)) throw error;
  }
  return new Sqlite(':memory:');
};

/** 0 for what can't be read. */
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

/** Whether the schema has this definition. A later version, from which a player may return, may have added columns at its end. */
const isIn = (schema: readonly string[], definition: string): boolean => {
  const [start = '', end = ''] = definition.split(/(?<=checksum INTEGER)/);
  return schema.some((one) => one.startsWith(start) && one.endsWith(end));
};

const refuseDamaged = (db: Database, open: (file: string) => Database): void => {
  const found = db.pragma('integrity_check', { simple: true });
  if (found !== 'ok') refuse(found);
  // With a wrong letter in the schema, SQLite reads other rows, or refuses each change, although the check above finds nothing.
  const fresh = open(':memory:');
  const known = readSchema(db);
  const isWhole = readSchema(fresh).every((definition) => isIn(known, definition));
  fresh.close();
  if (!isWhole) refuse('the schema is not as it was written');
  const table = findWrongTable(db);
  if (table) refuse(`a row of "${table}" is not as it was written`);
};

/** Row by row from both ends, as far as the pages can be read. True when all can. */
const readRows = (db: Database, table: string, read: (row: Row) => void, which = ''): boolean => {
  for (const direction of ['ASC', 'DESC']) {
    try {
      const key = db.prepare<[], string>(`SELECT name FROM pragma_table_info('${table}') WHERE pk > 0 ORDER BY pk`).pluck();
      const order = key.all().map((name) => `${name} ${direction}`);
      const rows = db.prepare<[], Row>(`SELECT * FROM ${table} NOT INDEXED ${which} ORDER BY ${order.join()}`);
      for (const row of rows.iterate()) read(row);
      return direction === 'ASC';
    } catch (error) {
      if (!isDamage(error)) throw error;
    }
  }
  return false;
};

/**
 * Returns how far each account has come: first by the companies that it has given up, then by the changes of its present
 * company's money. An account is left out when that can't be read.
 */
const readAges = (db: Database): ReadonlyMap<unknown, number> => {
  const games = new Map<unknown, number>();
  readRows(db, 'accounts', (row) => {
    if (!isWrong('accounts', row)) games.set(row.user_id, JSON.parse(String(row.record)).resetCount * 1e9);
  });
  const ages = new Map(games);
  const read = (row: Row): void => {
    const game = games.get(row.owner);
    if (game === undefined || isWrong('records', row)) ages.delete(row.owner);
    else ages.set(row.owner, game + JSON.parse(String(row.value)).version);
  };
  return readRows(db, 'records', read, "WHERE part = 'economy'") ? ages : new Map();
};

/** No account is ever removed or gets younger: a file in which one is missing or younger has lost its newest changes. */
const isOlder = (db: Database, copy: Database): boolean => {
  const copied = new Set<unknown>();
  readRows(copy, 'accounts', (row) => void (isWrong('accounts', row) || copied.add(row.user_id)));
  const ages = readAges(db);
  return count(db, 'accounts') < copied.size || [...readAges(copy)].some(([owner, age]) => (ages.get(owner) ?? age) < age);
};

type Insert = (table: string, row: Row, orElse?: 'IGNORE' | 'REPLACE') => void;

/** Makes each statement once: a long career has hundreds of thousands of rows, and its player waits. */
const createInsert = (to: Database): Insert => {
  const statements = new Map<string, Statement<[Row]>>();
  const columns = new Map<string, readonly string[]>();
  return (table, row, orElse = 'IGNORE') => {
    const known = columns.get(table) ?? to.prepare<[], string>(`SELECT name FROM pragma_table_info('${table}')`).pluck().all();
    columns.set(table, known);
    // A later version, from which a player may return, may have added columns.
    const names = known.filter((name) => name in row);
    const sql = `INSERT OR ${orElse} INTO ${table} (${names}) VALUES (${names.map((name) => `@${name}`)})`;
    const statement = statements.get(sql) ?? to.prepare<[Row]>(sql);
    statements.set(sql, statement);
    statement.run(row);
  };
};

/**
 * True when every company is there, as it stands in `from`. Of single records that are damaged there, `other` may have the same
 * state: an older one wouldn't fit the rest, and give money or aircraft twice.
 */
const takeCompanies = (to: Database, insert: Insert, from: Database, other: Database): boolean => {
  const wrong: Row[] = [];
  const isRead = readRows(from, 'records', (row) => {
    if (isWrong('records', row)) wrong.push(row);
    // A damaged index may have let one in twice: the later one is newer.
    else insert('records', row, 'REPLACE');
  });
  // Either what it holds is damaged, or the checksum itself.
  const lost = new Set(wrong.flatMap((row) => [row.checksum, checksumOf('records', row)]));
  let found = 0;
  readRows(other, 'records', (row) => {
    if (isWrong('records', row) || !lost.has(checksumOf('records', row))) return;
    insert('records', row);
    found += 1;
  });
  // What a page has lost without a trace still stands in the index.
  const indexed = count(from, '(SELECT DISTINCT owner, part, id FROM records)');
  return isRead && found === wrong.length && count(to, 'records') >= indexed;
};

const takeRows = (insert: Insert, from: Database, table: string): void =>
  void readRows(from, table, (row) => void (isWrong(table, row) || insert(table, row)));

/** Of players, and then of their companies. */
const lasting = ['settings', 'accounts', 'cloud_saves'];
const ofCompanies = ['shelves', 'answers', 'books'];

/** Puts into an empty one what is left of both, and says whose companies these are. */
const mend = (to: Database, file: Database, copy: Database): 'file' | 'copy' | null => {
  const insert = createInsert(to);
  const isFrom = (one: Database, other: Database): boolean => {
    if (takeCompanies(to, insert, one, other)) return true;
    to.exec('DELETE FROM records');
    return false;
  };
  const newestFirst = isOlder(file, copy) ? [copy, file] : [file, copy];
  const whose = newestFirst[0] === file && isFrom(file, copy) ? 'file' : isFrom(copy, file) ? 'copy' : null;
  for (const table of lasting) for (const from of newestFirst) takeRows(insert, from, table);
  // Later ones than the companies would tell of what never was.
  const sources = { file: [file, copy], copy: [copy], none: [] }[whose ?? 'none'];
  for (const table of ofCompanies) for (const from of sources) takeRows(insert, from, table);
  // The next new account may get the number of a lost one.
  for (const table of ['records', 'cloud_saves', ...ofCompanies]) {
    to.exec(`DELETE FROM ${table} WHERE owner > 0 AND owner NOT IN (SELECT user_id FROM accounts)`);
  }
  return whose;
};

/** Somebody may still read more of it. */
const setAside = (file: string): void => {
  const aside = `${file}.damaged-${Date.now()}`;
  for (const ending of endings) if (existsSync(file + ending)) renameSync(file + ending, aside + ending);
  console.error(`[sandbox] set aside: ${aside}`);
};

/** The last step: whoever was killed just before it takes it at the next start. */
const takeMended = (file: string): void => {
  // SQLite would replay the log of the damaged one into it.
  for (const ending of ['-wal', '-shm']) rmSync(file + ending, { force: true });
  renameSync(mendedOf(file), file);
};

/** True when the games go on from their copy. */
const mendFile = (file: string, open: (file: string) => Database): boolean => {
  const mended = mendedOf(file);
  for (const ending of endings) rmSync(mended + ending, { force: true });
  const [to, damaged, copy] = [open(mended), openToRead(file), openToRead(copyOf(file))];
  let whose: ReturnType<typeof mend>;
  try {
    whose = to.transaction(() => mend(to, damaged, copy))();
    // On a full disk, closing it leaves its rows in the log without a word.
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

/** In one piece: whoever ends the server meanwhile leaves the older one. */
const writeCopy = (db: Database, file: string): void => {
  const unfinished = `${copyOf(file)}.new`;
  try {
    rmSync(unfinished, { force: true });
    // Without its log, the file must never be older than the copy.
    db.pragma('wal_checkpoint(TRUNCATE)');
    // By the database itself: a program that opens its file once more, and closes it, loses its lock.
    db.prepare('VACUUM INTO ?').run(unfinished);
    renameSync(unfinished, copyOf(file));
  } catch (error) {
    console.error('[sandbox] the games have no new copy:', error);
  }
};

interface Opened {
  readonly db: Database;
  /** What has been since it was made is lost. */
  readonly isCopy: boolean;
  /** Makes a new one, unless there is damage: then the older one stays. */
  readonly keepCopy: () => void;
}

/** A player who copies the games back from a disc or a backup may get files that are read-only. */
const makeWritable = (file: string): void => {
  try {
    chmodSync(file, 0o600);
  } catch {
    // The file is missing, or belongs to another user. One that can only be read gets mended.
  }
};

/** `open` raises when it can't read the file. */
export const openWithCopy = (file: string, open: (file: string) => Database): Opened => {
  if (!existsSync(file) && existsSync(mendedOf(file))) takeMended(file);
  for (const one of [...endings.map((ending) => file + ending), copyOf(file)]) makeWritable(one);
  // An end in order leaves no log, but a copy.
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
