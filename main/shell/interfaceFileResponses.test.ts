import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serveFile } from '../../desktop/system/serveFile.ts';
import { createAppFilesHandler, rendererDevRootUrl, withContentLength } from './interfaceFileResponses.ts';

let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'app-files-'));
  await mkdir(join(folder, 'renderer/images'), { recursive: true });
  await mkdir(join(folder, 'renderer-old'));
  await writeFile(join(folder, 'renderer/index.html'), 'start page');
  await writeFile(join(folder, 'renderer/images/my logo.png'), 'logo');
  await writeFile(join(folder, 'renderer-old/secret'), 'secret');
  await writeFile(join(folder, 'secret'), 'secret');
});
afterAll(() => rm(folder, { recursive: true }));

test.each([
  ['app://index.html', 200, 'start page'],
  ['app://index.html/?lang=ko', 200, 'start page'],
  ['app://index.html/images/my%20logo.png', 200, 'logo'],
  ['app://index.html/missing.js', 404, ''],
  ['app://index.html/..%2fsecret', 400, ''],
  ['app://index.html/..%2Frenderer-old%2Fsecret', 400, ''],
  ['app://index.html/images/%2e%2e%2f%2e%2e%2fsecret', 400, ''],
])('the window can load only the files of the built page (address: %s, status: %i)', async (url, status, body) => {
  const serve = createAppFilesHandler(join(folder, 'renderer'), serveFile);
  const response = await serve(new Request(url));
  expect([response.status, await response.text()]).toEqual([status, body]);
  if (response.ok) expect(response.headers.get('Content-Length')).toBe(`${body.length}`);
});

test('a request with malformed percent-encoding in its address fails', async () => {
  const serve = createAppFilesHandler(join(folder, 'renderer'), serveFile);
  await expect(serve(new Request('app://index.html/%E0%A4%A'))).rejects.toThrow(URIError);
});

test.each<[string, ResponseInit, number | undefined, string | null]>([
  ['a whole file gets its length as a header', { status: 200, headers: { 'Content-Type': 'text/plain' } }, 4, '4'],
  ['a length that the response already has stays', { headers: { 'Content-Length': '3' } }, 4, '3'],
  ["a part of a file doesn't get the length of the whole file", { status: 206 }, 4, null],
  ['a failed response gets no length', { status: 404 }, 4, null],
  ['a file of unknown size gets no length', {}, undefined, null],
])('only a whole file of known size gets the header `Content-Length`: %s', (_name, init, size, length) => {
  const response = withContentLength(new Response('text', init), size);
  expect(response.headers.get('Content-Length')).toBe(length);
  expect(response.status).toBe(init.status ?? 200);
});

test('only a web address is accepted as the address of the development server', () => {
  expect(rendererDevRootUrl('http://localhost:5173/some/page?x=1')).toBe('http://localhost:5173/');
  expect(() => rendererDevRootUrl('file:///tmp/index.html')).toThrow('Unsupported renderer development URL protocol: file:');
});
