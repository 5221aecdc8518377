/**
 * Reads those rows of a damaged table that are still whole, and finds out where rows may be missing. It reads upwards until SQLite
 * meets damage, and then downwards from the next row that it can find beyond the damage.
 */
import type { Database, Statement } from 'better-sqlite3';
import { isDamageError, quoteSqlName, runOrFalseIfDamaged } from './judgeSaveDamage.ts';

/** A range of row ids that doesn't include its two ends. */
export interface RowRange {
  readonly after: bigint;
  readonly before: bigint;
}
export type Row = readonly [rowid: bigint, ...values: unknown[]];

/** All valid row ids, which begin at 1. Only damage can leave a row with a lower id. */
export const everyRow: RowRange = { after: 0n, before: 2n ** 63n - 1n };

/**
 * How much data may be read from a save, in multiples of its file's length. In a forged save, many rows can share the same pages,
 * so that their copies would fill the disk. A genuine save needs more than 1, because rows beside damage are read twice.
 */
const MAX_FULLNESS = 4;
/** The bytes that even an empty row takes up in the file. */
const EMPTY_ROW = 4;
/** How many rows beside damage are held in memory at least. That is more than fit on a page. */
const MIN_HELD = 10_000;

/** A query for the rows from the id `first` up to, but not including, `before`. */
type Query = Statement<[first: bigint, before: bigint], Row>;

interface Queries {
  readonly upwards: Query;
  readonly downwards: Query;
  /** The queries for an id alone, which can be read even if the rest of its row is damaged. */
  readonly next: Query;
  readonly previous: Query;
}

const prepareQueries = (db: Database, table: string, columns: readonly string[]): Queries => {
  const prepare = (what: readonly string[], order: 'ASC' | 'DESC'): Query =>
    db
      .prepare<[first: bigint, before: bigint], Row>(
        // With `>` in place of `>=`, SQLite would begin on the page before, which may be damaged.
        `SELECT ${what.join(', ')} FROM ${quoteSqlName(table)} NOT INDEXED WHERE rowid >= ? AND rowid < ? ORDER BY rowid ${order}`,
      )
      .raw()
      .safeIntegers();
  const values = ['rowid', ...columns.map(quoteSqlName)];
  return {
    upwards: prepare(values, 'ASC'),
    downwards: prepare(values, 'DESC'),
    next: prepare(['rowid'], 'ASC'),
    previous: prepare(['rowid'], 'DESC'),
  };
};

/** How many more bytes may be read from a save. */
interface Allowance {
  bytes: number;
}

const allowances = new WeakMap<Database, Allowance>();

const allowanceOf = (db: Database): Allowance => {
  const known = allowances.get(db);
  if (known) return known;
  const size = db.prepare('SELECT page_count * page_size FROM pragma_page_count, pragma_page_size').pluck().get();
  const allowance = { bytes: MAX_FULLNESS * Number(size) };
  allowances.set(db, allowance);
  return allowance;
};

/**
 * Calls `take` with every readable row in these ranges, which returns whether the row is whole. Returns the ranges of ids in which
 * rows may be missing.
 */
export const readRowsAroundDamage = (
  db: Database,
  table: string,
  columns: readonly string[],
  ranges: readonly RowRange[],
  take: (row: Row) => boolean,
): readonly RowRange[] => {
  const [queries, allowance] = [prepareQueries(db, table, columns), allowanceOf(db)];
  return ranges.flatMap((range) => readRange(queries, allowance, range, take));
};

const readRange = (
  { upwards, downwards, next, previous }: Queries,
  allowance: Allowance,
  { after: start, before }: RowRange,
  take: (row: Row) => boolean,
): readonly RowRange[] => {
  const isOverfull = (row: Row): boolean => {
    allowance.bytes -= EMPTY_ROW;
    for (const value of row) if (typeof value === 'string' || Buffer.isBuffer(value)) allowance.bytes -= value.length;
    return allowance.bytes < 0;
  };

  const missing: RowRange[] = [];
  let lastWhole = start;
  let isGap = false;
  const note = (row: Row): void => {
    if (!take(row)) {
      isGap = true;
      return;
    }
    if (isGap) missing.push({ after: lastWhole, before: row[0] });
    isGap = false;
    [lastWhole] = row;
  };

  /** The last row that was in its place. */
  let last = start;
  /**
   * Whether no other row lies between this one and the last. If SQLite finds one there, this row is from a page that damage has
   * brought here, or its id has changed.
   */
  const isNext = (id: bigint): boolean => id === last + 1n || (id > last && (previous.get(last + 1n, id)?.[0] ?? id) >= id);
  /** Notes rows until it reaches damage. Returns whether it has reached the end of the range instead. */
  const readUpwards = (): boolean => {
    let strays = 0;
    for (const row of upwards.iterate(last + 1n, before)) {
      if (isOverfull(row)) return false;
      if (isNext(row[0])) {
        note(row);
        [last] = row;
        strays = 0;
      } else {
        isGap = true;
        strays += 1;
        // Damage can change a single id. But if two rows are out of place, the whole page is.
        if (strays > 1) return false;
      }
    }
    return true;
  };

  /** Returns the id of a row beyond the damage, or undefined when there is none. */
  const findBeyond = (): bigint | undefined => {
    for (let step = 1n; last + step < before; step *= 2n) {
      try {
        const id = next.get(last + step, before)?.[0];
        if (id === undefined || id >= last + step) return id;
      } catch (error) {
        if (!isDamageError(error)) throw error;
      }
    }
    return undefined;
  };
  /**
   * Reads backwards from this id until it reaches the damage from its other side. Returns the rows next to the damage, the last
   * one first. Some of them may be on the damaged page, and can't be reached in another way.
   */
  const readDownwards = (from: bigint): readonly Row[] => {
    let rows: Row[] = [];
    runOrFalseIfDamaged(() => {
      for (const row of downwards.iterate(last + 1n, from)) {
        if (isOverfull(row) || row[0] >= (rows.at(-1)?.[0] ?? from)) return false;
        if (rows.length === 2 * MIN_HELD) rows = rows.slice(MIN_HELD);
        rows.push(row);
      }
      return true;
    });
    return rows;
  };

  while (!runOrFalseIfDamaged(readUpwards)) {
    isGap = true;
    if (allowance.bytes < 0) break;
    const beyond = findBeyond();
    const rows = readDownwards(beyond ?? before);
    for (const row of rows.toReversed()) note(row);
    if (rows[0]) [last] = rows[0];
    else if (beyond === undefined) break;
    // If not even the next row can be read, it is skipped. Otherwise the search would never end.
    else last = beyond - 1n > last ? beyond - 1n : beyond;
  }
  if (isGap) missing.push({ after: lastWhole, before });
  return missing;
};
