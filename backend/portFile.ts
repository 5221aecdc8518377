/** The file through which others find the running backend. */
import { readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

const fileIn = (folder: string): string => path.join(folder, 'wingloom.port');

export const readPort = (folder: string = tmpdir()): number | null => {
  try {
    return Number.parseInt(readFileSync(fileIn(folder), 'utf8'), 10) || null;
  } catch (error) {
    if (Object(error).code === 'ENOENT') return null;
    throw error;
  }
};

/** It stays when the backend ends: without it the game would try the usual port, where another player's may listen. */
export const writePort = (port: number, folder: string = tmpdir()): void => writeFileSync(fileIn(folder), String(port));
