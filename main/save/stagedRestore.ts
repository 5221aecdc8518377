/** Installs save databases that came from elsewhere: all of them, or those from before are back. */
import path from 'node:path';
import { errorText } from '../errorText.ts';
import type { SaveName } from './saveFiles.ts';

interface RestoreInput {
  readonly saveDir: string;
  /** Plain databases. */
  readonly gameState: Uint8Array;
  /** Without it the present flight log stays. */
  readonly flightLog: Uint8Array | null;
  /** Unique to this restore. */
  readonly nonce: string;
}

interface RestoreFileOps {
  exists(filePath: string): boolean;
  write(filePath: string, data: Uint8Array): void;
  rename(from: string, to: string): void;
  remove(filePath: string): void;
}

export interface RestoreLifecycle {
  /** Raises when a change of the present save would be lost: what stands in its log is deleted next. */
  closeCurrent(): void;
  /** Whether a staged file may take the place of this database. */
  validate(stagePath: string, name: SaveName): boolean;
  /** Raises when a log stays: SQLite would replay it into the next file. */
  cleanupSidecars(targetPath: string): void;
  reopenCurrent(): void;
  /** The last thing that may fail. */
  afterInstall?(): void;
}

type RestoreResult =
  | { readonly success: true }
  /** Untouched: every database from before is in its place. */
  | { readonly success: false; readonly reason: string; readonly isUntouched: boolean };

interface RestoredFile {
  readonly name: SaveName;
  readonly data: Uint8Array;
  readonly target: string;
  /** The start of the program knows these two names, and undoes a restore that was killed. */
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

/** True when the databases from before are all back. */
const rollBack = (files: readonly RestoredFile[], ops: RestoreFileOps, lifecycle: RestoreLifecycle): boolean => {
  const attempt = (work: () => void): boolean => {
    try {
      work();
      return true;
    } catch {
      // The caller hears of the first failure. A save that is missing now is put back at the next opening.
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
    // No start takes it for the save.
  }
};
