/**
 * SQLite takes all bytes for sound that still make a row. So each row carries a checksum of what it holds; only `settings` has
 * none. It is null where a version has written that knows of none, until the next start.
 */
import { crc32 } from 'node:zlib';
import type { Database } from 'better-sqlite3';

/** By table, what it covers: all but the place of a record, which only orders it. */
const covered: Readonly<Record<string, readonly string[]>> = {
  accounts: ['user_id', 'google_sub', 'record'],
  records: ['owner', 'part', 'id', 'value'],
  shelves: ['owner', 'shelf', 'id', 'value'],
  answers: ['owner', 'request_id', 'path', 'body_hash', 'resets', 'reply'],
  books: ['owner', 'txn_id', 'at', 'reason', 'amount', 'balance_after'],
  cloud_saves: ['owner', 'revision', 'updated_at', 'packages'],
};

/** By table, what is JSON: all that can be told of a row without a checksum. */
const json: Readonly<Record<string, string>> = { accounts: 'record', records: 'value', shelves: 'value', answers: 'reply' };

export type Row = Readonly<Record<string, unknown>>;

const sumUp = (...values: readonly unknown[]): number =>
  values.reduce<number>((sum, value) => crc32(value instanceof Uint8Array ? value : String(value), crc32(' ', sum)), 0);

/** What is written of a row: its values in the order of above, and the checksum. */
export const withChecksum = (...values: readonly unknown[]): readonly unknown[] => [...values, sumUp(...values)];

/** The same in SQL: in one piece, since the whole file is read at each start. */
const sumOf = (columns: readonly string[]): string =>
  `crc32(CAST(${columns.map((name) => `' ' || ${name}`).join(' || ')} AS BLOB))`;

export const checksumOf = (table: string, row: Row): number => sumUp(...(covered[table] ?? []).map((column) => row[column]));

const isJson = (text: unknown): boolean => {
  try {
    return typeof text === 'string' && JSON.parse(text) !== undefined;
  } catch {
    return false;
  }
};

export const isWrong = (table: string, row: Row): boolean =>
  typeof row.checksum === 'number'
    ? row.checksum !== checksumOf(table, row)
    : json[table] !== undefined && !isJson(row[json[table]]);

/** Where it finds a row that is not as it was written. */
export const findWrongTable = (db: Database): string | undefined =>
  Object.entries(covered).find(
    ([table, columns]) => db.prepare(`SELECT 1 FROM ${table} WHERE checksum <> ${sumOf(columns)}`).get() !== undefined,
  )?.[0];

export const addChecksums = (db: Database): void => {
  // No column is ever null, but where a page is damaged.
  db.function('crc32', { deterministic: true }, (bytes) => (bytes instanceof Uint8Array ? crc32(bytes) : -1));
  for (const [table, columns] of Object.entries(covered)) {
    const known = db.prepare(`SELECT name FROM pragma_table_info('${table}')`).pluck().all();
    if (!known.includes('checksum')) db.exec(`ALTER TABLE ${table} ADD COLUMN checksum INTEGER`);
    // What has none may be damaged. It gets one that is never right, else it would lock its player out for ever.
    const text = json[table] ?? "'0'";
    const isRight = `typeof(${text}) = 'text' AND json_valid(${text})`;
    db.exec(`UPDATE ${table} SET checksum = iif(${isRight}, ${sumOf(columns)}, -1) WHERE checksum IS NULL`);
  }
  // An earlier version, to which somebody may go back, would leave that of the old value.
  for (const [table, column] of Object.entries({ accounts: 'record', records: 'value', cloud_saves: 'packages' })) {
    db.exec(`CREATE TRIGGER IF NOT EXISTS ${table}_rewritten AFTER UPDATE OF ${column} ON ${table}
      WHEN new.checksum IS old.checksum BEGIN UPDATE ${table} SET checksum = NULL WHERE rowid = new.rowid; END`);
  }
};
