import { mkdirSync, mkdtempSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { removeFolder } from './removeFolder.ts';
import { chooseByteRange, serveFile } from './serveFile.ts';

const piece = 256 * 1024;
const sound = Buffer.from(Array.from({ length: 700_000 }, (_, index) => index % 251));
let folder: string;

beforeAll(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'files-'));
  writeFileSync(path.join(folder, 'sound.MP3'), sound);
  writeFileSync(path.join(folder, 'empty.css'), '');
  mkdirSync(path.join(folder, 'folder.html'));
});

afterAll(() => removeFolder(folder));

const read = (name: string, headers: Record<string, string> = {}, method = 'GET'): Promise<Response> =>
  serveFile(path.join(folder, name), new Request('http://app.localhost/', { headers, method }));

const bytesOf = async (response: Response): Promise<Buffer> => Buffer.from(await response.arrayBuffer());

test.each([
  [null, 1000, null],
  ['bytes=0-', 1000, { start: 0, length: 1000 }],
  ['bytes=0-', 10 * piece, { start: 0, length: piece }],
  ['bytes=100-199', 1000, { start: 100, length: 100 }],
  ['bytes=900-5000', 1000, { start: 900, length: 100 }],
  ['bytes=-100', 1000, { start: 900, length: 100 }],
  ['bytes=-5000', 1000, { start: 0, length: 1000 }],
  ['bytes=1000-', 1000, 'unsatisfiable'],
  ['bytes=-0', 1000, 'unsatisfiable'],
  ['bytes=0-', 0, 'unsatisfiable'],
  ['bytes=9-3', 1000, null],
  ['bytes=0-1,5-6', 1000, null],
  ['bytes=-', 1000, null],
  ['lines=1-2', 1000, null],
])('a request for the range %s of a file with %i bytes is answered with %o (null: the whole file)', (range, size, expected) => {
  expect(chooseByteRange(range, size)).toEqual(expected);
});

test('a file is sent whole, or only the part of it that was requested', async () => {
  const whole = await read('sound.MP3');
  expect([whole.status, whole.headers.get('content-type'), whole.headers.get('content-length')]).toEqual([
    200,
    'audio/mpeg',
    '700000',
  ]);
  expect((await bytesOf(whole)).equals(sound)).toBe(true);

  const part = await read('sound.MP3', { range: 'bytes=300000-' });
  expect([part.status, part.headers.get('content-range')]).toEqual([206, `bytes 300000-${300_000 + piece - 1}/700000`]);
  expect((await bytesOf(part)).equals(sound.subarray(300_000, 300_000 + piece))).toBe(true);

  const beyond = await read('sound.MP3', { range: 'bytes=700000-' });
  expect([beyond.status, beyond.headers.get('content-range')]).toEqual([416, 'bytes */700000']);

  const head = await read('sound.MP3', {}, 'HEAD');
  expect([head.status, head.headers.get('content-length'), head.body]).toEqual([200, '700000', null]);

  const empty = await read('empty.css');
  expect([empty.status, empty.headers.get('content-type'), await empty.text()]).toEqual([200, 'text/css; charset=utf-8', '']);
});

test("an unchanged file isn't sent again, and a changed file is sent whole, even if the browser asks for only a part of it", async () => {
  const version = (await read('sound.MP3')).headers.get('etag') ?? '';
  expect((await read('sound.MP3', { 'if-none-match': version })).status).toBe(304);
  expect((await read('sound.MP3', { 'if-range': version, range: 'bytes=5-9' })).status).toBe(206);
  utimesSync(path.join(folder, 'sound.MP3'), 1, 1);
  expect((await read('sound.MP3', { 'if-none-match': version })).status).toBe(200);
  expect((await read('sound.MP3', { 'if-range': version, range: 'bytes=5-9' })).status).toBe(200);
});

test.each(['missing.png', 'folder.html', 'empty.css/below.css'])('a request for %s is answered with status 404', async (name) => {
  expect((await read(name)).status).toBe(404);
});
