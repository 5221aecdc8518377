/** Stores map tiles on disk. Each tile has two files: one with its bytes, and one that says how long it is fresh. */
import { mkdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';

export const TILE_META_SUFFIX = '.meta.json';

interface TileCacheMeta {
  readonly expiresAtMs: number;
  /** `storedAtMs` and `contentType` are stored for vector tiles only. */
  readonly storedAtMs?: number;
  readonly contentType?: string;
}

/** Whether the address belongs to one of these hosts, and its path can't lead out of the host's folder on disk. */
export const isTileFromHosts = (hosts: readonly string[], url: URL): boolean =>
  // `host` includes the port, so an address with a port doesn't match any of `hosts`.
  hosts.includes(url.host) && url.username === '' && url.password === '' && !/%2f|%5c|%00|\\/i.test(url.pathname);

/** Returns the tile's path within the cache folder, where each host has a folder of its own. */
export const tileCacheRelativePath = (url: URL, vectorTileHost: string): string => {
  const path = `${url.host}/${url.pathname.replace(/^\/+/, '')}`;
  if (url.host !== vectorTileHost) return path;
  return `${path}${url.search && `.${Buffer.from(url.search).toString('hex')}`}.data`;
};

export const isFresh = (expiresAtMs: number, now: number): boolean => now < expiresAtMs;

/** Throws when the tile's `.meta.json` file is missing or damaged. */
export const readTileMeta = async (dataPath: string): Promise<{ readonly [K in keyof TileCacheMeta]?: unknown }> =>
  JSON.parse(await readFile(dataPath + TILE_META_SUFFIX, 'utf8'));

/** Whether the tile can be used without asking its server. False when one of its two files is missing or damaged. */
export const isFreshTile = async (dataPath: string, now: number): Promise<boolean> => {
  try {
    const { expiresAtMs } = await readTileMeta(dataPath);
    return Number.isFinite(expiresAtMs) && isFresh(Number(expiresAtMs), now) && (await stat(dataPath)).isFile();
  } catch {
    return false;
  }
};

/** To be called within `withTileCacheFileLock`. A tile that can't be written is downloaded again next time. */
export const storeTile = async (dataPath: string, bytes: Uint8Array, meta: TileCacheMeta): Promise<void> => {
  try {
    await mkdir(dirname(dataPath), { recursive: true });
    await writeFile(dataPath, bytes);
    await writeFile(dataPath + TILE_META_SUFFIX, JSON.stringify(meta));
  } catch {
    await deleteTile(dataPath);
  }
};

/** Deletes the tile's two files. A file that can't be deleted stays until the next sweep. */
export const deleteTile = async (dataPath: string): Promise<void> => {
  await Promise.allSettled([rm(dataPath, { force: true }), rm(dataPath + TILE_META_SUFFIX, { force: true })]);
};
