import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join, sep } from 'node:path';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { serveFile } from '../../../desktop/system/serveFile.ts';
import { sweepExpiredTileCache } from './deleteExpiredTiles.ts';
import { createTileHandler } from './serveMapTiles.ts';
import type { FetchTile } from './tileDownload.ts';

const HOUR = 3_600_000;
const WEEK = 7 * 24 * HOUR;
const vector = 'stadia-tile://vector.example';
const terrain = 'stadia-tile://a.terrain.example';

let cacheFolder: string;
let now: number;
let log: string[];

beforeEach(async () => {
  cacheFolder = await mkdtemp(join(tmpdir(), 'tiles-'));
  now = 1_800_000_000_000;
  log = [];
});
afterEach(() => rm(cacheFolder, { recursive: true }));

const open = (answer: (url: string) => Response | Promise<Response> = (url) => new Response(`tile ${url}`)) => {
  const upstreamFetch = vi.fn<FetchTile>(async (url) => answer(url));
  const handle = createTileHandler({
    cacheFolder,
    vectorTileHost: 'vector.example',
    terrainTileHost: 'terrain.example',
    upstreamFetch,
    fileResponse: serveFile,
    now: () => now,
    log: (line) => log.push(line),
  });
  const read = async (url: string) => (await handle(new Request(url))).text();
  return { upstreamFetch, handle, read };
};
const sweep = () => sweepExpiredTileCache(cacheFolder, now, (line) => log.push(line));
const filesOnDisk = async () => {
  const entries = await readdir(cacheFolder, { recursive: true, withFileTypes: true });
  return entries
    .filter((entry) => entry.isFile())
    .map((entry) =>
      join(entry.parentPath, entry.name)
        .slice(cacheFolder.length + 1)
        .replaceAll(sep, '/'),
    )
    .sort();
};

test('a vector tile is downloaded at most once a week, and comes from the disk in between', async () => {
  const { handle, upstreamFetch } = open(
    () => new Response('tile', { headers: { 'Content-Type': 'application/x-protobuf', 'Cache-Control': 'max-age=1' } }),
  );
  for (const [later, fetches] of [
    [0, 1],
    [WEEK - HOUR, 1],
    [WEEK, 2],
  ] as const) {
    now = 1_800_000_000_000 + later;
    const response = await handle(new Request(`${vector}/planet/14/1/2.pbf`));
    expect(Object.fromEntries(response.headers)).toEqual({ 'content-type': 'application/x-protobuf', 'content-length': '4' });
    expect(await response.text()).toBe('tile');
    expect(upstreamFetch).toHaveBeenCalledTimes(fetches);
  }
  expect(upstreamFetch).toHaveBeenCalledWith('https://vector.example/planet/14/1/2.pbf', { cache: 'no-store' });
  const path = 'vector.example/planet/14/1/2.pbf.data';
  expect(log).toEqual([`[tile-cache] MISS ${path}`, `[tile-cache] HIT ${path}`, `[tile-cache] MISS ${path}`]);
  expect(JSON.parse(await readFile(join(cacheFolder, `${path}.meta.json`), 'utf8'))).toEqual({
    storedAtMs: now,
    expiresAtMs: now + WEEK,
    contentType: 'application/x-protobuf',
  });
});

test.each([
  '{',
  'null',
  '{"contentType":"a/b"}',
  '{"storedAtMs":"1800000000000","contentType":"a/b"}',
  '{"storedAtMs":1800000000000}',
])('a vector tile is downloaded again if its `.meta.json` file is invalid (content: %s)', async (meta) => {
  const { read, upstreamFetch } = open();
  await read(`${vector}/planet`);
  await writeFile(join(cacheFolder, 'vector.example/planet.data.meta.json'), meta);
  expect(await read(`${vector}/planet`)).toBe('tile https://vector.example/planet');
  expect(upstreamFetch).toHaveBeenCalledTimes(2);
});

