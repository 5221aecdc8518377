/** What was read of the installed aircraft, kept for the next start. */
import { randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { fieldsOf, isNumber } from '../../save/untypedFields.ts';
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

const isText = (value: unknown): value is string => typeof value === 'string';
const isListOf =
  <Item>(isItem: (item: unknown) => item is Item) =>
  (value: unknown): value is readonly Item[] =>
    Array.isArray(value) && value.every(isItem);

const isConfig = (value: unknown): boolean =>
  typeof value === 'object' &&
  value !== null &&
  Object.values(value).every((section) => typeof section === 'object' && Object.values(fieldsOf(section)).every(isText));

const isIndexedFile = (value: unknown): value is IndexedFile => {
  const { path: place, vfs, size, mtime, data } = fieldsOf(value);
  return [place, vfs].every(isText) && [size, mtime].every(isNumber) && isConfig(data);
};

const isIndexedPackage = (value: unknown): value is IndexedPackage => {
  const { path: place, real, paths, files } = fieldsOf(value);
  return [place, real].every(isText) && isListOf(isText)(paths) && isListOf(isIndexedFile)(files);
};

/** An empty one when anything is wrong with it: everything is then read anew. */
export const readCache = async (file: string): Promise<AircraftIndexCache> => {
  try {
    if ((await stat(file)).size > LARGE_FILE_BYTES) return emptyCache;
    const { version, packages, misses } = fieldsOf(JSON.parse(await readFile(file, 'utf8')));
    return version === 1 && isListOf(isIndexedPackage)(packages) && isListOf(isText)(misses)
      ? { version, packages, misses }
      : emptyCache;
  } catch {
    return emptyCache;
  }
};

export const writeAircraftIndex = async (file: string, cache: AircraftIndexCache): Promise<void> => {
  const unfinished = `${file}.${randomUUID()}.tmp`;
  await mkdir(path.dirname(file), { recursive: true });
  try {
    await writeFile(unfinished, JSON.stringify({ ...cache, misses: cache.misses.slice(-MAX_MISSES) }), { flag: 'wx' });
    await rename(unfinished, file);
  } catch (error) {
    // What counts is the first failure.
    await rm(unfinished, { force: true }).catch(() => undefined);
    throw error;
  }
};
