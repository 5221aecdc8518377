/** Rebuilds a database that has unreadable pages. The rows of these pages come from older copies, as far as those have them. */
import { randomUUID } from 'node:crypto';
import Sqlite, { type Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { describeTablesOfNewSave, fitsTableLayout, MAX_TABLES } from './expectedSaveTables.ts';
import { isDamageError, judgeTable, quoteSqlName } from './judgeSaveDamage.ts';
import { removeDatabaseFile, removeSidecarsOrThrow, type SaveName } from './saveFiles.ts';
import { readColumnNames } from './schema/columns.ts';

/** A range of row ids that doesn't include its two ends. */
interface RowRange {
  readonly after: bigint;
  readonly before: bigint;
}
type Row = [rowid: bigint, ...values: unknown[]];

/** All valid row ids, which begin at 1. Only damage can leave a row with a lower id. */
const everyRow: RowRange = { after: 0n, before: 2n ** 63n - 1n };
const rangeOf = ([id]: Row): RowRange => ({ after: id - 1n, before: id + 1n });
/** Whether the row was partly overwritten. Texts of the game never contain a zero byte, or bytes that can't be decoded. */
const isTorn = (row: Row): boolean =>
  row.some((value) => typeof value === 'string' && (value.includes('\0') || value.includes('\uFFFD')));

/**
 * Rebuilds a database from `sources`: the damaged database, then older copies, the newest first, then an empty save. With
 * `ofToday`, the tables get the layout of the empty save, not that of the damaged database. Before the file is replaced, `note`
 * gets the names of the tables that had lost rows. No connection may have the file open, and its `-wal` file must be empty.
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
    removeSidecarsOrThrow(dbPath);
    moveFile(mendedPath, dbPath);
  } finally {
    removeDatabaseFile(mendedPath);
  }
};

const rebuild = (mended: Database, sources: readonly Database[], name: SaveName, ofToday: boolean): readonly string[] => {
  const { definitions: known, firstColumns } = describeTablesOfNewSave(name);
  const definitions = readVersions(ofToday ? sources.toReversed() : sources, new Set(known.map((one) => one.name)));
  for (const [table, versions] of definitions) {
    versions.some((sql) => tryToCreate(mended, sql) && keepTableIfFit(mended, table, firstColumns));
  }
  const indexes = known.flatMap(({ type, sql }) => (type === 'index' ? sql : []));
  for (const sql of new Set(indexes)) tryToCreate(mended, sql);
  const lacking = [...definitions.keys()].filter((table) => !copyTable(mended, sources, table));
  copyNumbersGiven(mended, sources);
  if (name === 'game_state.db') keepOnePlayer(mended);
  return lacking;
};

/** Keeps the player with the id 1. If there is none, the first player gets this id. */
const keepOnePlayer = (mended: Database): void => {
  mended.exec(`
    DELETE FROM user_status WHERE id <> (SELECT id FROM user_status ORDER BY id <> 1, id LIMIT 1);
    UPDATE user_status SET id = 1;
  `);
};

/**
 * Whether the SQL defines a table by its columns. `CREATE TABLE … AS SELECT` would run a query, which may never end. Indexes are
 * created elsewhere, from the layout of a new save.
 */
const isTable = (name: string, sql: string): boolean =>
  [name, quoteSqlName(name)].some(
    (written) => sql.startsWith(`CREATE TABLE ${written}`) && /^\s*\(/.test(sql.slice(13 + written.length)),
  );

/**
 * Returns all definitions that the sources have for each table: if the first is damaged, the next can be tried. Tables that only
 * another version of the game knows are kept, up to a limit.
 */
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

/**
 * Creates a table or an index from its SQL definition, and returns whether that worked. Never use `exec` here: it would also run
 * further statements that a forged definition may contain.
 */
const tryToCreate = (mended: Database, sql: string): boolean => {
  try {
    mended.prepare(sql).run();
    return true;
  } catch (error) {
    // A definition can also fail in an intact save: for example, an index may need a column that its table gets only later.
    if (!isDamageError(error)) throw error;
    return false;
  }
};

/** Returns false if the table doesn't fit, and was therefore dropped. */
const keepTableIfFit = (mended: Database, table: string, firstColumns: Parameters<typeof fitsTableLayout>[2]): boolean => {
  if (fitsTableLayout(mended, table, firstColumns)) return true;
  mended.exec(`DROP TABLE IF EXISTS ${quoteSqlName(table)}`);
  return false;
};

/** Returns the default value of a column that can't be null. Returns null for every other column. */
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

/**
 * Fills in the default if one value is missing: a single wrong byte may have emptied it, and the rest of the row is still good.
 * If several values are missing, damage has mixed in a row of another table, and nothing is filled in.
 */
const fillGap = (row: Row, fallbacks: readonly unknown[]): Row => {
  const isGap = (value: unknown, at: number): boolean => value === null && fallbacks[at] !== null;
  const gap = row.findIndex(isGap);
  return gap < 0 || row.findLastIndex(isGap) !== gap ? row : (row.with(gap, fallbacks[gap]) as Row);
};

/**
 * Copies the rows in the `missing` ranges, and returns the ranges that are still missing. With "IGNORE", a row is left out if its
 * id is already in use. With "REPLACE", it replaces the other row.
 */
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
  const names = ['rowid', ...shared.map(quoteSqlName)];
  const fallbacks = [null, ...shared.map((name) => readFallback(into, table, name))];
  const insert = into.prepare(
    `INSERT OR ${whenTaken} INTO ${quoteSqlName(table)} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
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
 * How much data may be copied from a save, in multiples of its file's length. In a forged save, many rows can share the same
 * pages, so that their copies would fill the disk. A genuine save needs more than 1, because it is read twice.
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

/**
 * Restores rows of `db` from `copy`: those that are missing, and those that are partly overwritten. Intact rows stay as they are.
 */
export const addLostRows = (db: Database, copy: Database, table: string): void => {
  const torn: RowRange[] = [];
  readAround(db, table, readColumnNames(db, table), everyRow, (row) => {
    if (isTorn(row)) torn.push(rangeOf(row));
  });
  copyRows(db, copy, table, torn, (row) => !isTorn(row), 'REPLACE');
  copyRows(db, copy, table, [everyRow]);
};

/** Copies a table from all sources. Returns false when rows were missing in the damaged database. */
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
    const state = judgeTable(source, table);
    if (state === 'foreign') continue;
    const left = copyRows(mended, source, table, missing);
    // A damaged table can lack rows without causing an error, so the next source is asked for the same ranges.
    if (state === 'sound') missing = [...left];
  }
  // If no older copy has these rows, damaged ones are better than none.
  const isEmpty = mended.prepare(`SELECT 1 FROM ${quoteSqlName(table)}`).get() === undefined;
  if (condition === 'foreign' ? isEmpty : torn.length > 0) copyRows(mended, damaged, table, [everyRow]);
  return false;
};

/** Copies the counters for new ids, so that no aircraft, employee or mail gets the id of a deleted one. */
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

/** Calls `take` with every row that can be read, and returns the ranges of ids in which rows may be missing. */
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
        `SELECT ${what} FROM ${quoteSqlName(table)} NOT INDEXED WHERE rowid > ? AND rowid < ? ORDER BY rowid ${order}`,
      )
      .raw()
      .safeIntegers();
  const values = ['rowid', ...columns.map(quoteSqlName)].join(', ');
  const upwards = read(values, 'ASC');
  const downwards = read(values, 'DESC');
  const next = read('rowid', 'ASC');

  const missing: RowRange[] = [];

  /**
   * Takes rows until it reaches damage: a row that can't be read, or ids that are out of order because SQLite has come to a page
   * of another table. If only one id is out of order, only its row is skipped.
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
      if (!isDamageError(error)) throw error;
      takeHeld();
      return { last, isDone: false };
    }
  };
  /** Returns the id of the first row beyond the damage, or undefined when there is none. */
  const findNext = (after: bigint, before: bigint): bigint | undefined => {
    for (let step = 1n; after + step < before; step *= 2n) {
      try {
        const id = next.get(after + step, before)?.[0];
        if (id === undefined || id > after + step) return id;
      } catch (error) {
        if (!isDamageError(error)) throw error;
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
    // The rows before `end` are read backwards, until the damage is reached from its other side.
    const end = beyond ?? before;
    const { last: first } = takeAll(downwards.iterate(last, end), last, end, false);
    missing.push({ after: last, before: first });
    if (beyond === undefined) return missing;
    after = beyond - 1n;
  }
};
