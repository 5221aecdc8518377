/** Opens the game's window: a browser that shows nothing but the game's page. */
import type { DesktopWindow, WindowOptions } from '../desktop.ts';
import { pageOrigin } from '../page/origin.ts';
import { createPageMessenger, type IncomingPageCall } from '../pageMessenger.ts';
import type { BrowserFlagOptions } from './browserFlags.ts';
import { pausePageScripts } from './firstBrowserPageHtml.ts';
import { copyPng, copyText } from './pageClipboard.ts';
import { startPageServer } from './pageServer.ts';
import { runInPage } from './runInPage.ts';
import { saveAsDownload } from './saveAsDownload.ts';
import { setPageCookieAndPermissions, startPage, watchPage } from './startAndWatchPage.ts';
import { startBrowser, waitUntilShown } from './startBrowser.ts';
import { createWindowPlace } from './windowPlace.ts';

export interface BrowserSetup extends Pick<BrowserFlagOptions, 'headless' | 'debuggingPort'> {
  readonly program: string;
  readonly profile: string;
  readonly icon: string;
}

export interface ChromiumWindow extends DesktopWindow {
  /** Resolves when the browser has ended, so that its profile can be used again. */
  readonly ended: Promise<unknown>;
}

export const openWindow = async (options: WindowOptions, setup: BrowserSetup): Promise<ChromiumWindow> => {
  const server = await startPageServer({
    html: async () => pausePageScripts(await (await options.page(new Request(`${pageOrigin}/`))).text()),
    icon: setup.icon,
    files: options.page,
  });
  const { shown } = server;
  const starting = startBrowser({
    program: setup.program,
    profile: setup.profile,
    shown,
    look: { ...setup, ...options, serverPort: server.port },
    prepare: (devtools) => setPageCookieAndPermissions(devtools, server.cookie),
  });
  server.warmUp();
  options.onStarting?.();
  const browser = await starting.catch((error) => {
    server.close();
    throw error;
  });
  const { devtools, page, ended } = browser;
  const place = createWindowPlace(browser, options.size, options);
  const fail = async (cause: unknown): Promise<never> => {
    server.close();
    browser.close();
    await ended;
    throw cause;
  };
  const gone = ended.then((): never => {
    throw new Error('BROWSER_GONE');
  });
  const opened = Promise.all([options.contents, waitUntilShown(page, shown, setup.program), place.open(shown)]);
  const [contents] = await Promise.race([opened, gone]).catch(fail);

  let destroyed = false;
  const link = createPageMessenger((call) =>
    call.channel.startsWith('desktop:') ? answerPage(call) : contents.onCall({ ...call, window }),
  );
  const cutOff = () => {
    destroyed = true;
    link.close();
    server.close();
  };
  const answerPage = ({ channel, args: [width, height, minimised] }: IncomingPageCall): unknown => {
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
      return place.pageSize;
    },
    setOuterSize: place.setOuterSize,
    centre: place.centre,
    restore: place.restore,
    focus: async () => {
      await page.send('Page.bringToFront');
    },
    // Before it reloads itself, the page sends the main process its last messages. The browser's own reload could lose them.
    reload: () => runInPage(page, '() => location.reload()'),
    destroy: () => {
      if (destroyed) return;
      cutOff();
      browser.close();
    },
    push: link.push,
    saveFile: (name, type, bytes) => saveAsDownload(browser, name, type, bytes),
    copyText: (text) => copyText(page, text),
    copyPng: (bytes) => copyPng(page, bytes),
  };

  watchPage(browser, contents);
  server.serve({ schemes: new Map(Object.entries({ ...contents.schemes, app: options.page })), link });
  await startPage(page, options.locale, contents.bridgeScript).catch((cause) => {
    cutOff();
    return fail(cause);
  });
  ended.then(() => {
    cutOff();
    contents.onClosed();
  });
  return window;
};
