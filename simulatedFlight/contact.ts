/**
 * How the player's own programs find the running backend. Its address holds the key without which it takes no orders, so
 * it lies where nobody else can read.
 */
import { chmodSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

interface Contact {
  /** The process id of the game that runs the backend. */
  readonly game: number;
  /** Such as "http://127.0.0.1:8790/#key". */
  readonly address: string;
}

/** The backend's, in the home of a player. */
export const ownFolder = (home: string = homedir()): string => path.join(home, '.wingloom', 'simulator');

const fileIn = (folder: string): string => path.join(folder, 'contact');

/** Null when none has run yet. */
export const readContact = (home?: string): Contact | null => {
  try {
    const [game, address = ''] = readFileSync(fileIn(ownFolder(home)), 'utf8').split(' ');
    return URL.canParse(address) ? { game: Number(game), address } : null;
  } catch {
    // Whoever looks for a backend says that none runs.
    return null;
  }
};

/** Fails, and writes nothing, in a folder that others may look into. */
export const writeContact = ({ game, address }: Contact): void => {
  const folder = ownFolder();
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  chmodSync(folder, 0o700);
  writeFileSync(fileIn(folder), `${game} ${address}`, { mode: 0o600 });
};
