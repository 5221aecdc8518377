/**
 * Makes a save folder ready to be opened. Each of its two databases comes from the first of these that serves: the
 * plain file that a crash left behind, its sealed package, the empty save of the program. Damage is mended as far as
 * possible, and of all that was damaged a sealed copy stays.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { aboutFile, makeWritable, mayWrite, moveFolderAway, readLockedFile } from './fileAccess.ts';
import { isBeingRestored, undoInterruptedSwaps } from './interruptedSwaps.ts';
import { keepSealedCopy } from './keptCopies.ts';
import { findLaterSave } from './laterSave.ts';
import { noteLostDatabase, noteLostRows } from './lostRows.ts';
import { mendSave } from './mendSave.ts';
import type { SaveCipher } from './saveCipher.ts';
import { hasStrangeTables, isDatabase, isSave, judgeSave, openDamagedSave, openSaveInMemory } from './saveCondition.ts';
import {
  openSaveFileReadOnly,
  packagePathOf,
  previousPackagePathOf,
  requireNoSidecars,
  SAVE_DB_CORE_TABLE,
  SAVE_NAMES,
  type SaveName,
} from './saveFiles.ts';
import { todaysLayout } from './saveLayout.ts';
import { readSaveReadiness } from './saveReadiness.ts';
import { repairKnownGameStateDbIfNeeded } from './saveRepair.ts';
import { type Restoring, restoreLetters, restoreTableList } from './tableList.ts';

interface SaveFolderOptions {
  readonly cipher: SaveCipher;
  readonly getMasterDbPath: (name: string) => string;
  /** An open database is ready, and must not be touched. */
  readonly isOpen?: (name: SaveName) => boolean;
}

const neverOpen = (): boolean => false;

/** Raises `FileUnavailable` when it can't be done just now. */
export const ensureSaveDirReady = (saveDir: string, options: SaveFolderOptions): void => {
  const { isOpen = neverOpen } = options;
  aboutFile(saveDir, () => mkdirSync(saveDir, { recursive: true }));
  const undoSwaps = (): void => {
    if (!SAVE_NAMES.some(isOpen)) undoInterruptedSwaps(saveDir);
  };
  undoSwaps();
  const wasOpen = existsSync(path.join(saveDir, 'game_state.db'));
  for (const name of SAVE_NAMES) {
    if (isOpen(name)) continue;
    aboutFile(path.join(saveDir, name), () => prepareDatabase({ ...options, saveDir, undoSwaps, wasOpen }, name));
  }
};

type MendedPlace = Pick<SaveFolderOptions, 'cipher'> & {
  readonly saveDir: string;
  /** The package that the database is from: it knows nothing better. */
  readonly unpackedFrom?: string;
};

interface Place extends SaveFolderOptions, MendedPlace {
  readonly undoSwaps: () => void;
  /** No orderly end came before: a log that isn't there is lost, and its package is an older one. */
  readonly wasOpen: boolean;
}

const prepareDatabase = (place: Place, name: SaveName): void => {
  const dbPath = path.join(place.saveDir, name);
  const packages = packagesOf(dbPath);
  for (const file of [dbPath, `${dbPath}-wal`, `${dbPath}-shm`, ...packages]) moveFolderAway(file, Date.now());

  while (existsSync(dbPath)) {
    if (makeUsable(place, name) !== 'lost') return;
    giveUp(place, dbPath, name);
    // What a migration had moved out of the way may be newer than the package.
    place.undoSwaps();
  }
  // SQLite would replay the log of another database into this one.
  requireNoSidecars(dbPath);
  for (const packagePath of packages.filter(existsSync)) {
    const { content, isIntact } = unseal(place, packagePath, name);
    if (place.wasOpen || packagePath !== packages[0]) noteLostDatabase(place.saveDir, name);
    writeFileAtomicSync(dbPath, content);
    // At the next sealing it would take the place of the one before, which may still be good.
    if (!isIntact) giveUp(place, packagePath, name);
    const state = makeUsable({ ...place, unpackedFrom: packagePath }, name);
    if (state === 'mended' && isIntact) giveUp(place, packagePath, name);
    if (state !== 'lost') return;
    console.error(
      `[save] decrypted ${name} is missing core table '${SAVE_DB_CORE_TABLE[name]}' — treating as corrupted, falling back to master template`,
    );
    rmSync(dbPath);
    requireNoSidecars(dbPath);
    if (isIntact) giveUp(place, packagePath, name);
  }
  if (name === 'flight_log.db' && holdsGame(path.join(place.saveDir, 'game_state.db'))) noteLostDatabase(place.saveDir, name);
  const template = place.getMasterDbPath(name);
  if (existsSync(template)) writeFileAtomicSync(dbPath, readFileSync(template));
};

/** The game state is ready before the log. */
const holdsGame = (dbPath: string): boolean => {
  if (!existsSync(dbPath)) return false;
  const db = openSaveFileReadOnly(dbPath);
  try {
    return readSaveReadiness(() => db) === 'READY';
  } finally {
    db.close();
  }
};

/** The newer first. */
const packagesOf = (dbPath: string): readonly string[] => [packagePathOf(dbPath), previousPackagePathOf(dbPath)];

/** While a restore puts another save in the place of theirs, none of them may mend that. */
const packagesBehind = ({ saveDir, unpackedFrom }: MendedPlace, name: SaveName): readonly string[] =>
  isBeingRestored(saveDir)
    ? []
    : packagesOf(path.join(saveDir, name)).filter((packagePath) => packagePath !== unpackedFrom && existsSync(packagePath));

