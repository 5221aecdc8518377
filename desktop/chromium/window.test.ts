import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { FlushableMainProcessClient } from '../page/mainProcessClient.ts';
import { removeFolder } from '../system/removeFolder.ts';
import { findBrowser } from './findBrowser.ts';
import { interruptHangingPage } from './hangingPage.ts';
import { showMessageWindow } from './messageWindow.ts';
import { ignoreClosedPage } from './testIgnoreClosedPage.ts';
import { type ChromiumWindow, openWindow } from './window.ts';

declare const messages: FlushableMainProcessClient;

const html = `<!doctype html><title>A page</title>
  <a href="https://example.com/out">out</a>
  <script type="module">
    document.title = messages.sync('read', []);
    if (localStorage.hasty) {
      localStorage.clear();
      // Too much for the time until the reload, and the line for messages isn't open yet.
      messages.send('write', ['written in haste'.padEnd(5_000_000)]);
      location.reload();
    }
  </script>`;

const profile = mkdtempSync(path.join(tmpdir(), '창-'));
const onCloseRequested = vi.fn();
const onClosed = vi.fn();
const onNewWindowRefused = vi.fn();
let written = 'nothing';
const read = vi.fn(() => written.trim());
const write = ([text]: readonly unknown[]) => {
  written = String(text);
};
let window: ChromiumWindow;
let page: Page;

const bundlePageScript = async (): Promise<string> => {
  const entry = path.join(import.meta.dirname, '../page/testPage.ts');
  const lib = { entry, formats: ['iife' as const], name: 'testPage' };
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, lib },
  })) as Rolldown.RolldownOutput[];
  return bundle?.output[0].code ?? '';
};

const options = {
  title: 'A window',
  size: { width: 1366, height: 768 },
  minimumSize: { width: 1366, height: 768 },
  aspectRatio: 16 / 9,
  page: async () => new Response(html, { headers: { 'content-type': 'text/html' } }),
  locale: 'ko-KR',
  contents: new Promise<never>(() => undefined),
};

beforeAll(async () => {
  // The window must not use the proxy of the player's network, which can't reach the page.
  vi.stubEnv('http_proxy', 'http://127.0.0.1:9');
  // The profile's path has letters beyond ASCII. On Linux, the browser needs an installed language to read them.
  vi.stubEnv('LC_ALL', 'missing');
  window = await openWindow(
    {
      ...options,
      contents: bundlePageScript().then((bridgeScript) => ({
        bridgeScript,
        schemes: {},
        onCall: ({ channel, args }) => (channel === 'read' ? read() : write(args)),
        onCloseRequested,
        onClosed,
        onNewWindowRefused,
      })),
    },
    { program: findBrowser(), profile, icon: 'none', headless: true, debuggingPort: true },
  );
  vi.unstubAllEnvs();
  page = await attach(profile);
  // The window answers the page's dialogs. Without this listener Playwright would answer them first.
  page.on('dialog', () => undefined);
});

afterAll(async () => {
  window.destroy();
  await window.ended;
  await removeFolder(profile);
});

const attach = async (folder: string): Promise<Page> => {
  const [port] = readFileSync(path.join(folder, 'DevToolsActivePort'), 'utf8').split('\n');
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const [only] = browser.contexts().flatMap((context) => context.pages());
  if (!only) throw new Error('NO_PAGE');
  return only;
};

/** Waits until the page has this title, even while it is being reloaded. */
const isTitled = (title: string) => page.waitForFunction(`document.title === ${JSON.stringify(title)}`);

test.skipIf(process.platform === 'win32')("a browser that can't be controlled causes the error BROWSER_SILENT", async () => {
  const program = path.join(profile, 'stubborn');
  const script = `const port = /127.0.0.1:(\\d+)/.exec(process.argv.join())[1];
    const request = require('node:http').request({ port, method: 'POST', path: '/-/shown', headers: { host: 'app.wingloom.localhost' } });
    request.end(); setInterval(() => undefined, 1000);`;
  writeFileSync(`${program}.cjs`, script);
  // The quotation marks are needed when the project's path contains a space.
  writeFileSync(program, `#!/bin/sh\nexec "${process.execPath}" "$0.cjs" "$@"`, { mode: 0o755 });
  const setup = { program, profile: path.join(profile, 'other'), icon: 'none', headless: true, debuggingPort: false };
  await expect(openWindow(options, setup)).rejects.toMatchObject({ message: 'BROWSER_SILENT', path: program });
});

