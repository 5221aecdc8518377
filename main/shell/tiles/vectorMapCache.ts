/** Keeps the vector map's tiles, styles and fonts on disk for a week, even if their server allows less. */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { SchemeHandler } from '../../../desktop/desktop.ts';
import { stadiaUpstreamUrl } from '../../../rules/tileAddress.ts';
import { createConcurrentCallDeduplicator } from '../../serverLink/concurrentCallDeduplicator.ts';
import { withTileCacheFileLock } from './fileLock.ts';
import { type FetchTile, readReplyForPage } from './tileDownload.ts';
import { deleteTile, isFresh, isTileFromHosts, readTileMeta, storeTile, tileCacheRelativePath } from './tileFiles.ts';

const MAP_CACHE_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

export interface VectorMapCacheOptions {
  readonly cacheFolder: string;
  readonly vectorTileHost: string;
  readonly upstreamFetch: FetchTile;
  readonly now?: () => number;
  readonly log?: (line: string) => void;
}

/** Returns a new response at each call, since the body of a response can be read only once. */
type MakeResponse = () => Response;

const tileResponse =
  (bytes: Uint8Array<ArrayBuffer>, contentType: string): MakeResponse =>
  () =>
    new Response(bytes, { headers: { 'Content-Type': contentType, 'Content-Length': String(bytes.length) } });

export const createOpenFreeMapCache = (options: VectorMapCacheOptions): SchemeHandler => {
  const { cacheFolder, vectorTileHost, upstreamFetch, now = Date.now, log = console.log } = options;
  const loads = createConcurrentCallDeduplicator();

  const load = async (url: URL): Promise<MakeResponse> => {
    const cachePath = tileCacheRelativePath(url, vectorTileHost);
    const dataPath = join(cacheFolder, cachePath);
    const kept = await withTileCacheFileLock(dataPath, () => takeKept(dataPath, now()));
    log(`[tile-cache] ${kept ? 'HIT' : 'MISS'} ${cachePath}`);
    if (kept) return kept;

    const reply = await readReplyForPage(await upstreamFetch(stadiaUpstreamUrl(url), { cache: 'no-store' }));
    if (!reply.ok) return reply.forPage;
    const contentType = reply.headers.get('Content-Type') ?? 'application/octet-stream';
    const storedAtMs = now();
    const meta = { storedAtMs, expiresAtMs: storedAtMs + MAP_CACHE_MAX_AGE_MS, contentType };
    await withTileCacheFileLock(dataPath, () => storeTile(dataPath, reply.bytes, meta));
    return tileResponse(reply.bytes, contentType);
  };

  return async (request) => {
    const url = new URL(request.url);
    if (!isTileFromHosts([vectorTileHost], url)) return new Response(null, { status: 400 });
    const makeResponse = await loads.run(url.href, () => load(url));
    return makeResponse();
  };
};

/** Returns the stored tile if it is still fresh, and otherwise deletes it. */
const takeKept = async (dataPath: string, now: number): Promise<MakeResponse | null> => {
  try {
    const { storedAtMs, contentType } = await readTileMeta(dataPath);
    const fresh = typeof storedAtMs === 'number' && isFresh(storedAtMs + MAP_CACHE_MAX_AGE_MS, now);
    if (fresh && typeof contentType === 'string') return tileResponse(await readFile(dataPath), contentType);
  } catch {
    // If the tile was never stored, or is damaged, it is downloaded.
  }
  await deleteTile(dataPath);
  return null;
};
