/**
 * Repairs the one known kind of damage: in `game_state.db`, a broken index of the hubs and broken mission offers. A copy is
 * repaired, and replaces the save only if it is intact afterwards.
 */
import { randomUUID } from 'node:crypto';
import { copyFileSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { errorText } from '../errorText.ts';
import { listFaults } from './judgeSaveDamage.ts';
import { checkOpenDbIntegrity } from './saveChecks.ts';
import { openSaveFileReadOnly, openSaveFileReadWrite, removeDatabaseFile, removeSqliteSidecars } from './saveFiles.ts';
import { AIRPORT_MISSIONS_TABLE } from './schema/gameStateTables.ts';
import { runWithEditableSchema } from './schemaCleanup.ts';
import { writeWalIntoDatabase } from './walFile.ts';

interface RepairOutcome {
  readonly repaired: boolean;
  readonly reason: string;
}

interface HubRow {
  readonly icao: string;
  readonly office_level: number;
  readonly transfer_count: number;
  readonly created_at: string;
}

/**
 * How many pages may be in use at several places, which happens only in a damaged or forged file. Rebuilding copies such a page
 * for each place, so a small forged file could otherwise fill the disk.
 */
const MAX_SHARED = 4;

/** Returns true when the file was replaced by a repaired one. No connection may have it open. */
export const repairKnownGameStateDbIfNeeded = (dbPath: string): boolean => {
  const copyPath = `${dbPath}.repair-${process.pid}-${randomUUID()}.tmp`;
  const giveUp = (why: string): boolean => {
    console.error(`[save] ${dbPath}: integrity recovery ${why}`);
    return false;
  };
  try {
    const failure = withDatabase(openSaveFileReadOnly(dbPath), sqliteIntegrityFailure);
    if (failure === null) return false;
    removeAbandonedCopies(dbPath);
    // The copy needs the newest changes, too. After a crash, which causes most damage, they are still in the `-wal` file.
    if (!writeWalIntoDatabase(dbPath).ok) return giveUp(`skipped because WAL has uncheckpointed frames: ${failure}`);
    copyFileSync(dbPath, copyPath);
    const { repaired, reason } = withDatabase(openSaveFileReadWrite(copyPath), recoverKnownGameStateCorruption);
    if (!repaired) return giveUp(`did not produce a valid DB: ${reason}`);
    if (!removeSqliteSidecars(dbPath) || !removeSqliteSidecars(copyPath)) {
      return giveUp('could not remove SQLite sidecars; original kept');
    }
    moveFile(copyPath, dbPath);
    console.warn(`[save] ${dbPath}: recovered known mission-cache/index corruption`);
    return true;
  } catch (error) {
    console.error(`[save] ${dbPath}: integrity recovery failed`, error);
    return false;
  } finally {
    removeDatabaseFile(copyPath);
  }
};

const withDatabase = <Answer>(db: Database, ask: (db: Database) => Answer): Answer => {
  try {
    return ask(db);
  } finally {
    db.close();
  }
};

/** Deletes the working copies of repairs during which the program was killed. */
const removeAbandonedCopies = (dbPath: string): void => {
  const folder = path.dirname(dbPath);
  const copies = readdirSync(folder).filter((name) => name.startsWith(`${path.basename(dbPath)}.repair-`));
  for (const copy of copies) removeDatabaseFile(path.join(folder, copy));
};

/** Returns what is wrong with the database, or null. */
const sqliteIntegrityFailure = (db: Database): string | null => {
  const check = checkOpenDbIntegrity(db);
  return check.ok ? null : check.reason;
};

const recoverKnownGameStateCorruption = (db: Database): RepairOutcome => {
  const giveUp = (reason: string): RepairOutcome => ({ repaired: false, reason });
  if (sqliteIntegrityFailure(db) === null) return giveUp('database is already healthy');
  const rows = readHubRows(db);
  if (!rows) return giveUp('cannot read hubs without its index');
  const hubs = new Map<string, HubRow>();
  for (const row of rows) {
    const kept = hubs.get(row.icao) ?? row;
    if (kept.office_level !== row.office_level || kept.transfer_count !== row.transfer_count) {
      return giveUp(`conflicting duplicate hub rows for ${row.icao}`);
    }
    hubs.set(row.icao, kept);
  }
  try {
    db.transaction(rebuild)(db, [...hubs.values()]);
    db.exec('VACUUM');
    db.pragma('wal_checkpoint(TRUNCATE)');
  } catch (error) {
    return giveUp(`known recovery failed: ${errorText(error)}`);
  }
  const failure = sqliteIntegrityFailure(db);
  return failure === null
    ? { repaired: true, reason: 'recreated airport_missions cache and hubs primary-key index' }
    : giveUp(failure);
};

/**
 * Reads the hubs, the oldest first, without the index, which may be broken. Returns null when a row can't be read or is no hub.
 */
const readHubRows = (db: Database): HubRow[] | null => {
  try {
    const sql = 'SELECT icao, office_level, transfer_count, created_at FROM hubs NOT INDEXED ORDER BY rowid';
    const rows = db.prepare<[], Record<keyof HubRow, unknown>>(sql).all();
    return rows.every(isHubRow) ? rows : null;
  } catch {
    // If the hubs can't be read, the caller gives up the repair, and the file stays as it is.
    return null;
  }
};

const isHubRow = (row: Record<keyof HubRow, unknown>): row is Record<keyof HubRow, unknown> & HubRow =>
  typeof row.icao === 'string' &&
  row.icao !== '' &&
  Number.isInteger(row.office_level) &&
  Number.isInteger(row.transfer_count) &&
  typeof row.created_at === 'string';

const rebuild = (db: Database, hubs: readonly HubRow[]): void => {
  forgetTables(db, ['hubs', 'airport_missions']);
  const shared = listFaults(db, 'integrity_check', '10000').filter((fault) => /2nd reference|Multiple uses/.test(fault));
  if (shared.length > MAX_SHARED) throw new Error(`${shared.length} pages belong to several rows`);
  db.exec(`CREATE TABLE hubs (icao TEXT PRIMARY KEY, office_level INTEGER NOT NULL DEFAULT 1,
    transfer_count INTEGER NOT NULL DEFAULT 0, created_at TEXT NOT NULL DEFAULT (datetime('now')))`);
  const insert = db.prepare('INSERT INTO hubs (icao, office_level, transfer_count, created_at) VALUES (?, ?, ?, ?)');
  for (const { icao, office_level, transfer_count, created_at } of hubs) {
    insert.run(icao, office_level, transfer_count, created_at);
  }
  db.exec(`${AIRPORT_MISSIONS_TABLE}; REINDEX`);
};

/**
 * Removes tables from SQLite's own list, since `DROP TABLE` fails when a page can't be read. The next VACUUM drops their pages.
 */
const forgetTables = (db: Database, tables: readonly string[]): void =>
  runWithEditableSchema(db, () => {
    for (const table of tables) db.prepare('DELETE FROM sqlite_master WHERE tbl_name = ?').run(table);
  });
