/** The file through which others find the running backend. */
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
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

/** Gives back what takes it away again, unless a later backend has written its own. */
export const writePort = (port: number, folder: string = tmpdir()): (() => void) => {
  writeFileSync(fileIn(folder), String(port));
  return () => {
    if (readPort(folder) === port) rmSync(fileIn(folder), { force: true });
  };
};
