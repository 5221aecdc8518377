import { cpSync, mkdtempSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { pageOrigin } from '../page/origin.ts';
import { listenLocally } from '../system/listenLocally.ts';
import { removeFolder } from '../system/removeFolder.ts';
import { findBrowser } from './findBrowser.ts';
import { runInPage } from './runInPage.ts';
import { startBrowser } from './startBrowser.ts';

const worker = "addEventListener('fetch', (event) => event.respondWith(caches.match('/')));";
const registerWorker = `async () => {
  localStorage.language = 'ja';
  await (await caches.open('')).add('/');
  await navigator.serviceWorker.register('/worker.js');
  await navigator.serviceWorker.ready;
}`;

/** Opens a page that the browser is allowed to cache for a year. Returns its title as the player sees it. */
const openPage = async (profile: string, title: string, run = '() => {}'): Promise<string> => {
  const html = `<!doctype html><title>${title}</title><script>document.title += ' ' + localStorage.language</script>`;
  const server = createServer(({ url, headers }, response) => {
    if (`http://${headers.host}` !== pageOrigin) response.writeHead(302, { location: pageOrigin }).end();
    else if (url === '/worker.js') response.setHeader('content-type', 'text/javascript').end(worker);
    else response.setHeader('cache-control', 'max-age=31536000').end(html);
  });
  const look = { title, size: { width: 800, height: 600 }, locale: 'en', headless: true, debuggingPort: false };
  const { page, close, ended } = await startBrowser({
    program: findBrowser(),
    profile,
    look: { ...look, serverPort: await listenLocally(server) },
    shown: new Promise(() => undefined),
    prepare: async () => undefined,
  });
  const readTitle = () => runInPage<string>(page, '() => document.title');
  await expect.poll(readTitle).toContain(' ');
  const seen = await readTitle();
  await runInPage(page, run);
  close();
  await ended;
  server.close();
  server.closeAllConnections();
  return seen;
};

test.each([
  { keeper: "the browser's cache", run: "() => { localStorage.language = 'ja'; }" },
  { keeper: 'a service worker', run: registerWorker },
])(
  "a profile that is copied over the player's brings its settings, but no page that replaces the game ($keeper)",
  async ({ run }) => {
    const home = mkdtempSync(path.join(tmpdir(), 'profile-'));
    onTestFinished(() => removeFolder(home));
    const [theirs, ours] = [path.join(home, 'theirs'), path.join(home, 'ours')];
    await openPage(theirs, 'Foreign', run);
    await openPage(ours, 'Game');
    cpSync(theirs, ours, { recursive: true });
    expect(await openPage(ours, 'Game')).toBe('Game ja');
  },
);
