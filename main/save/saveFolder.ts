/**
 * Makes a save folder ready to be opened. Each of its two databases comes from the first of these that serves: the
 * plain file that a crash left behind, its sealed package, the empty save of the program. Damage is mended as far as
 * possible, and of all that was damaged a sealed copy stays.
 */
import { existsSync, mkdirSync, readFileSync, rmSync, statSync } from 'node:fs';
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
import { isDatabase, isSave, judgeSave, type KnownDefinitions, openDamagedSave, openSaveInMemory } from './saveCondition.ts';
import {
  openSaveFileReadOnly,
  packagePathOf,
  previousPackagePathOf,
  requireNoSidecars,
  SAVE_DB_CORE_TABLE,
  SAVE_NAMES,
  type SaveName,
} from './saveFiles.ts';
import { type Definition, readDefinitions, todaysLayout } from './saveLayout.ts';
import { readSaveReadiness } from './saveReadiness.ts';
import { repairKnownGameStateDbIfNeeded } from './saveRepair.ts';
import { restoreTableList } from './tableList.ts';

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

/** Leaves sound tables and rows of it, nothing else. False for a file that holds no game. No connection may hold it. */
export const acceptForeignSave = (dbPath: string, name: SaveName): boolean => {
  const condition = judgeSave(dbPath, name, undefined, 'integrity_check');
  if (!isSave(condition)) return false;
  if (condition !== 'sound') mendFrom(dbPath, name, [openDamagedSave(dbPath, name), openNewSave(name)], () => undefined);
  return true;
};

/** Of a save that was in use here, and gets mended once it is in its place. No connection may hold it. */
export const acceptOwnSave = (dbPath: string, name: SaveName): boolean =>
  isSave(judgeSave(dbPath, name)) || findTablesAgain(dbPath, name, () => undefined);

const openNewSave = (name: SaveName): Database => openSaveInMemory(Buffer.from(todaysLayout(name).files.at(-1) ?? ''), name);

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
  if (findLaterSave(path.join(place.saveDir, 'game_state.db'))) return 'sound';
  const condition = judgeSave(dbPath, name, readPackedDefinitions(place, name));
  if (condition === 'sound') return condition;
  if (condition !== 'broken' && findTablesOfPackages(place, name)) return 'mended';
  if (condition === 'lost') return condition;
  // Alone it is no save, and a migration may have moved a whole one out of the way.
  if (condition === 'headless' && packagesBehind(place, name).length === 0) return 'lost';
  const isKnownDamage = condition === 'broken' && name === 'game_state.db';
  if (!isKnownDamage || !repairKnownGameStateDbIfNeeded(dbPath)) mendDatabase(place, name);
  return 'mended';
};

/** Where they begin an older save knows, or a new one: then nothing is lost. `keep` may copy the file as it was. */
const findTablesAgain = (
  dbPath: string,
  name: SaveName,
  keep: () => void,
  openOlder: readonly (() => Database)[] = [],
): boolean => {
  const isSound = (candidatePath: string): boolean => judgeSave(candidatePath, name, undefined, 'integrity_check') === 'sound';
  const openNew = todaysLayout(name).files.map((file) => () => openSaveInMemory(Buffer.from(file), name));
  return [...openOlder, ...openNew].some((open) => {
    const older = open();
    try {
      return restoreTableList(dbPath, older, isSound, keep);
    } finally {
      older.close();
    }
  });
};

const findTablesOfPackages = (place: MendedPlace, name: SaveName): boolean => {
  const dbPath = path.join(place.saveDir, name);
  const keep = (): void =>
    console.warn(`[save] the tables of ${name} are found again; as it was, it is kept as ${keepDamaged(place, dbPath)}`);
  const open = (packagePath: string) => (): Database => openSaveInMemory(unseal(place, packagePath, name).content, name);
  return findTablesAgain(dbPath, name, keep, packagesBehind(place, name).map(open));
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

/** Of a package that is damaged, the rest can still be read. */
const unseal = ({ cipher }: MendedPlace, packagePath: string, name: SaveName): { content: Buffer; isIntact: boolean } => {
  const sealed = aboutFile(packagePath, () => readLockedFile(packagePath));
  try {
    return { content: cipher.decryptBuffer(sealed), isIntact: true };
  } catch (error) {
    console.error(`[crypto] decrypt failed for ${name}:`, error);
    return { content: cipher.decryptDamagedBuffer(sealed), isIntact: false };
  }
};

/** The damaged database, and what may still have the rows that it has lost. A new save knows its tables at least. */
const openSources = (place: MendedPlace, name: SaveName): readonly Database[] => {
  const dbPath = path.join(place.saveDir, name);
  const packages = packagesBehind(place, name);
  const others = readPackedDefinitions(place, name);
  const sources = [
    openDamagedSave(dbPath, name, others),
    ...packages.map((packagePath) => openSaveInMemory(unseal(place, packagePath, name).content, name, others)),
    openNewSave(name),
  ];
  return sources.filter((db) => {
    const isUsed = isDatabase(db);
    if (!isUsed) db.close();
    return isUsed;
  });
};

/** By package, size and time. Decrypting a long career takes a while, and a start asks several times. */
const packedDefinitions = new Map<string, readonly Definition[]>();

/** Those that no damage has reached: nobody could seal it again. */
const readPackedDefinitions =
  (place: MendedPlace, name: SaveName): KnownDefinitions =>
  () =>
    packagesBehind(place, name).flatMap((packagePath) => {
      const { size, mtimeMs } = statSync(packagePath);
      const key = `${packagePath} ${size} ${mtimeMs}`;
      const known = packedDefinitions.get(key) ?? readDefinitionsOf(place, packagePath, name);
      packedDefinitions.set(key, known);
      return known;
    });

const readDefinitionsOf = (place: MendedPlace, packagePath: string, name: SaveName): readonly Definition[] => {
  const { content, isIntact } = unseal(place, packagePath, name);
  if (!isIntact) return [];
  const db = openSaveInMemory(content, name);
  try {
    return isDatabase(db) ? readDefinitions(db) : [];
  } finally {
    db.close();
  }
};

/** A sealed copy stays, since the next sealing replaces the package. */
const giveUp = (place: Place, filePath: string, name: SaveName): void => {
  const copyPath = keepDamaged(place, filePath);
  noteLostDatabase(place.saveDir, name);
  rmSync(filePath);
  console.warn(`[save] ${path.basename(filePath)} can't be used and is kept as ${copyPath}`);
};
