/**
 * Gives each row of the server's database a checksum, except in `settings`. SQLite itself doesn't notice a wrong byte as long as
 * it can still read the row. Rows from an older version of the server have no checksum (null), and get one when the server
 * starts.
 */
import { crc32 } from 'node:zlib';
import type { Database } from 'better-sqlite3';
import { aircraft, company, economy, employee } from '../../rules/records/server/companyShapes.ts';
import { anything, fits, type Shape } from '../../rules/valueShapes.ts';

/** The columns that the checksum covers, by table. `place` is left out: it only sets the order of the records. */
const covered: Readonly<Record<string, readonly string[]>> = {
  accounts: ['user_id', 'google_sub', 'record'],
  records: ['owner', 'part', 'id', 'value'],
  shelves: ['owner', 'shelf', 'id', 'value'],
  answers: ['owner', 'request_id', 'path', 'body_hash', 'resets', 'reply'],
  books: ['owner', 'txn_id', 'at', 'reason', 'amount', 'balance_after'],
  cloud_saves: ['owner', 'revision', 'updated_at', 'packages'],
};

/** For each table, the column that holds JSON. */
const json: Readonly<Record<string, string>> = { accounts: 'record', records: 'value', shelves: 'value', answers: 'reply' };
/** The shape that each part of a company must have. The game refuses a company with any other shape. */
const shapes: Readonly<Record<string, Shape<unknown>>> = { economy, company, aircraft, employees: employee };

export type DatabaseRow = Readonly<Record<string, unknown>>;

const sumUp = (...values: readonly unknown[]): number =>
  values.reduce<number>((sum, value) => crc32(value instanceof Uint8Array ? value : String(value), crc32(' ', sum)), 0);

/** The values to insert for a row: its own, in the order of `covered`, and then their checksum. */
export const withChecksum = (...values: readonly unknown[]): readonly unknown[] => [...values, sumUp(...values)];

/**
 * Returns the SQL that computes the same sum as `sumUp`. It calls `crc32` only once for each row, because the server checks all
 * rows whenever it starts.
 */
const sumOf = (columns: readonly string[]): string =>
  `crc32(CAST(${columns.map((name) => `' ' || ${name}`).join(' || ')} AS BLOB))`;

export const checksumOf = (table: string, row: DatabaseRow): number =>
  sumUp(...(covered[table] ?? []).map((column) => row[column]));

/** Whether the JSON of a row can be read. Without a checksum, no other damage can be found in it. */
const isReadable = (text: unknown, part: unknown): boolean => {
  try {
    return typeof text === 'string' && fits(shapes[String(part)] ?? anything, JSON.parse(text));
  } catch {
    return false;
  }
};

export const isDamagedRow = (table: string, row: DatabaseRow): boolean => {
  if ((row.checksum ?? null) !== null) return row.checksum !== checksumOf(table, row);
  const column = json[table];
  return column !== undefined && !isReadable(row[column], row.part);
};

/** Returns the first table with a row that doesn't match its checksum. */
export const findDamagedTable = (db: Database): string | undefined =>
  Object.entries(covered).find(
    ([table, columns]) => db.prepare(`SELECT 1 FROM ${table} WHERE checksum <> ${sumOf(columns)}`).get() !== undefined,
  )?.[0];

export const addChecksums = (db: Database): void => {
  // `bytes` is null only when a column of the row is null, which happens only in a damaged file. The result -1 then differs from
  // the row's checksum.
  db.function('crc32', { deterministic: true }, (bytes) => (bytes instanceof Uint8Array ? crc32(bytes) : -1));
  db.function('is_readable', { deterministic: true }, (text, part) => Number(isReadable(text, part)));
  for (const [table, columns] of Object.entries(covered)) {
    const known = db.prepare(`SELECT name FROM pragma_table_info('${table}')`).pluck().all();
    if (!known.includes('checksum')) db.exec(`ALTER TABLE ${table} ADD COLUMN checksum INTEGER`);
    // If a row without a checksum is damaged already, it gets a wrong checksum on purpose, so that it is restored from the copy
    // of the file.
    const isSound = json[table] ? `is_readable(${json[table]}, ${table === 'records' ? 'part' : 'NULL'})` : 'TRUE';
    db.exec(`UPDATE ${table} SET checksum = iif(${isSound}, ${sumOf(columns)}, -1) WHERE checksum IS NULL`);
  }
  // An earlier version of the server changes values, but not their checksums. If the player returns to such a version, this
  // trigger sets the checksum of each changed row to null. The current version then adds the right one when it starts.
  for (const [table, column] of Object.entries({ accounts: 'record', records: 'value', cloud_saves: 'packages' })) {
    db.exec(`CREATE TRIGGER IF NOT EXISTS ${table}_rewritten AFTER UPDATE OF ${column} ON ${table}
      WHEN new.checksum IS old.checksum BEGIN UPDATE ${table} SET checksum = NULL WHERE rowid = new.rowid; END`);
  }
};
