/** Serves the map's tiles to the window, through the cache on disk. */
import { join } from 'node:path';
import type { SchemeHandler } from '../../../desktop/desktop.ts';
import { stadiaUpstreamUrl } from '../../../rules/tileAddress.ts';
import { type ServeFile, withContentLength } from '../interfaceFileResponses.ts';
import { withTileCacheFileLock } from './fileLock.ts';
import { readReplyForPage } from './tileDownload.ts';
import { isFreshTile, isTileFromHosts, storeTile, tileCacheRelativePath } from './tileFiles.ts';
import { createOpenFreeMapCache, type VectorMapCacheOptions } from './vectorMapCache.ts';

const DEFAULT_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

interface TileSchemeOptions extends VectorMapCacheOptions {
  readonly terrainTileHost: string;
  readonly fileResponse: ServeFile;
}

export const createTileHandler = (options: TileSchemeOptions): SchemeHandler => {
  const vectorTiles = createOpenFreeMapCache(options);
  const otherTiles = createGeneralTileCache(options);
  return (request) => (new URL(request.url).hostname === options.vectorTileHost ? vectorTiles(request) : otherTiles(request));
};

/** Serves the terrain layer's tiles. They are kept on disk for as long as their server says, or for a week if it says nothing. */
const createGeneralTileCache = (options: TileSchemeOptions): SchemeHandler => {
  const {
    cacheFolder,
    vectorTileHost,
    terrainTileHost,
    upstreamFetch,
    fileResponse,
    now = Date.now,
    log = console.log,
  } = options;
  // Only the hosts of the map are allowed, so that the page can't make the main process ask any other server.
  const hosts = ['a', 'b', 'c'].map((subdomain) => `${subdomain}.${terrainTileHost}`);

  return async (request) => {
    const url = new URL(request.url);
    if (!isTileFromHosts(hosts, url)) return new Response(null, { status: 400 });
    const cachePath = tileCacheRelativePath(url, vectorTileHost);
    const dataPath = join(cacheFolder, cachePath);
    const kept = await withTileCacheFileLock(dataPath, async () => {
      if (!(await isFreshTile(dataPath, now()))) return null;
      // The file is read completely before the lock is released, because it might change after that.
      const { forPage, bytes } = await readReplyForPage(await fileResponse(dataPath, request));
      return withContentLength(forPage(), bytes.length);
    });
    log(`[tile-cache] ${kept ? 'HIT' : 'MISS'} ${cachePath}`);
    if (kept) return kept;

    const reply = await readReplyForPage(await upstreamFetch(stadiaUpstreamUrl(url)));
    if (reply.ok) {
      const expiresAtMs = computeExpiresAtMs(reply.headers.get('Cache-Control'), now());
      await withTileCacheFileLock(dataPath, () => storeTile(dataPath, reply.bytes, { expiresAtMs }));
    }
    return reply.forPage();
  };
};

const parseMaxAgeMs = (cacheControl: string | null): number | null => {
  const seconds = /max-age=(\d+)/i.exec(cacheControl ?? '')?.[1];
  return seconds === undefined ? null : Number(seconds) * 1000;
};

const computeExpiresAtMs = (cacheControl: string | null, fetchedAtMs: number): number =>
  fetchedAtMs + (parseMaxAgeMs(cacheControl) ?? DEFAULT_MAX_AGE_MS);
