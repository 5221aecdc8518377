/**
 * Keeps a player's save while another player uses this computer, until the first player signs in again. The save may hold changes
 * that exist nowhere else, because a backup is possible only while the server can be reached.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { deleteNoteOfLostRows, readTablesWithLostRows, rememberTablesWithLostRows } from './restoreRowsLostByDamage.ts';
import type { SaveCipher } from './saveCipher.ts';
import { packagePathOf, SAVE_NAMES, type SaveName, unusedPathBeside } from './saveFiles.ts';
import { writeWalIntoDatabase } from './walFile.ts';

interface SavePlace {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
}

interface SaveForOwner {
  /** The unencrypted game state. It is empty when its file is missing. */
  readonly gameState: Buffer;
  /** The unencrypted flight log. Null when its file is missing. */
  readonly flightLog: Buffer | null;
  /** The tables that have lost rows by damage. The owner's copy on the game server may still have these rows. */
  readonly lostRows: Readonly<Record<SaveName, readonly string[]>>;
  /** False when a file is damaged. What is left of it can still be read. */
  readonly isIntact: boolean;
}

/**
 * Returns the folder for the save of `owner`, such as "account:7". The colon is replaced, because Windows allows none in file
 * names.
 */
const folderOf = (saveDir: string, owner: string): string => path.join(saveDir, 'waiting', owner.replace(':', '-'));

const dbPathOf = (saveDir: string, owner: string, name: SaveName): string => path.join(folderOf(saveDir, owner), name);
const fileOf = (...save: Parameters<typeof dbPathOf>): string => packagePathOf(dbPathOf(...save));

/**
 * Keeps a copy of the current save for its owner. Throws when that fails, and the save therefore must not be replaced. No
 * connection may have the save open.
 */
export const keepSaveForOwner = ({ saveDir, cipher }: SavePlace, owner: string): void => {
  mkdirSync(folderOf(saveDir, owner), { recursive: true });
  for (const name of SAVE_NAMES) {
    const dbPath = path.join(saveDir, name);
    const log = writeWalIntoDatabase(dbPath);
    if (!log.ok) throw new Error(log.reason);
    rememberTablesWithLostRows(dbPathOf(saveDir, owner, name), readTablesWithLostRows(dbPath));
    cipher.encryptFile(dbPath, fileOf(saveDir, owner, name));
  }
};

export const readSaveForOwner = ({ saveDir, cipher }: SavePlace, owner: string): SaveForOwner | null => {
  if (!SAVE_NAMES.some((name) => existsSync(fileOf(saveDir, owner, name)))) return null;
  const unseal = (name: SaveName) => {
    const file = fileOf(saveDir, owner, name);
    return existsSync(file) ? cipher.unseal(readFileSync(file), `the waiting ${name}`) : null;
  };
  const readLost = (name: SaveName) => readTablesWithLostRows(dbPathOf(saveDir, owner, name));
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

/** To be called once the owner has the save back, or has given up their game. */
export const deleteSaveKeptForOwner = ({ saveDir }: Pick<SavePlace, 'saveDir'>, owner: string): void =>
  rmSync(folderOf(saveDir, owner), { recursive: true, force: true });

/** Renames a damaged save, so that it stays on the disk but isn't found again. */
export const setDamagedSaveAside = ({ saveDir }: Pick<SavePlace, 'saveDir'>, owner: string, now: number): void => {
  for (const name of SAVE_NAMES) {
    const file = fileOf(saveDir, owner, name);
    if (existsSync(file)) moveFile(file, unusedPathBeside(file, 'damaged', now));
    deleteNoteOfLostRows(dbPathOf(saveDir, owner, name));
  }
};
