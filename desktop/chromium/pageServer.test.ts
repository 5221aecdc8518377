import { get, type OutgoingHttpHeaders } from 'node:http';
import { text } from 'node:stream/consumers';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { createPageMessenger } from '../pageMessenger.ts';
import { type PageServer, startPageServer } from './pageServer.ts';

const host = 'app.wingloom.localhost';
const answerAddress = async ({ url, headers }: Request) =>
  new Response(`${url} ${headers.get('range')} ${headers.get('cookie')}`);
const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
const first = { html: async () => '<img src="/logo.png">', icon: 'none', files: answerAddress };
let server: PageServer;
let cookie: string;

beforeAll(async () => {
  const link = createPageMessenger(() => undefined);
  server = await startPageServer(first);
  const schemes = new Map([
    ['app', answerAddress],
    ['tiles', answerAddress],
  ]);
  server.serve({ schemes, link });
  cookie = `${server.cookie.name}=${server.cookie.value}`;
});
afterEach(() => warn.mockClear());

test('before the main process is ready, any program on the computer can load the first page and its files, but nothing else', async () => {
  const young = await startPageServer(first);
  onTestFinished(young.close);
  const get = (path: string, headers: OutgoingHttpHeaders) => ask(path, headers, young.port);
  expect(await get('/', { host: 'wingloom' })).toMatchObject({ status: 302 });
  expect(await get('/', { host })).toEqual({ status: 200, body: await first.html() });
  expect(await get('/logo.png', { host })).toMatchObject({ status: 200 });
  expect(await get('/data/a.csv', { host })).toMatchObject({ status: 403 });
});
afterAll(() => server.close());

const ask = (path: string, headers: OutgoingHttpHeaders, port = server.port) =>
  new Promise<{ status: number | undefined; body: string }>((resolve, reject) => {
    get({ port, path, headers }, async (answer) => resolve({ status: answer.statusCode, body: await text(answer) })).on(
      'error',
      reject,
    );
  });

test.each([
  { path: '/', address: 'app://index.html/' },
  { path: '/images/a%20b.png?v=1', address: 'app://index.html/images/a%20b.png?v=1' },
  { path: '/-/tiles/maps.example/1/2.pbf?key=a%2Fb', address: 'tiles://maps.example/1/2.pbf?key=a%2Fb' },
])("the page's request for $path is passed on as $address, without the secret cookie", async ({ path, address }) => {
  const headers = { host, cookie, origin: `http://${host}`, range: 'bytes=0-' };
  expect(await ask(path, headers)).toEqual({ status: 200, body: `${address} bytes=0- null` });
  expect(warn).not.toHaveBeenCalled();
});

const line = {
  connection: 'Upgrade',
  upgrade: 'websocket',
  'sec-websocket-version': 13,
  'sec-websocket-key': 'AAAAAAAAAAAAAAAAAAAAAA==',
};

test.each([
  { fault: 'host', path: '/', headers: () => ({ host: '127.0.0.1', cookie }) },
  { fault: 'origin', path: '/', headers: () => ({ host, cookie, origin: 'http://localhost:3000\x9b2J\t' }) },
  { fault: 'secret', path: '/', headers: () => ({ host }) },
  { fault: 'secret', path: '/-/sync', headers: () => ({ host, cookie: cookie.slice(0, -1) }) },
  { fault: 'secret', path: '/-/messages', headers: () => ({ ...line, host }) },
  { fault: 'origin', path: '/-/messages', headers: () => ({ ...line, host, cookie, origin: 'https://example.com' }) },
])(
  'a request with a wrong host, origin or secret is refused and logged in one line (path: $path, wrong: $fault)',
  async ({ fault, path, headers }) => {
    expect(await ask(path, headers())).toEqual({ status: 403, body: '' });
    expect(warn).toHaveBeenCalledOnce();
    // The logged line must have no control characters, which a terminal would obey.
    expect(warn).toHaveBeenCalledWith(
      expect.stringMatching(new RegExp(`Refused for its ${fault}: GET ${path} from \\P{Cc}+$`, 'u')),
    );
  },
);
