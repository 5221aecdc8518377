/**
 * Makes a save folder ready to be opened. Each of its two databases comes from the first usable one of these: the unsealed file
 * that a crash left behind, its sealed package, the empty save that comes with the program. Damage is mended as far as possible,
 * and a sealed copy of each damaged file is kept.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { isSaveBeingRestored, undoInterruptedFileSwaps } from './interruptedFileSwaps.ts';
import { readSaveReadiness } from './isCompanyInSave.ts';
import { isSaveSound, isSaveUsable } from './judgeSaveDamage.ts';
import { keepSealedCopy } from './keepSealedCopy.ts';
import {
  mayWrite,
  moveFolderAway,
  readFileDespitePermissions,
  removeWriteProtection,
  runOrThrowFileUnavailable,
} from './makeFilesAccessible.ts';
import { mendSave, type ReadOlderSave } from './mendSave.ts';
import { detectSaveOfNewerVersion } from './newerSaveVersion.ts';
import { restoreTableList } from './repairDatabaseTableList.ts';
import { repairKnownGameStateDbIfNeeded } from './repairKnownSaveDamage.ts';
import { rememberLostDatabase, rememberTablesWithLostRows } from './restoreRowsLostByDamage.ts';
import type { SaveCipher } from './saveCipher.ts';
import {
  openSaveFileReadOnly,
  packagePathOf,
  previousPackagePathOf,
  removeSidecarsOrThrow,
  removeWorkingCopies,
  SAVE_DB_CORE_TABLE,
  SAVE_NAMES,
  type SaveName,
  withDatabase,
} from './saveFiles.ts';

interface SaveFolderOptions {
  readonly cipher: SaveCipher;
  readonly getMasterDbPath: (name: string) => string;
  /** Whether a connection has the database open: then it is ready, and must not be touched. */
  readonly isOpen?: (name: SaveName) => boolean;
}

const neverOpen = (): boolean => false;

/** Makes both databases ready to be opened. Throws `FileUnavailableError` when a file can't be reached just now. */
export const ensureSaveDirReady = (saveDir: string, options: SaveFolderOptions): void => {
  const { isOpen = neverOpen } = options;
  runOrThrowFileUnavailable(saveDir, () => mkdirSync(saveDir, { recursive: true }));
  const undoSwaps = (): void => {
    if (!SAVE_NAMES.some(isOpen)) undoInterruptedFileSwaps(saveDir);
  };
  undoSwaps();
  const wasOpen = existsSync(path.join(saveDir, 'game_state.db'));
  for (const name of SAVE_NAMES) {
    if (isOpen(name)) continue;
    runOrThrowFileUnavailable(path.join(saveDir, name), () => prepareDatabase({ ...options, saveDir, undoSwaps, wasOpen }, name));
  }
};

type MendedPlace = Pick<SaveFolderOptions, 'cipher'> & {
  readonly saveDir: string;
  /** The package from which the database was unpacked, and which therefore can't help to mend it. */
  readonly unpackedFrom?: string;
};

interface Place extends SaveFolderOptions, MendedPlace {
  readonly undoSwaps: () => void;
  /**
   * Whether the last run ended without sealing the save. If so, a database that comes from its package lacks the newest changes.
   */
  readonly wasOpen: boolean;
}

const prepareDatabase = (place: Place, name: SaveName): void => {
  const dbPath = path.join(place.saveDir, name);
  const packages = packagesOf(dbPath);
  for (const file of [dbPath, `${dbPath}-wal`, `${dbPath}-shm`, ...packages]) moveFolderAway(file, Date.now());
  removeWorkingCopies(dbPath);

  while (existsSync(dbPath)) {
    if (makeUsable(place, name) !== 'lost') return;
    giveUp(place, dbPath, name);
    // If a migration had moved a save away, that save is put back now, because it may be newer than the package.
    place.undoSwaps();
  }
  // SQLite would replay the `-wal` file of an earlier database into this one.
  removeSidecarsOrThrow(dbPath);
  for (const packagePath of packages.filter(existsSync)) {
    const { content, isIntact } = unseal(place, packagePath, name);
    if (place.wasOpen || packagePath !== packages[0]) rememberLostDatabase(place.saveDir, name);
    writeFileAtomicSync(dbPath, content);
    // A damaged package is removed. At the next sealing, it would otherwise replace the previous package, which may still be
    // good.
    if (!isIntact) giveUp(place, packagePath, name);
    const state = makeUsable({ ...place, unpackedFrom: packagePath }, name);
    if (state === 'mended' && isIntact) giveUp(place, packagePath, name);
    if (state !== 'lost') return;
    console.error(
      `[save] decrypted ${name} is missing core table '${SAVE_DB_CORE_TABLE[name]}' — treating as corrupted, falling back to master template`,
    );
    rmSync(dbPath);
    removeSidecarsOrThrow(dbPath);
    if (isIntact) giveUp(place, packagePath, name);
  }
  if (name === 'flight_log.db' && holdsGame(path.join(place.saveDir, 'game_state.db'))) rememberLostDatabase(place.saveDir, name);
  const template = place.getMasterDbPath(name);
  if (existsSync(template)) writeFileAtomicSync(dbPath, readFileSync(template));
};

