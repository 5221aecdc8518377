/** Finds the port at which the simulator backend listens. */
import { lstatSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { retryWhileInUse } from '../../desktop/system/retryWhileInUse.ts';

export interface BackendAddress {
  readonly port: number;
  /** The key for the simulated backend, which runs from the project's sources. An installed game's backend needs no key. */
  readonly key?: string;
}

export const USUAL_PORT = 8790;

/** Reads the port from the file that an installed game's backend writes whenever it starts. Returns null when that fails. */
export const readPortFile = (): number | null => {
  try {
    const file = portFile();
    const port = isOwn(file) ? Number.parseInt(readFileSync(file, 'utf8'), 10) : 0;
    return port > 0 && port < 65_536 ? port : null;
  } catch {
    // The backend might be writing the file at this moment. The next attempt to connect reads the file again.
    return null;
  }
};

/** Deletes the old port file before a backend starts, because another program might use the old port by now. */
export const deletePortFile = (): void => {
  const file = portFile();
  if (isOwn(file)) retryWhileInUse(() => rmSync(file));
};

const portFile = (): string => path.join(tmpdir(), 'wingloom.port');

/**
 * Whether the file belongs to this user. If not, another user might be posing as the simulator: outside Windows, all users share
 * the folder for temporary files.
 */
const isOwn = (file: string): boolean => {
  const found = lstatSync(file, { throwIfNoEntry: false });
  return found?.isFile() === true && (!process.getuid || found.uid === process.getuid());
};
