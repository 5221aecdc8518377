/** Map tiles on disk: each is a file with the tile's bytes and, beside it, one that says how long it is fresh. */
import { mkdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';

export const TILE_META_SUFFIX = '.meta.json';

interface TileCacheMeta {
  readonly expiresAtMs: number;
  /** This and the media type are kept for vector tiles only. */
  readonly storedAtMs?: number;
  readonly contentType?: string;
}

/** True when the address names a tile of these hosts whose file stays in its host's folder. */
export const isTileOf = (hosts: readonly string[], url: URL): boolean =>
  // `host` holds the port too, so an address with a port names no known host.
  hosts.includes(url.host) && url.username === '' && url.password === '' && !/%2f|%5c|%00|\\/i.test(url.pathname);

/** Below the cache folder, a folder for each host. */
export const tileCacheRelativePath = (url: URL, vectorTileHost: string): string => {
  const path = `${url.host}/${url.pathname.replace(/^\/+/, '')}`;
  if (url.host !== vectorTileHost) return path;
  return `${path}${url.search && `.${Buffer.from(url.search).toString('hex')}`}.data`;
};

export const isFresh = (expiresAtMs: number, now: number): boolean => now < expiresAtMs;

/** Fails when there is none, or none that can be read. */
export const readTileMeta = async (dataPath: string): Promise<{ readonly [K in keyof TileCacheMeta]?: unknown }> =>
  JSON.parse(await readFile(dataPath + TILE_META_SUFFIX, 'utf8'));

/** False as well for a tile of which a file is missing or can't be read. */
export const isFreshTile = async (dataPath: string, now: number): Promise<boolean> => {
  try {
    const { expiresAtMs } = await readTileMeta(dataPath);
    return Number.isFinite(expiresAtMs) && isFresh(Number(expiresAtMs), now) && (await stat(dataPath)).isFile();
  } catch {
    return false;
  }
};

/** A tile that can't be written is fetched again next time. Call it with the file's lock held. */
export const storeTile = async (dataPath: string, bytes: Uint8Array, meta: TileCacheMeta): Promise<void> => {
  try {
    await mkdir(dirname(dataPath), { recursive: true });
    await writeFile(dataPath, bytes);
    await writeFile(dataPath + TILE_META_SUFFIX, JSON.stringify(meta));
  } catch {
    await deleteTile(dataPath);
  }
};

/** What can't be deleted stays until the next sweep. */
export const deleteTile = async (dataPath: string): Promise<void> => {
  await Promise.allSettled([rm(dataPath, { force: true }), rm(dataPath + TILE_META_SUFFIX, { force: true })]);
};
