/** Where the simulator backend listens. */
import { lstatSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onceFree } from '../../desktop/system/onceFree.ts';

export interface BackendPlace {
  readonly port: number;
  /** The project's own backend listens to nobody without it. */
  readonly key?: string;
}

export const USUAL_PORT = 8790;

/** The installed backend writes its port into a file whenever it starts. Null when none can be read there. */
export const readWrittenPort = (): number | null => {
  try {
    const file = portFile();
    const port = isOwn(file) ? Number.parseInt(readFileSync(file, 'utf8'), 10) : 0;
    return port > 0 && port < 65_536 ? port : null;
  } catch {
    // Just being written, for one. The next attempt to connect reads it again.
    return null;
  }
};

/** Before a backend starts: by now anybody may listen at the port that the last one had. */
export const forgetWrittenPort = (): void => {
  const file = portFile();
  if (isOwn(file)) onceFree(() => rmSync(file));
};

const portFile = (): string => path.join(tmpdir(), 'wingloom.port');

/** The folder may be open to everybody: another user could pass himself off as the simulator. Windows has one for each. */
const isOwn = (file: string): boolean => {
  const found = lstatSync(file, { throwIfNoEntry: false });
  return found?.isFile() === true && (!process.getuid || found.uid === process.getuid());
};
