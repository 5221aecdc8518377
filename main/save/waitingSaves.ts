/**
 * One computer, several players: whoever finds his save replaced by another one's gets it back when he signs in again.
 * What he did last may stand nowhere else, since a backup needs the server at the right moment.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { takeUpLoggedChanges } from './changeLog.ts';
import type { SaveCipher } from './saveCipher.ts';
import { asidePath, packagePathOf, SAVE_NAMES } from './saveFiles.ts';

interface SavePlace {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
}

/** Sealed like the packages of the save folder. */
export interface WaitingSave {
  readonly gameState: Uint8Array;
  readonly flightLog: Uint8Array;
}

/** `owner`: the scope of an account, whose colon no file name may hold on Windows. */
const folderOf = (saveDir: string, owner: string): string => path.join(saveDir, 'waiting', owner.replace(':', '-'));

const filesOf = (saveDir: string, owner: string): readonly string[] =>
  SAVE_NAMES.map((name) => packagePathOf(path.join(folderOf(saveDir, owner), name)));

/** Raises when it can't be done: then nothing may be replaced. Nobody may have the save open. */
export const keepWaitingSave = ({ saveDir, cipher }: SavePlace, owner: string): void => {
  mkdirSync(folderOf(saveDir, owner), { recursive: true });
  for (const name of SAVE_NAMES) {
    const dbPath = path.join(saveDir, name);
    const log = takeUpLoggedChanges(dbPath);
    if (!log.ok) throw new Error(log.reason);
    cipher.encryptFile(dbPath, packagePathOf(path.join(folderOf(saveDir, owner), name)));
  }
};

export const readWaitingSave = (saveDir: string, owner: string): WaitingSave | null => {
  const files = filesOf(saveDir, owner);
  if (!files.every((file) => existsSync(file))) return null;
  const [gameState, flightLog] = files.map((file) => readFileSync(file));
  return gameState && flightLog ? { gameState, flightLog } : null;
};

/** Once its owner plays on with it, or has given his game up. */
export const removeWaitingSave = (saveDir: string, owner: string): void =>
  rmSync(folderOf(saveDir, owner), { recursive: true, force: true });

/** It stays beside its place, where nobody looks for it again. */
export const setWaitingSaveAside = (saveDir: string, owner: string, now: number): void => {
  for (const file of filesOf(saveDir, owner)) if (existsSync(file)) moveFile(file, asidePath(file, 'damaged', now));
};
