/** Opens the one file that holds everything: accounts, games, answers to requests, the books and cloud saves. */
import { statSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { addChecksums } from './databaseRowChecksums.ts';

interface DatabaseOptions {
  readonly survivesPowerCut: boolean;
  readonly isAlone: boolean;
}

export const openDatabase = (file: string, options: DatabaseOptions): Database => {
  // An earlier server that is just closing the file gets this long to finish. If that server goes on running, opening the file
  // fails.
  const db = new Sqlite(file, { timeout: options.isAlone ? 1000 : 5000 });
  try {
    prepare(db, options);
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
};

const prepare = (db: Database, { survivesPowerCut, isAlone }: DatabaseOptions): void => {
  if (isAlone) db.pragma('locking_mode = EXCLUSIVE');
  db.pragma('journal_mode = WAL');
  db.pragma('wal_autocheckpoint = 0');
  // The client remembers every reply, so the server must not fall back to an older state after a power cut. Only `FULL` prevents
  // that. A server that is killed loses nothing either way.
  db.pragma(`synchronous = ${survivesPowerCut ? 'FULL' : 'NORMAL'}`);
  db.exec(`
    CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS accounts (user_id INTEGER PRIMARY KEY AUTOINCREMENT, google_sub TEXT UNIQUE NOT NULL, record TEXT NOT NULL);
    -- Games and the shared world, record by record. The order of the rows is that of the lists.
    CREATE TABLE IF NOT EXISTS records (
      place INTEGER PRIMARY KEY, owner INTEGER NOT NULL, part TEXT NOT NULL, id TEXT NOT NULL, value TEXT NOT NULL,
      UNIQUE (owner, part, id));
    CREATE TABLE IF NOT EXISTS shelves (
      owner INTEGER NOT NULL, shelf TEXT NOT NULL, id TEXT NOT NULL, value TEXT NOT NULL,
      PRIMARY KEY (owner, shelf, id)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS answers (
      owner INTEGER NOT NULL, request_id TEXT NOT NULL, path TEXT NOT NULL, body_hash TEXT NOT NULL,
      resets INTEGER NOT NULL, reply TEXT NOT NULL, PRIMARY KEY (owner, request_id)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS books (
      owner INTEGER NOT NULL, txn_id TEXT PRIMARY KEY, at TEXT NOT NULL, reason TEXT NOT NULL,
      amount INTEGER NOT NULL, balance_after INTEGER NOT NULL) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS books_of_owner ON books (owner);
    CREATE TABLE IF NOT EXISTS cloud_saves (
      owner INTEGER PRIMARY KEY, revision INTEGER NOT NULL, updated_at TEXT NOT NULL, packages BLOB NOT NULL);
  `);
  // Adds checksums, and triggers that clear the checksum of a changed row. Both come in one transaction: without the triggers, an
  // earlier version of the server would leave outdated checksums in the file.
  db.transaction(addChecksums).immediate(db);
};

const LONGEST_LOG = 4_000_000;

/**
 * Once the write-ahead log (`-wal`) has grown, moves its changes into the file and empties it. SQLite by itself would leave the
 * old contents in the log until the next change. If the server were killed then, one wrong byte in the log could mix old pages
 * with new ones.
 */
export const shortenWriteAheadLog = (db: Database): void => {
  const { size } = statSync(`${db.name}-wal`, { throwIfNoEntry: false }) ?? { size: 0 };
  if (size > LONGEST_LOG) db.pragma('wal_checkpoint(TRUNCATE)');
};