/** Whether the save holds a game. The game state can be read here, because it is made ready before the flight log. */
const holdsGame = (dbPath: string): boolean =>
  existsSync(dbPath) && withDatabase(openSaveFileReadOnly(dbPath), (db) => readSaveReadiness(() => db) === 'READY');

/** Returns the paths of both packages, the newer one first. */
const packagesOf = (dbPath: string): readonly string[] => [packagePathOf(dbPath), previousPackagePathOf(dbPath)];

/**
 * Returns functions that unseal the packages that can help to mend the database. During a restore, there are none, because all
 * packages belong to the earlier save.
 */
const packagesBehind = (place: MendedPlace, name: SaveName): readonly ReadOlderSave[] =>
  packagesOf(path.join(place.saveDir, name))
    .filter((packagePath) => packagePath !== place.unpackedFrom && existsSync(packagePath) && !isSaveBeingRestored(place.saveDir))
    .map((packagePath) => () => unseal(place, packagePath, name));

/**
 * Makes a save from elsewhere usable: only its intact tables and rows are kept. Returns false when it holds no game. With
 * `isDamaged`, whatever is left is accepted, even an empty save. No connection may have the file open.
 */
export const makeForeignSaveUsable = (dbPath: string, name: SaveName, isDamaged = false): boolean =>
  isSaveSound(dbPath, name, 'integrity_check') ||
  restoreTableList(dbPath, name, [], () => undefined) ||
  mendSave(dbPath, name, [], { beforeReplacing: () => undefined, isLastResort: isDamaged });

/**
 * Returns whether a save that was in use on this computer can be used again. Repairs only its list of tables: other damage is
 * mended later, once the save is in its place. No connection may have it open.
 */
export const repairOwnSaveIfUnreadable = (dbPath: string, name: SaveName): boolean =>
  isSaveUsable(dbPath, name) || restoreTableList(dbPath, name, [], () => undefined);

/** Mends the database if that is necessary. Returns "lost" if the file holds no game. No connection may have the file open. */
const makeUsable = (place: Place, name: SaveName): 'sound' | 'mended' | 'lost' => {
  const dbPath = path.join(place.saveDir, name);
  for (const file of [dbPath, `${dbPath}-wal`]) removeWriteProtection(file);
  // SQLite creates a missing `-shm` file again, but fails when it can't open an existing one.
  if (!mayWrite(`${dbPath}-shm`)) rmSync(`${dbPath}-shm`);
  if (!place.isOpen?.('game_state.db') && detectSaveOfNewerVersion(path.join(place.saveDir, 'game_state.db'))) return 'sound';
  if (isSaveSound(dbPath, name)) return 'sound';
  if (name === 'game_state.db' && repairKnownGameStateDbIfNeeded(dbPath)) return 'mended';
  return repairDatabase(place, name, false) ? 'mended' : 'lost';
};

const keepDamaged = (place: MendedPlace, filePath: string): string => keepSealedCopy(place, filePath, 'damaged', Date.now());

/**
 * Repairs a damaged database with the help of its packages. Returns false when nothing is left of it. With `mustRebuild`, it gets
 * the tables of an empty save in any case, and is left empty if necessary. No connection may have the database open.
 */
export const repairDatabase = (place: MendedPlace, name: SaveName, mustRebuild: boolean): boolean => {
  const dbPath = path.join(place.saveDir, name);
  const beforeReplacing = (lacking: readonly string[] = []): void => {
    const copyPath = keepDamaged(place, dbPath);
    rememberTablesWithLostRows(dbPath, lacking);
    console.warn(`[save] ${name} was damaged and has been mended; as it was, it is kept as ${copyPath}`);
  };
  const older = packagesBehind(place, name);
  return (
    (!mustRebuild && restoreTableList(dbPath, name, older, beforeReplacing)) ||
    mendSave(dbPath, name, older, { beforeReplacing, isLastResort: mustRebuild })
  );
};

const unseal = ({ cipher }: MendedPlace, packagePath: string, name: SaveName): ReturnType<SaveCipher['unseal']> =>
  cipher.unseal(
    runOrThrowFileUnavailable(packagePath, () => readFileDespitePermissions(packagePath)),
    name,
  );

/** Deletes a database or package that can't be used, and keeps a sealed copy of it among the backups. */
const giveUp = (place: Place, filePath: string, name: SaveName): void => {
  const copyPath = keepDamaged(place, filePath);
  rememberLostDatabase(place.saveDir, name);
  rmSync(filePath);
  console.warn(`[save] ${path.basename(filePath)} can't be used and is kept as ${copyPath}`);
};
