/** Brings the page to life and keeps it there. */
import type { WindowContents } from '../desktop.ts';
import { pageOrigin } from '../page/origin.ts';
import type { Browser } from './browser.ts';
import { freeBusyPage } from './busyPage.ts';
import { type DevtoolsSession, unlessGone } from './devtools.ts';
import { wakePage } from './firstPage.ts';
import type { PageServer } from './pageServer.ts';
import { runInPage } from './runInPage.ts';

// A page that crashes again so soon will not do better the next time.
const crashPauseMs = 60_000;

// Between two pages the window else turns grey.
const black = { r: 0, g: 0, b: 0, a: 1 };

const isOwn = (url: string): boolean => url.startsWith(`${pageOrigin}/`);

/** The page's server then answers this browser, and no other program. */
export const admitPage = (devtools: DevtoolsSession, cookie: PageServer['cookie']): Promise<unknown> =>
  Promise.all([
    devtools.send('Storage.setCookies', { cookies: [{ ...cookie, url: pageOrigin, httpOnly: true, sameSite: 'Strict' }] }),
    devtools.send('Browser.grantPermissions', {
      origin: pageOrigin,
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
    }),
  ]);

/** From here on the page has the bridge, at every load, and its scripts run. */
export const startPage = async (page: DevtoolsSession, locale: string, bridgeScript: string): Promise<void> => {
  const source = `if (window === top && location.origin === '${pageOrigin}') {\n${bridgeScript}\n}`;
  await Promise.all([
    page.send('Emulation.setLocaleOverride', { locale }),
    page.send('Emulation.setDefaultBackgroundColorOverride', { color: black }),
    page.send('Page.addScriptToEvaluateOnNewDocument', { source, runImmediately: true }),
  ]);
  await runInPage(page, wakePage);
};

export const watchPage = (browser: Browser, { onCloseRequested, onNewWindowRefused }: WindowContents): void => {
  const { page, close } = browser;
  freeBusyPage(browser);
  let crashedAt = Number.NEGATIVE_INFINITY;
  unlessGone(page.send('Page.enable'));
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.parentId || !isOwn(frame.url)) return;
    // A page that nobody has clicked in may not hold back its closing.
    unlessGone(runInPage(page, '() => {}'));
  });
  page.on('Page.javascriptDialogOpening', ({ type }) => {
    // Any other dialog would show the browser: the page has its own.
    unlessGone(page.send('Page.handleJavaScriptDialog', { accept: false }));
    if (type === 'beforeunload') onCloseRequested();
  });
  page.on('Page.windowOpen', ({ url }) => {
    if (!isOwn(url)) onNewWindowRefused(url);
  });
  page.on('Inspector.targetCrashed', () => {
    const crashedBefore = crashedAt;
    crashedAt = performance.now();
    console.error('[window] The page crashed.');
    if (crashedAt - crashedBefore < crashPauseMs) close();
    else unlessGone(page.send('Page.reload'));
  });
};
