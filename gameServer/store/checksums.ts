/**
 * SQLite takes all bytes for sound that still make a row. So each row carries a checksum of what it holds; only `settings` has
 * none. It is null where a version has written that knows of none, until the next start.
 */
import { crc32 } from 'node:zlib';
import type { Database } from 'better-sqlite3';
import { aircraft, company, economy, employee } from '../../rules/records/server/shapes.ts';
import { anything, fits, type Shape } from '../../rules/shapes.ts';

/** By table, what it covers: all but the place of a record, which only orders it. */
const covered: Readonly<Record<string, readonly string[]>> = {
  accounts: ['user_id', 'google_sub', 'record'],
  records: ['owner', 'part', 'id', 'value'],
  shelves: ['owner', 'shelf', 'id', 'value'],
  answers: ['owner', 'request_id', 'path', 'body_hash', 'resets', 'reply'],
  books: ['owner', 'txn_id', 'at', 'reason', 'amount', 'balance_after'],
  cloud_saves: ['owner', 'revision', 'updated_at', 'packages'],
};

/** By table, the column that holds JSON. */
const json: Readonly<Record<string, string>> = { accounts: 'record', records: 'value', shelves: 'value', answers: 'reply' };
/** By part of a company, the shape that its value must have: the game refuses any other. */
const shapes: Readonly<Record<string, Shape<unknown>>> = { economy, company, aircraft, employees: employee };

export type Row = Readonly<Record<string, unknown>>;

const sumUp = (...values: readonly unknown[]): number =>
  values.reduce<number>((sum, value) => crc32(value instanceof Uint8Array ? value : String(value), crc32(' ', sum)), 0);

/** What is written of a row: its values in the order of above, and the checksum. */
export const withChecksum = (...values: readonly unknown[]): readonly unknown[] => [...values, sumUp(...values)];

/** The same in SQL: in one piece, since the whole file is read at each start. */
const sumOf = (columns: readonly string[]): string =>
  `crc32(CAST(${columns.map((name) => `' ' || ${name}`).join(' || ')} AS BLOB))`;

export const checksumOf = (table: string, row: Row): number => sumUp(...(covered[table] ?? []).map((column) => row[column]));

/** Whether the JSON of a row can be read. Without a checksum, no other damage can be found in it. */
const isReadable = (text: unknown, part: unknown): boolean => {
  try {
    return typeof text === 'string' && fits(shapes[String(part)] ?? anything, JSON.parse(text));
  } catch {
    return false;
  }
};

export const isWrong = (table: string, row: Row): boolean => {
  if (typeof row.checksum === 'number') return row.checksum !== checksumOf(table, row);
  const column = json[table];
  return column !== undefined && !isReadable(row[column], row.part);
};

/** Where it finds a row that is not as it was written. */
export const findWrongTable = (db: Database): string | undefined =>
  Object.entries(covered).find(
    ([table, columns]) => db.prepare(`SELECT 1 FROM ${table} WHERE checksum <> ${sumOf(columns)}`).get() !== undefined,
  )?.[0];

export const addChecksums = (db: Database): void => {
  // No column is ever null, but where a page is damaged.
  db.function('crc32', { deterministic: true }, (bytes) => (bytes instanceof Uint8Array ? crc32(bytes) : -1));
  db.function('is_readable', { deterministic: true }, (text, part) => Number(isReadable(text, part)));
  for (const [table, columns] of Object.entries(covered)) {
    const known = db.prepare(`SELECT name FROM pragma_table_info('${table}')`).pluck().all();
    if (!known.includes('checksum')) db.exec(`ALTER TABLE ${table} ADD COLUMN checksum INTEGER`);
    // A row without a checksum may be damaged already. Then it gets a wrong checksum, so that the row comes from the copy.
    const isSound = json[table] ? `is_readable(${json[table]}, ${table === 'records' ? 'part' : 'NULL'})` : 'TRUE';
    db.exec(`UPDATE ${table} SET checksum = iif(${isSound}, ${sumOf(columns)}, -1) WHERE checksum IS NULL`);
  }
  // An earlier version, to which somebody may go back, would leave that of the old value.
  for (const [table, column] of Object.entries({ accounts: 'record', records: 'value', cloud_saves: 'packages' })) {
    db.exec(`CREATE TRIGGER IF NOT EXISTS ${table}_rewritten AFTER UPDATE OF ${column} ON ${table}
      WHEN new.checksum IS old.checksum BEGIN UPDATE ${table} SET checksum = NULL WHERE rowid = new.rowid; END`);
  }
};
