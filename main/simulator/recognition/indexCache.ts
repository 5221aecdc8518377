/** What was read of the installed aircraft, kept for the next start. */
import { randomUUID } from 'node:crypto';
import { mkdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { moveFile } from '../../../desktop/system/onceFree.ts';
import { fields, flag, listOf, number, oneOf, or, readStored, recordOf, text } from '../../../rules/shapes.ts';
import type { ConfigFile } from './aircraftGraph.ts';

export interface IndexedFile extends ConfigFile {
  readonly size: number;
  /** Milliseconds, as the file system reports them. */
  readonly mtime: number;
}

export interface IndexedPackage {
  readonly path: string;
  /** With links followed. */
  readonly real: string;
  /** Size and time of its two lists: unchanged, the package is taken as it was. */
  readonly manifestStamp: string;
  readonly layoutStamp: string;
  readonly paths: readonly string[];
  readonly files: readonly IndexedFile[];
  /** False: it couldn't be read this time. */
  readonly available: boolean;
}

export interface AircraftIndexCache {
  readonly version: 1;
  readonly packages: readonly IndexedPackage[];
  /** Only carried along. */
  readonly misses: readonly string[];
}

export const emptyCache: AircraftIndexCache = { version: 1, packages: [], misses: [] };

export const LARGE_FILE_BYTES = 32_000_000;
const MAX_MISSES = 500;

const file = fields<IndexedFile>({ path: text, vfs: text, size: number, mtime: number, data: recordOf(recordOf(text)) });
const indexedPackage = fields<IndexedPackage>({
  path: text,
  real: text,
  manifestStamp: or(text, ''),
  layoutStamp: or(text, ''),
  paths: listOf(text),
  files: listOf(file),
  available: or(flag, false),
});
const storedCache = fields<AircraftIndexCache>({
  version: oneOf(1),
  packages: listOf(indexedPackage),
  misses: listOf(text),
});

/** An empty one when anything is wrong with it: everything is then read anew. */
export const readCache = async (place: string): Promise<AircraftIndexCache> => {
  try {
    if ((await stat(place)).size > LARGE_FILE_BYTES) return emptyCache;
    return readStored(await readFile(place, 'utf8'), storedCache) ?? emptyCache;
  } catch {
    return emptyCache;
  }
};

export const writeAircraftIndex = async (file: string, cache: AircraftIndexCache): Promise<void> => {
  const unfinished = `${file}.${randomUUID()}.tmp`;
  await mkdir(path.dirname(file), { recursive: true });
  try {
    await writeFile(unfinished, JSON.stringify({ ...cache, misses: cache.misses.slice(-MAX_MISSES) }), { flag: 'wx' });
    moveFile(unfinished, file);
  } catch (error) {
    // What counts is the first failure.
    await rm(unfinished, { force: true, maxRetries: 10 }).catch(() => undefined);
    throw error;
  }
};
