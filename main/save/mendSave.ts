/**
 * Makes a whole database of one with pages that can't be read. What stood on them comes from older ones, as far as it was
 * in there.
 */
import { randomUUID } from 'node:crypto';
import Sqlite, { type Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { isDamage, judgeTable, quote } from './saveCondition.ts';
import { removeDatabaseFile, requireNoSidecars } from './saveFiles.ts';
import { readColumnNames } from './schema/columns.ts';

/** Both ends lie outside. */
interface RowRange {
  readonly after: bigint;
  readonly before: bigint;
}
type Row = [rowid: bigint, ...values: unknown[]];

const everyRow: RowRange = { after: -(2n ** 63n), before: 2n ** 63n - 1n };

/** No connection may hold the file, whose log is empty. `sources`: what can be read of it, then older saves, the newest first. */
export const mendSave = (dbPath: string, sources: readonly Database[]): void => {
  const mendedPath = `${dbPath}.mended-${process.pid}-${randomUUID()}.tmp`;
  try {
    const mended = new Sqlite(mendedPath);
    try {
      mended.transaction(rebuild)(mended, sources);
    } finally {
      mended.close();
    }
    requireNoSidecars(dbPath);
    moveFile(mendedPath, dbPath);
  } finally {
    removeDatabaseFile(mendedPath);
  }
};

const rebuild = (mended: Database, sources: readonly Database[]): void => {
  const definitions = readDefinitions(sources);
  const create = (isWanted: (type: string) => boolean): void => {
    for (const { type, versions } of definitions.values()) {
      if (isWanted(type)) versions.some((sql) => isMade(mended, sql));
    }
  };
  create((type) => type === 'table');
  create((type) => type === 'index');
  for (const [name, { type }] of definitions) if (type === 'table') copyTable(mended, sources, name);
  copyNumbersGiven(mended, sources);
};

interface Definition {
  readonly type: string;
  /** The newest may be damaged itself. */
  readonly versions: string[];
}

/**
 * What else a save may hold is made anew when it is opened, or is none of ours. A table without its own columns would be
 * made of the answer to a query, which may have no end.
 */
const definitionPattern = /^CREATE (?:TABLE (?:\w+|"(?:[^"]|"")*")\s*\(|INDEX |UNIQUE INDEX )/;

/** By name. */
const readDefinitions = (sources: readonly Database[]): ReadonlyMap<string, Definition> => {
  const found = new Map<string, Definition>();
  for (const source of sources) {
    readAround(source, 'sqlite_master', ['type', 'name', 'sql'], everyRow, ([, type, name, sql]) => {
      if (typeof type !== 'string' || typeof name !== 'string' || typeof sql !== 'string') return;
      if (name.startsWith('sqlite_') || !definitionPattern.test(sql)) return;
      const known = found.get(name) ?? { type, versions: [] };
      known.versions.push(sql);
      found.set(name, known);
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
    if (error instanceof Sqlite.SqliteError && error.code !== 'SQLITE_ERROR') throw error;
    console.warn('[save] a damaged definition:', error);
    return false;
  }
};

const copyTable = (mended: Database, [damaged, ...older]: readonly Database[], table: string): void => {
  const columns = readColumnNames(mended, table);
  if (columns.length === 0 || !damaged) return;
  /** Gives which rows are still missing. */
  const copyFrom = (source: Database, missing: readonly RowRange[]): readonly RowRange[] => {
    const known = readColumnNames(source, table);
    const shared = columns.filter((name) => known.includes(name));
    if (shared.length === 0) return missing;
    const names = ['rowid', ...shared.map(quote)];
    // What has got another row in its place meanwhile stays away.
    const insert = mended.prepare(
      `INSERT OR IGNORE INTO ${quote(table)} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
    );
    return missing.flatMap((range) => readAround(source, table, shared, range, (row) => insert.run(row)));
  };
  const hasRows = (): boolean => mended.prepare(`SELECT 1 FROM ${quote(table)}`).get() !== undefined;

  const condition = judgeTable(damaged, table);
  let missing = condition === 'foreign' ? [everyRow] : copyFrom(damaged, [everyRow]);
  if (condition === 'sound' && missing.length === 0) return;
  console.warn(`[save] some of ${table} can't be read: it comes from the package before, as far as that has it`);
  if (missing.length === 0) missing = [everyRow];
  for (const source of older) if (judgeTable(source, table) !== 'foreign') missing = copyFrom(source, missing);
  if (condition === 'foreign' && !hasRows()) copyFrom(damaged, [everyRow]);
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

  /** Until the end, or the first row that can't be read. One out of its order is none of this table. */
  const takeAll = (rows: IterableIterator<Row>, after: bigint, before: bigint, isUpwards: boolean) => {
    let last: bigint | undefined;
    try {
      for (const row of rows) {
        const [id] = row;
        const isInOrder = isUpwards ? id > (last ?? after) && id < before : id < (last ?? before) && id > after;
        if (!isInOrder) return { last, isDone: false };
        take(row);
        last = id;
      }
      return { last, isDone: true };
    } catch (error) {
      if (!isDamage(error)) throw error;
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

  const missing: RowRange[] = [];
  let { after } = range;
  const { before } = range;
  for (;;) {
    const { last = after, isDone } = takeAll(upwards.iterate(after, before), after, before, true);
    if (isDone) return missing;
    const beyond = findNext(last, before);
    // Back from there to the other side of the damage.
    const end = beyond ?? before;
    const { last: first = end } = takeAll(downwards.iterate(last, end), last, end, false);
    missing.push({ after: last, before: first });
    if (beyond === undefined) return missing;
    after = beyond - 1n;
  }
};
