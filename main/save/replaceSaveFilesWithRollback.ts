/** Replaces the save databases by others. If that fails, the earlier ones are put back. */
import path from 'node:path';
import { errorText } from '../errorText.ts';
import type { SaveName } from './saveFiles.ts';

interface RestoreInput {
  readonly saveDir: string;
  /** The new `game_state.db`, not encrypted. */
  readonly gameState: Uint8Array;
  /** Null keeps the current flight log. */
  readonly flightLog: Uint8Array | null;
  /** A string that only this restore uses in the names of its files. */
  readonly nonce: string;
}

interface RestoreFileOps {
  exists(filePath: string): boolean;
  write(filePath: string, data: Uint8Array): void;
  rename(from: string, to: string): void;
  remove(filePath: string): void;
}

export interface RestoreLifecycle {
  /** Closes the current save. Throws when changes are still only in its `-wal` file, which is deleted next. */
  closeCurrent(): void;
  /** Whether the new database at `stagePath` is fit to take the place of the earlier one. */
  validate(stagePath: string, name: SaveName): boolean;
  /** Deletes the `-wal` file of the earlier database. Throws when it stays: SQLite would replay it into the new one. */
  cleanupSidecars(targetPath: string): void;
  reopenCurrent(): void;
  /** Called as the last step. If it throws, the earlier save is put back. */
  afterInstall?(): void;
}

type RestoreResult =
  | { readonly success: true }
  /** `isUntouched` tells whether every earlier database is in its place. */
  | { readonly success: false; readonly reason: string; readonly isUntouched: boolean };

interface RestoredFile {
  readonly name: SaveName;
  readonly data: Uint8Array;
  readonly target: string;
  /**
   * The paths of the new and the earlier database during the restore. By these names, the next start recognises an interrupted
   * restore, and undoes it.
   */
  readonly stage: string;
  readonly backup: string;
  installed: boolean;
}

export const restoreCanonicalSave = (input: RestoreInput, ops: RestoreFileOps, lifecycle: RestoreLifecycle): RestoreResult => {
  const files = listFiles(input);
  let isUntouched = true;
  try {
    for (const { stage, data } of files) ops.write(stage, data);
    try {
      lifecycle.closeCurrent();
      for (const { stage, name } of files) if (!lifecycle.validate(stage, name)) throw new Error(`INVALID_${name}`);
      for (const file of files) install(file, ops, lifecycle);
      lifecycle.reopenCurrent();
      lifecycle.afterInstall?.();
    } catch (error) {
      isUntouched = rollBack(files, ops, lifecycle);
      throw error;
    }
    for (const { backup } of files) removeIfPresent(backup, ops);
    return { success: true };
  } catch (error) {
    return { success: false, reason: errorText(error), isUntouched };
  } finally {
    for (const { stage } of files) removeIfPresent(stage, ops);
  }
};

const listFiles = ({ saveDir, gameState, flightLog, nonce }: RestoreInput): RestoredFile[] => {
  const file = (name: SaveName, data: Uint8Array): RestoredFile => ({
    name,
    data,
    target: path.join(saveDir, name),
    stage: path.join(saveDir, `.${name}.restore-${nonce}.tmp`),
    backup: path.join(saveDir, `.${name}.restore-${nonce}.bak`),
    installed: false,
  });
  return [file('game_state.db', gameState), ...(flightLog ? [file('flight_log.db', flightLog)] : [])];
};

const install = (file: RestoredFile, ops: RestoreFileOps, lifecycle: RestoreLifecycle): void => {
  lifecycle.cleanupSidecars(file.target);
  if (ops.exists(file.target)) ops.rename(file.target, file.backup);
  ops.rename(file.stage, file.target);
  file.installed = true;
};

/** Puts the earlier databases back. Returns whether all of them are in their place. */
const rollBack = (files: readonly RestoredFile[], ops: RestoreFileOps, lifecycle: RestoreLifecycle): boolean => {
  const attempt = (work: () => void): boolean => {
    try {
      work();
      return true;
    } catch {
      // The first failure has been reported already. A database that is missing now is put back at the next opening.
      return false;
    }
  };
  attempt(lifecycle.closeCurrent);
  const putBack = files.toReversed().map(({ target, backup, installed }) =>
    attempt(() => {
      if (installed) {
        lifecycle.cleanupSidecars(target);
        ops.remove(target);
      }
      if (ops.exists(backup)) ops.rename(backup, target);
    }),
  );
  attempt(lifecycle.reopenCurrent);
  return putBack.every(Boolean);
};

const removeIfPresent = (filePath: string, ops: RestoreFileOps): void => {
  try {
    if (ops.exists(filePath)) ops.remove(filePath);
  } catch {
    // If the file can't be deleted, it does no harm, because the program never takes it for the save.
  }
};
