/** Deletes outdated map tiles from the disk. */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { withTileCacheFileLock } from './fileLock.ts';
import { deleteTile, isFreshTile, TILE_META_SUFFIX } from './tileFiles.ts';

const SWEEP_INTERVAL_MS = 24 * 60 * 60 * 1000;

/** Deletes tiles that are no longer fresh, and those that lack one of their two files. */
export const sweepExpiredTileCache = async (cacheFolder: string, now = Date.now(), log = console.log): Promise<void> => {
  let deleted = 0;
  for (const dataPath of await listTiles(cacheFolder)) {
    await withTileCacheFileLock(dataPath, async () => {
      if (await isFreshTile(dataPath, now)) return;
      await deleteTile(dataPath);
      deleted++;
    });
  }
  if (deleted > 0) log(`[tile-cache] 스윕: 만료/불완전 ${deleted}개 삭제`);
};

/** Deletes outdated tiles now, and then once a day. */
export const startTileCacheSweeps = (cacheFolder: string): void => {
  void sweepExpiredTileCache(cacheFolder);
  setInterval(() => void sweepExpiredTileCache(cacheFolder), SWEEP_INTERVAL_MS).unref();
};

/** Returns the path of each tile's data file, even if only its `.meta.json` is there. */
const listTiles = async (cacheFolder: string): Promise<Set<string>> => {
  // Before the first tile is stored, the folder doesn't exist.
  const entries = await readdir(cacheFolder, { recursive: true, withFileTypes: true }).catch(() => []);
  const files = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name));
  return new Set(files.map((file) => (file.endsWith(TILE_META_SUFFIX) ? file.slice(0, -TILE_META_SUFFIX.length) : file)));
};