test('requests for the same vector tile share one download, and each gets the whole tile', async () => {
  const { read, upstreamFetch } = open();
  const url = `${vector}/planet/1/1/1.pbf`;
  expect(await Promise.all([read(url), read(url), read(url)])).toEqual(
    Array(3).fill('tile https://vector.example/planet/1/1/1.pbf'),
  );
  expect(upstreamFetch).toHaveBeenCalledTimes(1);
});

test('tiles of different hosts are stored in separate files', async () => {
  const { read } = open();
  for (const url of [`${vector}/1.png`, `${vector}/1.png?v=2`, `${terrain}/1.png`, 'stadia-tile://b.terrain.example/1.png']) {
    expect(await read(url)).toBe(`tile ${url.replace('stadia-tile', 'https')}`);
  }
  expect(await read(`${terrain}/1.png?v=2`)).toBe('tile https://a.terrain.example/1.png');
  expect((await filesOnDisk()).filter((file) => !file.endsWith('.meta.json'))).toEqual([
    'a.terrain.example/1.png',
    'b.terrain.example/1.png',
    'vector.example/1.png.3f763d32.data',
    'vector.example/1.png.data',
  ]);
});

test.each([
  ['max-age=60', 60_000],
  ['public, max-age=3600, immutable', HOUR],
  ['no-cache', WEEK],
  [null, WEEK],
])('a terrain tile with Cache-Control %s is fresh for %i ms', async (cacheControl, freshMs) => {
  const { read, upstreamFetch } = open(
    () => new Response('tile', { headers: cacheControl === null ? {} : { 'Cache-Control': cacheControl } }),
  );
  await read(`${terrain}/5/1/2.png`);
  now += freshMs - 1;
  expect(await read(`${terrain}/5/1/2.png`)).toBe('tile');
  expect(upstreamFetch).toHaveBeenCalledTimes(1);
  now += 1;
  await read(`${terrain}/5/1/2.png`);
  expect(upstreamFetch).toHaveBeenCalledTimes(2);
});

test.each([
  'stadia-tile://elsewhere.example/1.png',
  'stadia-tile://169.254.169.254/latest',
  'stadia-tile://terrain.example/1.png',
  `${vector}:8443/1.png`,
  `${terrain}:22/1.png`,
  `${vector}/..%2f..%2Fsave/game_state.db`,
  `${terrain}/..%5C..%5csave`,
  `${terrain}/..\\..\\save`,
  `${vector}/1.png%00`,
])('an invalid tile address is refused, and nothing is downloaded (address: %s)', async (url) => {
  const { handle, upstreamFetch } = open();
  const response = await handle(new Request(url));
  expect([response.status, await response.text()]).toEqual([400, '']);
  expect(upstreamFetch).not.toHaveBeenCalled();
});

test.each([vector, terrain])('a failed download from %s is reported to the page, and nothing is stored', async (host) => {
  const { handle, read, upstreamFetch } = open(
    () => new Response('slow down', { status: 429, statusText: 'Too Many', headers: { 'Clear-Site-Data': '"*"' } }),
  );
  const response = await handle(new Request(`${host}/1.png`));
  expect([response.status, response.statusText, await response.text()]).toEqual([429, 'Too Many', 'slow down']);
  // This header would delete the page's storage and its access to the main process.
  expect(response.headers.has('Clear-Site-Data')).toBe(false);
  upstreamFetch.mockRejectedValueOnce(new TypeError('fetch failed'));
  await expect(read(`${host}/1.png`)).rejects.toThrow('fetch failed');
  expect(await filesOnDisk()).toEqual([]);

  upstreamFetch.mockResolvedValueOnce(new Response('tile'));
  expect(await read(`${host}/1.png`)).toBe('tile');
});

test("a tile that can't be stored on disk still reaches the page", async () => {
  await writeFile(join(cacheFolder, 'vector.example'), 'a file where the folder should be');
  expect(await open().read(`${vector}/1.pbf`)).toBe('tile https://vector.example/1.pbf');
});

