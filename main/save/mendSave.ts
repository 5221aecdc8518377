/**
 * Makes a whole database of one with pages that can't be read. What stood on them comes from older ones, as far as it was
 * in there.
 */
import { randomUUID } from 'node:crypto';
import Sqlite, { type Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { isDamage, judgeTable, quote } from './saveCondition.ts';
import { removeDatabaseFile, requireNoSidecars, type SaveName } from './saveFiles.ts';
import { isFitTable, MAX_TABLES, todaysLayout } from './saveLayout.ts';
import { readColumnNames } from './schema/columns.ts';

/** Both ends lie outside. */
interface RowRange {
  readonly after: bigint;
  readonly before: bigint;
}
type Row = [rowid: bigint, ...values: unknown[]];

/** They are numbered from 1: what has no number is the trace of a row. */
const everyRow: RowRange = { after: 0n, before: 2n ** 63n - 1n };
const rangeOf = ([id]: Row): RowRange => ({ after: id - 1n, before: id + 1n });
/** No text of ours holds an empty byte, or one that is no letter: something was written over it. */
const isTorn = (row: Row): boolean =>
  row.some((value) => typeof value === 'string' && (value.includes('\0') || value.includes('\uFFFD')));

/**
 * No connection may hold the file, whose log is empty. `sources`: what can be read of it, then older saves, the newest
 * first, and a new one. `ofToday`: its tables get the layout of the last. `note` hears in which tables rows were missing,
 * while the damaged file is still in its place: nobody could tell later.
 */
export const mendSave = (
  dbPath: string,
  name: SaveName,
  sources: readonly Database[],
  note: (lacking: readonly string[]) => void,
  ofToday = false,
): void => {
  const mendedPath = `${dbPath}.mended-${process.pid}-${randomUUID()}.tmp`;
  try {
    const mended = new Sqlite(mendedPath);
    let lacking: readonly string[];
    try {
      lacking = mended.transaction(rebuild)(mended, sources, name, ofToday);
    } finally {
      mended.close();
    }
    note(lacking);
    requireNoSidecars(dbPath);
    moveFile(mendedPath, dbPath);
  } finally {
    removeDatabaseFile(mendedPath);
  }
};

const rebuild = (mended: Database, sources: readonly Database[], name: SaveName, ofToday: boolean): readonly string[] => {
  const { definitions: known, firstColumns } = todaysLayout(name);
  const definitions = readVersions(ofToday ? sources.toReversed() : sources, new Set(known.map((one) => one.name)));
  for (const [table, versions] of definitions) {
    versions.some((sql) => isMade(mended, sql) && isFit(mended, table, firstColumns));
  }
  const indexes = known.flatMap(({ type, sql }) => (type === 'index' ? sql : []));
  for (const sql of new Set(indexes)) isMade(mended, sql);
  const lacking = [...definitions.keys()].filter((table) => !copyTable(mended, sources, table));
  copyNumbersGiven(mended, sources);
  if (name === 'game_state.db') keepOnePlayer(mended);
  return lacking;
};

/** The one under the right number, if there is one. */
const keepOnePlayer = (mended: Database): void => {
  mended.exec(`
    DELETE FROM user_status WHERE id <> (SELECT id FROM user_status ORDER BY id <> 1, id LIMIT 1);
    UPDATE user_status SET id = 1;
  `);
};

/**
 * What else a save may hold is made anew when it is opened, or is none of ours. A table without its own columns would be
 * made of the answer to a query, which may have no end.
 */
const isTable = (name: string, sql: string): boolean =>
  [name, quote(name)].some(
    (written) => sql.startsWith(`CREATE TABLE ${written}`) && /^\s*\(/.test(sql.slice(13 + written.length)),
  );

/** By name. The first may be damaged itself. Tables that only another version knows stay, as far as a save can have so many. */
const readVersions = (sources: readonly Database[], known: ReadonlySet<string>): ReadonlyMap<string, readonly string[]> => {
  const found = new Map<string, string[]>();
  for (const source of sources) {
    readAround(source, 'sqlite_master', ['name', 'sql'], everyRow, ([, name, sql]) => {
      if (typeof name !== 'string' || typeof sql !== 'string') return;
      if (name.startsWith('sqlite_') || !isTable(name, sql)) return;
      if (found.size >= MAX_TABLES / 2 && !found.has(name) && !known.has(name)) return;
      found.set(name, [...(found.get(name) ?? []), sql]);
    });
  }
  return found;
};

/** Never with `exec`: a definition may come with more statements behind it. */
const isMade = (mended: Database, sql: string): boolean => {
  try {
    mended.prepare(sql).run();
    return true;
  } catch (error) {
    // Of an index it may speak of a column that its table gets later.
    if (!isDamage(error)) throw error;
    return false;
  }
};

const isFit = (mended: Database, table: string, firstColumns: Parameters<typeof isFitTable>[2]): boolean => {
  if (isFitTable(mended, table, firstColumns)) return true;
  mended.exec(`DROP TABLE IF EXISTS ${quote(table)}`);
  return false;
};

/** What stands in a column that may not be empty when nothing is said; null for every other one. */
const readFallback = (db: Database, table: string, column: string): unknown => {
  const sql = 'SELECT type, dflt_value AS value FROM pragma_table_info(?) WHERE name = ? AND "notnull"';
  const found = db.prepare<[string, string], { type: string; value: string | null }>(sql).get(table, column);
  if (!found) return null;
  if (found.value === null) return found.type === 'TEXT' ? '' : 0;
  return db
    .prepare(`SELECT ${found.value.replaceAll('"', "'")}`)
    .pluck()
    .get();
};

/** A wrong byte empties one value, and the rest of the row must not go with it. A row that lacks more is none of this table. */
const fillGap = (row: Row, fallbacks: readonly unknown[]): Row => {
  const isGap = (value: unknown, at: number): boolean => value === null && fallbacks[at] !== null;
  const gap = row.findIndex(isGap);
  return gap < 0 || row.findLastIndex(isGap) !== gap ? row : (row.with(gap, fallbacks[gap]) as Row);
};

/** Gives which rows are still missing. What has got another row in its place meanwhile stays away. */
const copyRows = (
  into: Database,
  source: Database,
  table: string,
  missing: readonly RowRange[],
  isWanted?: (row: Row) => boolean,
  whenTaken: 'IGNORE' | 'REPLACE' = 'IGNORE',
): readonly RowRange[] => {
  const known = readColumnNames(source, table);
  const shared = readColumnNames(into, table).filter((name) => known.includes(name));
  if (shared.length === 0) return missing;
  const names = ['rowid', ...shared.map(quote)];
  const fallbacks = [null, ...shared.map((name) => readFallback(into, table, name))];
  const insert = into.prepare(
    `INSERT OR ${whenTaken} INTO ${quote(table)} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
  );
  const take = (row: Row): void => {
    countBytes(source, row);
    if (isWanted?.(row) ?? true) insert.run(fillGap(row, fallbacks));
  };
  try {
    return missing.flatMap((range) => readAround(source, table, shared, range, take));
  } catch (error) {
    if (error !== overfull) throw error;
    console.warn(`[save] ${table} holds more than its file: the rest stays behind`);
    return missing;
  }
};

/**
 * Rows of a forged save can share their pages: a small file would fill the disk. An honest one holds no more than its length;
 * but it is read twice, and damage has some rows go on at the pages of others.
 */
const MAX_FULLNESS = 4;
const overfull = new Error('SAVE_OVERFULL');
const bytesLeft = new WeakMap<Database, number>();

const countBytes = (source: Database, row: Row): void => {
  let left = bytesLeft.get(source) ?? MAX_FULLNESS * readLength(source);
  for (const value of row) if (typeof value === 'string' || Buffer.isBuffer(value)) left -= value.length;
  bytesLeft.set(source, left);
  if (left < 0) throw overfull;
};

const readLength = (db: Database): number =>
  Number(db.pragma('page_count', { simple: true })) * Number(db.pragma('page_size', { simple: true }));

/** From a copy that is whole. What is torn here is right there, and what is sound stays. */
export const addLostRows = (db: Database, copy: Database, table: string): void => {
  const torn: RowRange[] = [];
  readAround(db, table, readColumnNames(db, table), everyRow, (row) => {
    if (isTorn(row)) torn.push(rangeOf(row));
  });
  copyRows(db, copy, table, torn, (row) => !isTorn(row), 'REPLACE');
  copyRows(db, copy, table, [everyRow]);
};

/** False when rows were missing in the damaged database. */
const copyTable = (mended: Database, [damaged, ...older]: readonly Database[], table: string): boolean => {
  if (!damaged || readColumnNames(mended, table).length === 0) return true;
  const condition = judgeTable(damaged, table);
  const torn: RowRange[] = [];
  const isWhole = (row: Row): boolean => {
    if (isTorn(row)) torn.push(rangeOf(row));
    return !isTorn(row);
  };
  let missing = condition === 'foreign' ? [everyRow] : [...copyRows(mended, damaged, table, [everyRow], isWhole), ...torn];
  if (condition === 'sound' && missing.length === 0) return true;
  console.warn(`[save] some of ${table} can't be read: it comes from the package before, as far as that has it`);
  if (missing.length === 0) missing = [everyRow];
  for (const source of older) {
    if (judgeTable(source, table) !== 'foreign') missing = [...copyRows(mended, source, table, missing)];
  }
  // Better than nothing.
  const isEmpty = mended.prepare(`SELECT 1 FROM ${quote(table)}`).get() === undefined;
  if (condition === 'foreign' ? isEmpty : torn.length > 0) copyRows(mended, damaged, table, [everyRow]);
  return false;
};

/** No aircraft, employee or mail gets a number again, also when the last one is gone. */
const copyNumbersGiven = (mended: Database, sources: readonly Database[]): void => {
  if (readColumnNames(mended, 'sqlite_sequence').length === 0) return;
  const raise = mended.prepare('UPDATE sqlite_sequence SET seq = MAX(seq, ?) WHERE name = ?');
  const add = mended.prepare('INSERT INTO sqlite_sequence (seq, name) VALUES (?, ?)');
  for (const source of sources) {
    if (readColumnNames(source, 'sqlite_sequence').length === 0) continue;
    readAround(source, 'sqlite_sequence', ['seq', 'name'], everyRow, ([, seq, name]) => {
      if (raise.run(seq, name).changes === 0) add.run(seq, name);
    });
  }
};

/** Gives every row that can be read to `take`, and answers where there may be others. */
const readAround = (
  db: Database,
  table: string,
  columns: readonly string[],
  range: RowRange,
  take: (row: Row) => void,
): RowRange[] => {
  const read = (what: string, order: 'ASC' | 'DESC') =>
    db
      .prepare<[after: bigint, before: bigint], Row>(
        `SELECT ${what} FROM ${quote(table)} NOT INDEXED WHERE rowid > ? AND rowid < ? ORDER BY rowid ${order}`,
      )
      .raw()
      .safeIntegers();
  const values = ['rowid', ...columns.map(quote)].join(', ');
  const upwards = read(values, 'ASC');
  const downwards = read(values, 'DESC');
  const next = read('rowid', 'ASC');

  const missing: RowRange[] = [];

  /**
   * Until the end, or the first row that can't be read. One out of its order is none of this table; but when the next
   * goes on from before it, it has only got a wrong number.
   */
  const takeAll = (rows: IterableIterator<Row>, after: bigint, before: bigint, isUpwards: boolean) => {
    const isPast = (id: bigint, other: bigint): boolean => (isUpwards ? id > other : id < other);
    const [start, end] = isUpwards ? [after, before] : [before, after];
    let last = start;
    let held: Row | undefined;
    const takeHeld = (): void => {
      if (!held) return;
      take(held);
      last = held[0];
    };
    try {
      for (const row of rows) {
        const [id] = row;
        if (!isPast(id, last) || !isPast(end, id)) return { last, isDone: false };
        if (held && !isPast(id, held[0])) missing.push(isUpwards ? { after: last, before: id } : { after: id, before: last });
        else takeHeld();
        held = row;
      }
      takeHeld();
      return { last, isDone: true };
    } catch (error) {
      if (!isDamage(error)) throw error;
      takeHeld();
      return { last, isDone: false };
    }
  };
  /** The first row beyond the damage. Undefined when there is none. */
  const findNext = (after: bigint, before: bigint): bigint | undefined => {
    for (let step = 1n; after + step < before; step *= 2n) {
      try {
        const id = next.get(after + step, before)?.[0];
        if (id === undefined || id > after + step) return id;
      } catch (error) {
        if (!isDamage(error)) throw error;
      }
    }
    return undefined;
  };

  let { after } = range;
  const { before } = range;
  for (;;) {
    const { last, isDone } = takeAll(upwards.iterate(after, before), after, before, true);
    if (isDone) return missing;
    const beyond = findNext(last, before);
    // Back from there to the other side of the damage.
    const end = beyond ?? before;
    const { last: first } = takeAll(downwards.iterate(last, end), last, end, false);
    missing.push({ after: last, before: first });
    if (beyond === undefined) return missing;
    after = beyond - 1n;
  }
};
