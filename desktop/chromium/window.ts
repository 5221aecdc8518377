/** The window: a page of the game in a browser that shows nothing of itself. */
import type { DesktopWindow, WindowOptions } from '../desktop.ts';
import { createPageLink, type LinkCall } from '../messages/pageLink.ts';
import { pageOrigin } from '../page/origin.ts';
import { type Browser, startBrowser } from './browser.ts';
import type { BrowserLook } from './browserFlags.ts';
import { unlessGone } from './devtools.ts';
import { type PageServer, startPageServer } from './pageServer.ts';
import { copyPng, copyText, showMessage } from './pageServices.ts';
import { runInPage } from './runInPage.ts';
import { saveFile } from './saveFile.ts';
import { createWindowPlace } from './windowPlace.ts';

export interface BrowserSetup extends Pick<BrowserLook, 'headless' | 'debuggingPort'> {
  readonly program: string;
  readonly profile: string;
}

export interface ChromiumWindow extends DesktopWindow {
  showMessage(title: string, message: string): Promise<void>;
  /** The browser is gone, and its profile free for another one. */
  readonly ended: Promise<unknown>;
}

// A page that crashes again so soon will not do better the next time.
const crashPauseMs = 60_000;

export const openWindow = async (options: WindowOptions, setup: BrowserSetup): Promise<ChromiumWindow> => {
  const link = createPageLink((call) =>
    call.channel.startsWith('desktop:') ? answerPage(call) : options.onCall({ ...call, window }),
  );
  const server = await startPageServer({ ...options, link });
  let destroyed = false;
  const cutOff = () => {
    destroyed = true;
    link.close();
    server.close();
  };
  const browser = await startBrowser(setup.program, setup.profile, {
    ...setup,
    ...options,
    serverPort: server.port,
  }).catch((error) => {
    cutOff();
    throw error;
  });
  const { devtools, page, ended } = browser;
  const place = createWindowPlace(browser, options.size, options);

  const answerPage = ({ channel, args: [width, height, minimised] }: LinkCall): unknown => {
    if (channel === 'desktop:release-memory') {
      return devtools.send('Memory.simulatePressureNotification', { level: 'critical' });
    }
    if (channel !== 'desktop:view' || typeof width !== 'number' || typeof height !== 'number') {
      throw new Error('DESKTOP_MESSAGE_UNKNOWN');
    }
    return place.viewChanged({ width, height }, minimised === true);
  };

  const window: ChromiumWindow = {
    ended,
    get destroyed() {
      return destroyed;
    },
    get minimised() {
      return place.minimised;
    },
    get contentSize() {
      return place.contentSize;
    },
    setOuterSize: place.setOuterSize,
    centre: place.centre,
    restore: place.restore,
    focus: async () => {
      await page.send('Page.bringToFront');
    },
    // The browser's own reload would not let the page hand over first what it has written.
    reload: () => runInPage(page, '() => location.reload()'),
    destroy: () => {
      if (destroyed) return;
      cutOff();
      browser.close();
    },
    push: link.push,
    saveFile: (name, filter, bytes) => saveFile(browser, name, filter, bytes),
    copyText: (text) => copyText(page, text),
    copyPng: (bytes) => copyPng(page, bytes),
    showMessage: (title, message) => showMessage(page, title, message),
  };

  watchPage(browser, options);
  try {
    await place.setContentSize(options.size);
    if (browser.isNew) await place.centre();
    await loadPage(browser, server, options);
  } catch (cause) {
    window.destroy();
    await ended;
    throw new Error('The window was closed, or could not load its page, while the game was starting.', { cause });
  }
  ended.then(() => {
    cutOff();
    options.onClosed();
  });
  return window;
};

const loadPage = async ({ devtools, page }: Browser, { cookie }: PageServer, { locale, bridgeScript }: WindowOptions) => {
  const permissions = ['clipboardReadWrite' as const, 'clipboardSanitizedWrite' as const];
  await Promise.all([
    devtools.send('Storage.setCookies', { cookies: [{ ...cookie, url: pageOrigin, httpOnly: true, sameSite: 'Strict' }] }),
    devtools.send('Browser.grantPermissions', { origin: pageOrigin, permissions }),
    page.send('Emulation.setLocaleOverride', { locale }),
    page.send('Page.addScriptToEvaluateOnNewDocument', {
      source: `if (window === top && location.origin === '${pageOrigin}') {\n${bridgeScript}\n}`,
    }),
  ]);
  const { errorText } = await page.send('Page.navigate', { url: `${pageOrigin}/` });
  if (errorText) throw new Error(errorText);
};

const watchPage = ({ page, close }: Browser, { onCloseRequested, onNewWindowRefused }: WindowOptions): void => {
  let crashedAt = Number.NEGATIVE_INFINITY;
  unlessGone(page.send('Page.enable'));
  page.on('Page.frameNavigated', ({ frame }) => {
    // A page that nobody has clicked in may not hold back its closing.
    if (!frame.parentId) unlessGone(runInPage(page, '() => {}'));
  });
  // Nothing leads back to the empty page.
  page.on('Page.domContentEventFired', () => unlessGone(page.send('Page.resetNavigationHistory')));
  page.on('Page.javascriptDialogOpening', ({ type }) => {
    unlessGone(page.send('Page.handleJavaScriptDialog', { accept: false }));
    if (type === 'beforeunload') onCloseRequested();
  });
  page.on('Page.windowOpen', ({ url }) => {
    if (!url.startsWith(`${pageOrigin}/`)) onNewWindowRefused(url);
  });
  page.on('Inspector.targetCrashed', () => {
    const crashedBefore = crashedAt;
    crashedAt = performance.now();
    console.error('[window] The page crashed.');
    if (crashedAt - crashedBefore < crashPauseMs) close();
    else unlessGone(page.send('Page.reload'));
  });
};