test('the clean-up deletes only tiles that have expired or lost one of their two files', async () => {
  const { read } = open(
    (url) => new Response('tile', { headers: { 'Cache-Control': url.endsWith('old.png') ? 'max-age=1' : '' } }),
  );
  for (const tile of ['old.png', 'new.png']) await read(`${terrain}/${tile}`);
  for (const tile of ['fresh', 'no-meta', 'no-data']) await read(`${vector}/${tile}`);
  log = [];
  await sweep();
  expect(log).toEqual([]);

  now += 1000;
  await rm(join(cacheFolder, 'vector.example/no-meta.data.meta.json'));
  await rm(join(cacheFolder, 'vector.example/no-data.data'));
  await sweep();

  expect(log).toEqual(['[tile-cache] 스윕: 만료/불완전 3개 삭제']);
  expect(await filesOnDisk()).toEqual([
    'a.terrain.example/new.png',
    'a.terrain.example/new.png.meta.json',
    'vector.example/fresh.data',
    'vector.example/fresh.data.meta.json',
  ]);
  await sweepExpiredTileCache(join(cacheFolder, 'none yet'));
});

test('the page gets a tile uncompressed and without cookies', async () => {
  const server = createServer((_request, reply) => {
    const headers = { 'Content-Type': 'image/png', 'Content-Encoding': 'gzip', 'Set-Cookie': 'visitor=1', ETag: '"7"' };
    reply.writeHead(200, headers).end(gzipSync('tile'));
  });
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const { port } = server.address() as AddressInfo;
  const { handle } = open((url) => fetch(url.replace('https://a.terrain.example', `http://127.0.0.1:${port}`)));

  const response = await handle(new Request(`${terrain}/1.png`));
  server.close();

  expect(await response.text()).toBe('tile');
  expect(Object.fromEntries(response.headers)).toEqual({ 'content-type': 'image/png', etag: '"7"' });
});

test.each([vector, terrain])('an endless download of a tile from %s is cancelled', async (host) => {
  const cancel = vi.fn();
  const piece = new Uint8Array(1024 * 1024);
  // The tile ends after 200 MB, so that a missing limit fails the test instead of filling the memory.
  let left = 200;
  const pull = (body: ReadableStreamDefaultController) => (left-- > 0 ? body.enqueue(piece) : body.close());
  const { handle } = open(() => new Response(new ReadableStream({ pull, cancel })));
  const answer = handle(new Request(`${host}/1.png`)).then(({ status }) => status);
  await expect(answer).rejects.toThrow('TILE_TOO_LARGE');
  expect(cancel).toHaveBeenCalledOnce();
  expect(await filesOnDisk()).toEqual([]);
});

test.each([1, 2])('tiles stay whole when they are loaded and deleted at the same time (random seed %i)', async (seed) => {
  const random = seededRandom(seed);
  const pause = () => new Promise((resolve) => setTimeout(resolve, random() * 4));
  const tileOf = (url: string) => `${url} `.repeat(8_000);
  let fetching: string[] = [];
  const { read } = open(async (url) => {
    if (url.includes('vector')) expect(fetching).not.toContain(url);
    fetching.push(url);
    await pause();
    fetching = fetching.filter((other) => other !== url);
    return new Response(tileOf(url), { headers: { 'Cache-Control': 'max-age=60' } });
  });

  const worker = async () => {
    for (let step = 0; step < 40; step++) {
      await pause();
      const choice = random();
      if (choice < 0.15) await sweep();
      // After a week every tile is out of date, even one that is being read at this moment.
      else if (choice < 0.3) now += WEEK;
      else {
        const url = `${choice < 0.5 ? vector : terrain}/1.png`;
        expect((await read(url)) === tileOf(url.replace('stadia-tile', 'https')), url).toBe(true);
      }
    }
  };
  await Promise.all(Array.from({ length: 8 }, worker));

  await sweep();
  const files = await filesOnDisk();
  for (const file of files.filter((name) => !name.endsWith('.meta.json'))) {
    const url = `https://${file.replace('.data', '')}`;
    expect((await readFile(join(cacheFolder, file), 'utf8')) === tileOf(url), file).toBe(true);
    expect(files).toContain(`${file}.meta.json`);
  }
});

const seededRandom = (seed: number) => () => {
  seed = (seed * 48_271) % 2_147_483_647;
  return seed / 2_147_483_647;
};