test.skipIf(process.platform === 'win32')("a browser that can't reach the game's page causes the same error", async () => {
  const program = path.join(profile, 'cut-off');
  const script = `exec "${findBrowser()}" "\${@/--host-resolver-rules*/--host-resolver-rules=MAP * ~NOTFOUND}"`;
  writeFileSync(program, `#!/bin/bash\n${script}`, { mode: 0o755 });
  const setup = { program, profile: path.join(profile, 'alone'), icon: 'none', headless: true, debuggingPort: false };
  await expect(openWindow(options, setup)).rejects.toMatchObject({ message: 'BROWSER_SILENT', path: program });
});

test('the page holds a lock, without which Edge would freeze it behind the simulator', async () => {
  expect(await page.evaluate('navigator.locks.query()')).toMatchObject({ held: [{ name: 'awake' }] });
});

test('a message window stays open until the player has answered the message', async () => {
  // The path of a player's temporary folder can be this long. The browser must start even then.
  const places = path.join(profile, 'messages'.padEnd(50, '-'));
  mkdirSync(places);
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv('TMPDIR', places).stubEnv('TEMP', places);
  const setup = { program: findBrowser(), profile, icon: 'none', headless: true, debuggingPort: true };
  const answered = showMessageWindow('A title', 'Something went wrong.', 'en', setup);
  const message = await vi.waitFor(() => attach(path.join(places, readdirSync(places)[0] ?? '')));
  await message.getByText('Something went wrong.').waitFor();
  await ignoreClosedPage(message.getByRole('button', { name: 'OK' }).click());
  await answered;
});

test('the window stays open when the player tries to close it, and the game is told of the attempt', async () => {
  await page.close({ runBeforeUnload: true });
  await vi.waitFor(() => expect(onCloseRequested).toHaveBeenCalledOnce());
  await isTitled('nothing');
});

/** Checks 50 times as often as usual whether the page hangs, until the test ends. Returns a connection to the browser. */
const watchForHanging = async () => {
  const devtools = await page.context().browser()?.newBrowserCDPSession();
  if (!devtools) throw new Error('NO_BROWSER');
  const ended = new Promise<void>((end) => onTestFinished(() => end()));
  interruptHangingPage({ page: await page.context().newCDPSession(page), devtools, ended }, 50);
  return devtools;
};

test('a page in an endless loop is interrupted, so that its window can be closed', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
  await watchForHanging();
  await expect(page.evaluate('for (;;);')).rejects.toThrow();
  onCloseRequested.mockClear();
  await page.close({ runBeforeUnload: true });
  await vi.waitFor(() => expect(onCloseRequested).toHaveBeenCalledOnce());
  expect(error).toHaveBeenCalledOnce();
});

test.skipIf(process.platform === 'win32')("a page isn't interrupted while the computer gives it no processor time", async () => {
  const error = vi.spyOn(console, 'error').mockReset();
  const devtools = await watchForHanging();
  const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
  const signal = (name: NodeJS.Signals) => {
    for (const { type, id } of processInfo) if (type === 'renderer') process.kill(id, name);
  };
  onTestFinished(() => signal('SIGCONT'));
  const send = vi.spyOn(devtools, 'send');
  signal('SIGSTOP');
  await vi.waitUntil(() => error.mock.calls.length > 0 || send.mock.calls.length > 2);
  expect(error).not.toHaveBeenCalled();
});

test('data that the page writes just before a reload can be read by the reloaded page', async () => {
  await page.evaluate('localStorage.hasty = true');
  await window.reload();
  await isTitled('written in haste');
  expect(onCloseRequested).not.toHaveBeenCalled();
});

test('the page can neither go to another address nor open another window', async () => {
  const address = page.url();
  await page.evaluate(`location.href = 'https://example.com/away'`);
  await page.evaluate(`open('https://example.com/popup')`);
  await page.getByText('out').click({ modifiers: ['Control'] });
  await vi.waitFor(() => expect(onNewWindowRefused).toHaveBeenCalledTimes(2));
  expect(onNewWindowRefused.mock.calls).toEqual([['https://example.com/popup'], ['https://example.com/out']]);
  expect(
    page
      .context()
      .pages()
      .map((one) => one.url()),
  ).toEqual([address]);
});

test('a page that crashes is loaded again, but its window closes when it crashes a second time', async () => {
  const devtools = await page.context().newCDPSession(page);
  const crash = () => devtools.send('Page.crash').catch(() => undefined);
  read.mockClear();
  crash();
  await vi.waitFor(() => expect(read).toHaveBeenCalledOnce());
  expect(onClosed).not.toHaveBeenCalled();
  crash();
  await vi.waitFor(() => expect(onClosed).toHaveBeenCalledOnce());
  expect(window.destroyed).toBe(true);
});