/**
 * Leaves sound tables and rows of it, nothing else. False for a file that holds no game; but when that comes of damage, what
 * is left counts, be it an empty save. No connection may hold it.
 */
export const acceptForeignSave = (dbPath: string, name: SaveName, isDamaged = false): boolean => {
  const condition = judgeSave(dbPath, name, 'integrity_check');
  if (condition === 'sound' || (condition !== 'broken' && restoreTableList(dbPath, restoringOf(name)))) return true;
  if (!isSave(condition) && !isDamaged) return false;
  mendFrom(dbPath, name, onlyDatabases([openDamagedSave(dbPath), openNewSave(name)]), () => undefined);
  return true;
};

/** Of a save that was in use here, and gets mended once it is in its place. No connection may hold it. */
export const acceptOwnSave = (dbPath: string, name: SaveName): boolean =>
  isSave(judgeSave(dbPath, name)) || restoreTableList(dbPath, restoringOf(name));

const openNewSave = (name: SaveName): Database => openSaveInMemory(Buffer.from(todaysLayout(name).files.at(-1) ?? ''));

const mendFrom = (...mending: Parameters<typeof mendSave>): void => {
  const [, , sources] = mending;
  try {
    mendSave(...mending);
  } finally {
    for (const db of sources) db.close();
  }
};

/** "lost": the file holds no game. No connection may hold it. */
const makeUsable = (place: Place, name: SaveName): 'sound' | 'mended' | 'lost' => {
  const dbPath = path.join(place.saveDir, name);
  for (const file of [dbPath, `${dbPath}-wal`]) makeWritable(file);
  // SQLite makes the index of a log anew, but trips over one that it can't read.
  if (!mayWrite(`${dbPath}-shm`)) rmSync(`${dbPath}-shm`);
  if (!place.isOpen?.('game_state.db') && findLaterSave(path.join(place.saveDir, 'game_state.db'))) return 'sound';
  const condition = judgeSave(dbPath, name);
  // A wrong letter can make another column of one: its values would be lost, though all can be read.
  if (hasStrangeTables(dbPath, name) && restoreLetters(dbPath, restoringFromPackages(place, name))) return 'mended';
  if (condition === 'sound') return condition;
  if (condition !== 'broken' && restoreTableList(dbPath, restoringFromPackages(place, name))) return 'mended';
  if (condition === 'lost') return condition;
  // Alone it is no save, and a migration may have moved a whole one out of the way.
  if (condition === 'headless' && packagesBehind(place, name).length === 0) return 'lost';
  const isKnownDamage = condition === 'broken' && name === 'game_state.db';
  if (!isKnownDamage || !repairKnownGameStateDbIfNeeded(dbPath)) mendDatabase(place, name);
  return 'mended';
};

/** How the first pages read an older save knows, or a new one: then nothing is lost. */
const restoringOf = (name: SaveName, openOlder: Restoring['openOlder'] = [], keep = (): void => undefined): Restoring => ({
  name,
  openOlder: [...openOlder, ...todaysLayout(name).files.map((file) => () => openSaveInMemory(Buffer.from(file)))],
  keep,
});

const restoringFromPackages = (place: MendedPlace, name: SaveName): Restoring => {
  const open = (packagePath: string) => (): Database | null => {
    const { content, isIntact } = unseal(place, packagePath, name);
    return isIntact ? openSaveInMemory(content) : null;
  };
  return restoringOf(name, packagesBehind(place, name).map(open), () => {
    const copyPath = keepDamaged(place, path.join(place.saveDir, name));
    console.warn(`[save] the tables of ${name} are found again; as it was, it is kept as ${copyPath}`);
  });
};

const keepDamaged = (place: MendedPlace, filePath: string): string => keepSealedCopy(place, filePath, 'damaged', Date.now());

/** No connection may hold it. `ofToday`: its tables get today's layout. */
export const mendDatabase = (place: MendedPlace, name: SaveName, ofToday = false): void => {
  const dbPath = path.join(place.saveDir, name);
  // First: while one of them can't be read, each start would leave another copy, and push out those from before.
  const sources = openSources(place, name);
  const copyPath = keepDamaged(place, dbPath);
  mendFrom(dbPath, name, sources, (lacking) => noteLostRows(dbPath, lacking), ofToday);
  console.warn(`[save] ${name} was damaged and has been mended; as it was, it is kept as ${copyPath}`);
};

const unseal = ({ cipher }: MendedPlace, packagePath: string, name: SaveName): ReturnType<SaveCipher['unseal']> =>
  cipher.unseal(
    aboutFile(packagePath, () => readLockedFile(packagePath)),
    name,
  );

/** The damaged database, and what may still have the rows that it has lost. A new save knows its tables at least. */
const openSources = (place: MendedPlace, name: SaveName): readonly Database[] => {
  const dbPath = path.join(place.saveDir, name);
  const packages = packagesBehind(place, name);
  return onlyDatabases([
    openDamagedSave(dbPath),
    ...packages.map((packagePath) => openSaveInMemory(unseal(place, packagePath, name).content)),
    openNewSave(name),
  ]);
};

const onlyDatabases = (sources: readonly Database[]): readonly Database[] =>
  sources.filter((db) => {
    const isUsed = isDatabase(db);
    if (!isUsed) db.close();
    return isUsed;
  });

/** A sealed copy stays, since the next sealing replaces the package. */
const giveUp = (place: Place, filePath: string, name: SaveName): void => {
  const copyPath = keepDamaged(place, filePath);
  noteLostDatabase(place.saveDir, name);
  rmSync(filePath);
  console.warn(`[save] ${path.basename(filePath)} can't be used and is kept as ${copyPath}`);
};
