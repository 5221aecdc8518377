/**
 * Stores the address of the running backend, so that other programs of the player, such as `npm run fly`, can find it. The
 * address contains the backend's key, so other users must not be able to read the file.
 */
import { chmodSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

interface RunningBackend {
  /** The process id of the game that runs the backend. */
  readonly game: number;
  /** Such as "http://127.0.0.1:8790/#key". */
  readonly address: string;
}

/** Returns the backend's folder in the player's home folder. */
export const getBackendFolder = (home: string = homedir()): string => path.join(home, '.wingloom', 'simulator');

const fileIn = (folder: string): string => path.join(folder, 'contact');

/** Reads the file that the last backend has written. Returns null when no backend has run yet. */
export const readBackendAddressFile = (home?: string): RunningBackend | null => {
  try {
    const [game, address = ''] = readFileSync(fileIn(getBackendFolder(home)), 'utf8').split(' ');
    return URL.canParse(address) ? { game: Number(game), address } : null;
  } catch {
    // If the file is missing, no backend has run yet. The caller tells the player so.
    return null;
  }
};

/** Stores the backend's address. Throws, and writes nothing, if the folder can't be made unreadable for other users. */
export const writeBackendAddressFile = ({ game, address }: RunningBackend): void => {
  const folder = getBackendFolder();
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  chmodSync(folder, 0o700);
  writeFileSync(fileIn(folder), `${game} ${address}`, { mode: 0o600 });
};
