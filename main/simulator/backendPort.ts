/** Where the simulator backend listens. It writes its port into a file whenever it starts. */
import { readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

const usualPort = 8790;

export const getBackendPort = (): number => {
  const port = Number.parseInt(readPortFile(), 10);
  return port > 0 && port < 65_536 ? port : usualPort;
};

const readPortFile = (): string => {
  try {
    return readFileSync(path.join(tmpdir(), 'wingloom.port'), 'utf8');
  } catch {
    // Most often the backend hasn't started yet. The next attempt to connect reads it again.
    return '';
  }
};
