/**
 * Repairs the one known kind of damage: in `game_state.db`, a broken index of the hubs and broken mission offers. A copy is
 * repaired, and replaces the save only if it is intact afterwards.
 */
import { randomUUID } from 'node:crypto';
import { copyFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { errorText } from '../errorText.ts';
import { isTableListSound, isWholeExceptUnusedPages } from './judgeSaveDamage.ts';
import { everyRow, readRowsAroundDamage } from './readRowsAroundDamage.ts';
import { checkOpenDbIntegrity } from './saveChecks.ts';
import {
  openSaveFileReadOnly,
  openSaveFileReadWrite,
  removeDatabaseFile,
  removeSqliteSidecars,
  withDatabase,
} from './saveFiles.ts';
import { AIRPORT_MISSIONS_TABLE } from './schema/gameStateTables.ts';
import { runWithEditableSchema } from './schemaCleanup.ts';
import { writeWalIntoDatabase } from './walFile.ts';

interface RepairOutcome {
  readonly repaired: boolean;
  readonly reason: string;
}

type HubRow = readonly [icao: string, officeLevel: bigint, transferCount: bigint, createdAt: string];

/** Returns true when the file was replaced by a repaired one. No connection may have it open. */
export const repairKnownGameStateDbIfNeeded = (dbPath: string): boolean => {
  const copyPath = `${dbPath}.repair-${process.pid}-${randomUUID()}.tmp`;
  const giveUp = (why: string): boolean => {
    console.error(`[save] ${dbPath}: integrity recovery ${why}`);
    return false;
  };
  try {
    // The definitions of a forged save could keep the next check busy for ever.
    if (!isTableListSound(dbPath, 'game_state.db')) return false;
    const failure = withDatabase(openSaveFileReadOnly(dbPath), sqliteIntegrityFailure);
    if (failure === null) return false;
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
    const [icao, officeLevel, transferCount] = row;
    const kept = hubs.get(icao) ?? row;
    if (kept[1] !== officeLevel || kept[2] !== transferCount) return giveUp(`conflicting duplicate hub rows for ${icao}`);
    hubs.set(icao, kept);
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
const readHubRows = (db: Database): readonly HubRow[] | null => {
  const hubs: HubRow[] = [];
  const columns = ['icao', 'office_level', 'transfer_count', 'created_at'];
  const missing = readRowsAroundDamage(db, 'hubs', columns, [everyRow], ([, ...row]) => isHubRow(row) && hubs.push(row) > 0);
  return missing.length === 0 ? hubs : null;
};

const isHubRow = (row: readonly unknown[]): row is HubRow =>
  row[0] !== '' && row.map((value) => typeof value).join() === 'string,bigint,bigint,string';

const rebuild = (db: Database, hubs: readonly HubRow[]): void => {
  // `DROP TABLE` fails when a page can't be read. The next VACUUM removes the pages.
  runWithEditableSchema(db, () => db.exec("DELETE FROM sqlite_master WHERE tbl_name IN ('hubs', 'airport_missions')"));
  if (!isWholeExceptUnusedPages(db, 'quick_check')) throw new Error('other tables are damaged, too');
  db.exec(`CREATE TABLE hubs (icao TEXT PRIMARY KEY, office_level INTEGER NOT NULL DEFAULT 1,
    transfer_count INTEGER NOT NULL DEFAULT 0, created_at TEXT NOT NULL DEFAULT (datetime('now')))`);
  const insert = db.prepare('INSERT INTO hubs (icao, office_level, transfer_count, created_at) VALUES (?, ?, ?, ?)');
  for (const hub of hubs) insert.run(hub);
  db.exec(`${AIRPORT_MISSIONS_TABLE}; REINDEX`);
};
