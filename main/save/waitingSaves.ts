/**
 * One computer, several players: whoever finds his save replaced by another one's gets it back when he signs in again.
 * What he did last may stand nowhere else, since a backup needs the server at the right moment.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { takeUpLoggedChanges } from './changeLog.ts';
import { forgetLostRows, noteLostRows, readLostRows } from './lostRows.ts';
import type { SaveCipher } from './saveCipher.ts';
import { asidePath, packagePathOf, SAVE_NAMES, type SaveName } from './saveFiles.ts';

interface SavePlace {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
}

interface WaitingSave {
  /** Plain databases. This one is empty when its file is gone. */
  readonly gameState: Buffer;
  /** Null when its file is gone. */
  readonly flightLog: Buffer | null;
  /** What damage took from it, and its owner's copy on the game server may still have. */
  readonly lostRows: Readonly<Record<SaveName, readonly string[]>>;
  /** Of a file that is damaged, the rest can still be read. */
  readonly isIntact: boolean;
}

/** `owner`: the scope of an account, whose colon no file name may hold on Windows. */
const folderOf = (saveDir: string, owner: string): string => path.join(saveDir, 'waiting', owner.replace(':', '-'));

const dbPathOf = (saveDir: string, owner: string, name: SaveName): string => path.join(folderOf(saveDir, owner), name);
const fileOf = (...save: Parameters<typeof dbPathOf>): string => packagePathOf(dbPathOf(...save));

/** Raises when it can't be done: then nothing may be replaced. Nobody may have the save open. */
export const keepWaitingSave = ({ saveDir, cipher }: SavePlace, owner: string): void => {
  mkdirSync(folderOf(saveDir, owner), { recursive: true });
  for (const name of SAVE_NAMES) {
    const dbPath = path.join(saveDir, name);
    const log = takeUpLoggedChanges(dbPath);
    if (!log.ok) throw new Error(log.reason);
    noteLostRows(dbPathOf(saveDir, owner, name), readLostRows(dbPath));
    cipher.encryptFile(dbPath, fileOf(saveDir, owner, name));
  }
};

export const readWaitingSave = ({ saveDir, cipher }: SavePlace, owner: string): WaitingSave | null => {
  if (!SAVE_NAMES.some((name) => existsSync(fileOf(saveDir, owner, name)))) return null;
  const unseal = (name: SaveName) => {
    const file = fileOf(saveDir, owner, name);
    return existsSync(file) ? cipher.unseal(readFileSync(file), `the waiting ${name}`) : null;
  };
  const readLost = (name: SaveName) => readLostRows(dbPathOf(saveDir, owner, name));
  const lostRows = { 'game_state.db': readLost('game_state.db'), 'flight_log.db': readLost('flight_log.db') };
  const gameState = unseal('game_state.db');
  const flightLog = unseal('flight_log.db');
  return {
    gameState: gameState?.content ?? Buffer.alloc(0),
    flightLog: flightLog?.content ?? null,
    lostRows,
    isIntact: gameState?.isIntact === true && flightLog?.isIntact !== false,
  };
};

/** Once its owner plays on with it, or has given his game up. */
export const removeWaitingSave = ({ saveDir }: Pick<SavePlace, 'saveDir'>, owner: string): void =>
  rmSync(folderOf(saveDir, owner), { recursive: true, force: true });

/** A damaged one stays beside its place, where nobody looks for it again. */
export const setWaitingSaveAside = ({ saveDir }: Pick<SavePlace, 'saveDir'>, owner: string, now: number): void => {
  for (const name of SAVE_NAMES) {
    const file = fileOf(saveDir, owner, name);
    if (existsSync(file)) moveFile(file, asidePath(file, 'damaged', now));
    forgetLostRows(dbPathOf(saveDir, owner, name));
  }
};
