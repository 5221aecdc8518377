/**
 * Makes a save folder ready to be opened. Each of its two databases comes from the first of these that serves: the
 * plain file that a crash left behind, its sealed package, the empty save of the program. What doesn't serve is kept
 * under another name, since the next sealing replaces the package.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { undoInterruptedSwaps } from './interruptedSwaps.ts';
import type { SaveCipher } from './saveCipher.ts';
import {
  hasCoreTable,
  openSaveFileReadWrite,
  packagePathOf,
  requireNoSidecars,
  SAVE_DB_CORE_TABLE,
  SAVE_NAMES,
  type SaveName,
  setAside,
} from './saveFiles.ts';
import { repairKnownGameStateDbIfNeeded } from './saveRepair.ts';
import { writeFileAtomicSync } from './writeFileAtomic.ts';

export interface SaveFolderOptions {
  readonly cipher: SaveCipher;
  readonly getMasterDbPath: (name: string) => string;
  /** An open database is ready, and must not be touched. */
  readonly isOpen?: (name: SaveName) => boolean;
}

export const ensureSaveDirReady = (saveDir: string, options: SaveFolderOptions): void => {
  const { isOpen = () => false } = options;
  mkdirSync(saveDir, { recursive: true });
  if (!SAVE_NAMES.some(isOpen)) undoInterruptedSwaps(saveDir);
  for (const name of SAVE_NAMES) {
    if (!isOpen(name)) prepareDatabase(saveDir, name, options);
  }
};

const prepareDatabase = (saveDir: string, name: SaveName, { cipher, getMasterDbPath }: SaveFolderOptions): void => {
  const dbPath = path.join(saveDir, name);
  if (existsSync(dbPath)) {
    repairIfKnown(dbPath, name);
    if (isUsable(dbPath, name)) return;
    keepAside(dbPath, name);
  }
  // SQLite would replay the log of another database into this one.
  requireNoSidecars(dbPath);
  const packagePath = packagePathOf(dbPath);
  if (existsSync(packagePath)) {
    if (unseal(packagePath, dbPath, name, cipher)) return;
    keepAside(packagePath, name);
  }
  const template = getMasterDbPath(name);
  if (existsSync(template)) writeFileAtomicSync(dbPath, readFileSync(template));
};

const unseal = (packagePath: string, dbPath: string, name: SaveName, cipher: SaveCipher): boolean => {
  let plain: Buffer;
  try {
    plain = cipher.decryptBuffer(readFileSync(packagePath));
  } catch (error) {
    console.error(`[crypto] decrypt failed for ${name}:`, error);
    return false;
  }
  // A full disk is no fault of the package: the start fails, and the save waits.
  writeFileAtomicSync(dbPath, plain);
  repairIfKnown(dbPath, name);
  const table = SAVE_DB_CORE_TABLE[name];
  if (hasCoreTable(dbPath, table)) return true;
  console.error(
    `[save] decrypted ${name} is missing core table '${table}' — treating as corrupted, falling back to master template`,
  );
  rmSync(dbPath, { force: true });
  requireNoSidecars(dbPath);
  return false;
};

const repairIfKnown = (dbPath: string, name: SaveName): void => {
  if (name === 'game_state.db') repairKnownGameStateDbIfNeeded(dbPath);
};

const keepAside = (filePath: string, name: SaveName): void => {
  const aside = setAside(filePath, 'damaged', Date.now());
  console.warn(`[save] ${name}: ${path.basename(filePath)} can't be used and is kept as ${path.basename(aside)}`);
};

const isUsable = (dbPath: string, name: SaveName): boolean => {
  let db: Database | undefined;
  try {
    db = openSaveFileReadWrite(dbPath);
    const tables = db.prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all();
    return tables.includes(SAVE_DB_CORE_TABLE[name]) && (isWhole(db) || canBeRead(db, tables));
  } catch (error) {
    // Such trouble passes. The file may be sound, and newer than its package.
    if (error instanceof Sqlite.SqliteError && /^SQLITE_(BUSY|LOCKED|NOMEM|FULL)/.test(error.code)) throw error;
    return false;
  } finally {
    db?.close();
  }
};

const isWhole = (db: Database): boolean => db.pragma('quick_check(1)', { simple: true }) === 'ok';

/** A row that breaks a rule of its table hinders nobody. */
const canBeRead = (db: Database, tables: readonly string[]): boolean => {
  for (const table of tables) {
    // Each row is read whole, and none by way of an index.
    for (const _row of db.prepare(`SELECT * FROM "${table}" NOT INDEXED`).iterate());
  }
  return true;
};
