/** Keeps the data of the installed aircraft on disk, so that the next start of the game reads only changed files again. */
import { randomUUID } from 'node:crypto';
import { mkdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { moveFile } from '../../../desktop/system/retryWhileInUse.ts';
import {
  listOf,
  number,
  oneOf,
  parseAndCheckJson,
  recordOf,
  shapeWithFields,
  text,
  trueOrFalse,
  withDefault,
} from '../../../rules/valueShapes.ts';
import type { AircraftConfigFile } from './linksFromLiveriesToAircraft.ts';

export interface CachedAircraftConfigFile extends AircraftConfigFile {
  readonly size: number;
  /** When the file was last changed, in milliseconds. */
  readonly mtime: number;
}

export interface CachedAddOn {
  readonly path: string;
  /** The path with all links resolved. */
  readonly real: string;
  /**
   * The size of `manifest.json`, and the time of its last change. While this and `layoutStamp` stay the same, the add-on still
   * has the same list of files.
   */
  readonly manifestStamp: string;
  readonly layoutStamp: string;
  readonly paths: readonly string[];
  readonly files: readonly CachedAircraftConfigFile[];
  /** False when the add-on couldn't be read at the last scan. */
  readonly available: boolean;
}

export interface AircraftIndexCache {
  readonly version: 1;
  readonly packages: readonly CachedAddOn[];
  /** The game doesn't use this field, but keeps it in the cache file. */
  readonly misses: readonly string[];
}

export const EMPTY_AIRCRAFT_INDEX_CACHE: AircraftIndexCache = { version: 1, packages: [], misses: [] };

export const LARGE_FILE_BYTES = 32_000_000;
const MAX_MISSES = 500;

const file = shapeWithFields<CachedAircraftConfigFile>({
  path: text,
  vfs: text,
  size: number,
  mtime: number,
  data: recordOf(recordOf(text)),
});
const indexedPackage = shapeWithFields<CachedAddOn>({
  path: text,
  real: text,
  manifestStamp: withDefault(text, ''),
  layoutStamp: withDefault(text, ''),
  paths: listOf(text),
  files: listOf(file),
  available: withDefault(trueOrFalse, false),
});
const storedCache = shapeWithFields<AircraftIndexCache>({
  version: oneOf(1),
  packages: listOf(indexedPackage),
  misses: listOf(text),
});

/** Returns an empty cache when the stored one is missing or damaged, so that all aircraft are read again. */
export const readCache = async (place: string): Promise<AircraftIndexCache> => {
  try {
    if ((await stat(place)).size > LARGE_FILE_BYTES) return EMPTY_AIRCRAFT_INDEX_CACHE;
    return parseAndCheckJson(await readFile(place, 'utf8'), storedCache) ?? EMPTY_AIRCRAFT_INDEX_CACHE;
  } catch {
    return EMPTY_AIRCRAFT_INDEX_CACHE;
  }
};

export const writeAircraftIndex = async (file: string, cache: AircraftIndexCache): Promise<void> => {
  const unfinished = `${file}.${randomUUID()}.tmp`;
  await mkdir(path.dirname(file), { recursive: true });
  try {
    await writeFile(unfinished, JSON.stringify({ ...cache, misses: cache.misses.slice(-MAX_MISSES) }), { flag: 'wx' });
    moveFile(unfinished, file);
  } catch (error) {
    // If `rm` fails, too, its error is ignored, so that the caller gets the error from writing the cache.
    await rm(unfinished, { force: true, maxRetries: 10 }).catch(() => undefined);
    throw error;
  }
};
