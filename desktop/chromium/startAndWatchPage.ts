/** Starts the window's page, and handles its crashes, dialogs and attempts to open windows. */
import type { WindowContents } from '../desktop.ts';
import { pageOrigin } from '../page/origin.ts';
import { type DevtoolsSession, logUnlessBrowserGone } from './devtoolsProtocolClient.ts';
import { startPausedPageScripts } from './firstBrowserPageHtml.ts';
import { interruptHangingPage } from './hangingPage.ts';
import type { PageServer } from './pageServer.ts';
import { runInPage } from './runInPage.ts';
import type { Browser } from './startBrowser.ts';

// A page that crashes twice within this time is closed, since it would only crash again.
const crashPauseMs = 60_000;

// The window's colour while a page is loading. Without this, the window would be grey.
const black = { r: 0, g: 0, b: 0, a: 1 };

const isOwn = (url: string): boolean => url.startsWith(`${pageOrigin}/`);

/** Gives the browser the cookie without which the page's server refuses requests, and allows the page to use the clipboard. */
export const setPageCookieAndPermissions = (devtools: DevtoolsSession, cookie: PageServer['cookie']): Promise<unknown> =>
  Promise.all([
    devtools.send('Storage.setCookies', { cookies: [{ ...cookie, url: pageOrigin, httpOnly: true, sameSite: 'Strict' }] }),
    devtools.send('Browser.grantPermissions', {
      origin: pageOrigin,
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
    }),
  ]);

/** Runs `bridgeScript` now and at every later load of the page. Then starts the page's own scripts, which were paused. */
export const startPage = async (page: DevtoolsSession, locale: string, bridgeScript: string): Promise<void> => {
  const source = `if (window === top && location.origin === '${pageOrigin}') {\n${bridgeScript}\n}`;
  await Promise.all([
    page.send('Emulation.setLocaleOverride', { locale }),
    page.send('Emulation.setDefaultBackgroundColorOverride', { color: black }),
    page.send('Page.addScriptToEvaluateOnNewDocument', { source, runImmediately: true }),
  ]);
  await runInPage(page, startPausedPageScripts);
};

export const watchPage = (browser: Browser, { onCloseRequested, onNewWindowRefused }: WindowContents): void => {
  const { page, close } = browser;
  interruptHangingPage(browser);
  let crashedAt = Number.NEGATIVE_INFINITY;
  logUnlessBrowserGone(page.send('Page.enable'));
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.parentId || !isOwn(frame.url)) return;
    // This call counts as a click by the player. Without any click, the browser would close the window without asking the page.
    logUnlessBrowserGone(runInPage(page, '() => {}'));
  });
  page.on('Page.javascriptDialogOpening', ({ type }) => {
    // The browser's own dialogs are never shown, since the page draws its own.
    logUnlessBrowserGone(page.send('Page.handleJavaScriptDialog', { accept: false }));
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
    else logUnlessBrowserGone(page.send('Page.reload'));
  });
};
