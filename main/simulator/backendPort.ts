/** Where the simulator backend listens. */
import { lstatSync, readFileSync, type Stats } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

export interface BackendPlace {
  readonly port: number;
  /** The project's own backend listens to nobody without it. */
  readonly key?: string;
}

const usualPort = 8790;

/** A backend that this program didn't start itself writes its port into a file whenever it starts. */
export const getBackendPort = (): number => {
  const port = Number.parseInt(readPortFile(), 10);
  return port > 0 && port < 65_536 ? port : usualPort;
};

const readPortFile = (): string => {
  const file = path.join(tmpdir(), 'wingloom.port');
  try {
    return isOwn(lstatSync(file)) ? readFileSync(file, 'utf8') : '';
  } catch {
    // Most often the backend hasn't started yet. The next attempt to connect reads it again.
    return '';
  }
};

/** The folder may be open to everybody: another user could pass himself off as the simulator. Windows has one for each. */
const isOwn = (file: Stats): boolean => file.isFile() && (!process.getuid || file.uid === process.getuid());
