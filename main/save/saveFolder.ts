/**
 * Makes a save folder ready to be opened. Each of its two databases comes from the first of these that serves: the
 * plain file that a crash left behind, its sealed package, the empty save of the program. What doesn't serve is kept
 * under another name, since the next sealing replaces the package.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { undoInterruptedSwaps } from './interruptedSwaps.ts';
import type { SaveCipher } from './saveCipher.ts';
import { isAccessible, isSave, isSoundSave } from './saveCondition.ts';
import { packagePathOf, requireNoSidecars, SAVE_DB_CORE_TABLE, SAVE_NAMES, type SaveName, setAside } from './saveFiles.ts';
import { repairKnownGameStateDbIfNeeded } from './saveRepair.ts';
import { writeFileAtomicSync } from './writeFileAtomic.ts';

interface SaveFolderOptions {
  readonly cipher: SaveCipher;
  readonly getMasterDbPath: (name: string) => string;
  /** An open database is ready, and must not be touched. */
  readonly isOpen?: (name: SaveName) => boolean;
}

const neverOpen = (): boolean => false;

export const ensureSaveDirReady = (saveDir: string, options: SaveFolderOptions): void => {
  const { isOpen = neverOpen } = options;
  mkdirSync(saveDir, { recursive: true });
  if (!SAVE_NAMES.some(isOpen)) undoInterruptedSwaps(saveDir);
  for (const name of SAVE_NAMES) {
    if (!isOpen(name)) prepareDatabase(saveDir, name, options);
  }
};

const prepareDatabase = (saveDir: string, name: SaveName, options: SaveFolderOptions): void => {
  const { cipher, getMasterDbPath, isOpen = neverOpen } = options;
  const dbPath = path.join(saveDir, name);
  while (existsSync(dbPath)) {
    repairIfKnown(dbPath, name);
    if (isSoundSave(dbPath, name)) return;
    keepAside(dbPath, name);
    // What a migration had moved out of the way may be newer than the package.
    if (!SAVE_NAMES.some(isOpen)) undoInterruptedSwaps(saveDir);
  }
  // SQLite would replay the log of another database into this one.
  requireNoSidecars(dbPath);
  const packagePath = packagePathOf(dbPath);
  if (existsSync(packagePath)) {
    if (isAccessible(packagePath) && unseal(packagePath, dbPath, name, cipher)) return;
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
  if (isSave(dbPath, name)) return true;
  console.error(
    `[save] decrypted ${name} is missing core table '${SAVE_DB_CORE_TABLE[name]}' — treating as corrupted, falling back to master template`,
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
