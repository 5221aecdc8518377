/** Starts the browser that shows the game's window, and attaches to the browser's only page. */
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserFlagOptions } from './browserFlags.ts';
import { type Devtools, type DevtoolsSession, logUnlessBrowserGone } from './devtoolsProtocolClient.ts';
import { launchBrowser } from './launchBrowser.ts';
import { prepareProfile } from './profile.ts';
import type { Bounds } from './screens.ts';

export interface Browser extends AttachedPage {
  readonly devtools: DevtoolsSession;
  /** The window's position and size when it was last closed. Null when they are unknown. */
  readonly lastBounds: Bounds | null;
  /** Resolves when the browser has ended, so that its profile can be used again. */
  readonly ended: Promise<unknown>;
  close(): void;
}

interface AttachedPage {
  readonly page: DevtoolsSession;
  readonly targetId: string;
}

interface BrowserPlan {
  readonly program: string;
  /** The folder where the browser keeps the page's storage. */
  readonly profile: string;
  readonly look: BrowserFlagOptions;
  /** Resolves when the browser has painted its first page. */
  readonly shown: Promise<void>;
  /** Prepares the browser, for example by setting a cookie. `startBrowser` waits for that before it returns. */
  readonly prepare: (devtools: DevtoolsSession) => Promise<unknown>;
}

const profileFreeWithinMs = 10_000;

/**
 * Starts the browser, and resolves once it can be controlled. Throws "BROWSER_ENDED" when the browser ends before that, and
 * "BROWSER_SILENT" when this computer's policies forbid controlling it.
 */
export const startBrowser = async ({ program, profile, look, shown, prepare }: BrowserPlan): Promise<Browser> => {
  const lastBounds = prepareProfile(profile);
  const giveUpAt = performance.now() + profileFreeWithinMs;
  for (;;) {
    const { devtools, ended, close, kill } = launchBrowser(program, profile, {
      ...look,
      size: lastBounds ?? look.size,
      isFirst: !lastBounds,
    });
    const ready = Promise.all([attachToPage(devtools, close), prepare(devtools.browser)]);
    const outcome = await Promise.race([ready, ended.then(() => 'ended' as const), findSilence(shown)]).catch(() => {
      close();
      return 'ended' as const;
    });
    if (outcome === 'silent') kill();
    else if (outcome !== 'ended') return { ...outcome[0], devtools: devtools.browser, lastBounds, ended, close };
    const cause = await ended;
    if (outcome === 'silent') throw Object.assign(new Error('BROWSER_SILENT'), { path: program });
    // Exit code 0 means that an earlier browser still uses the profile. In that case, the loop starts the browser again, until
    // `giveUpAt`.
    if (cause !== 0 || performance.now() > giveUpAt) {
      throw Object.assign(new Error('BROWSER_ENDED', { cause }), { path: program });
    }
    await wait(100);
  }
};

const paintsWithinMs = 60_000;
const obeysWithinMs = 10_000;

/**
 * Resolves 10 s after the browser's first paint. Even on a slow computer, a browser that can be controlled has answered by then.
 */
const findSilence = async (shown: Promise<void>): Promise<'silent'> => {
  await Promise.race([shown, wait(paintsWithinMs, undefined, { ref: false })]);
  return wait(obeysWithinMs, 'silent', { ref: false });
};

/** Attaches to the browser's first page, and closes the browser when that page is gone. */
export const attachToPage = async ({ browser, page }: Devtools, close: () => void): Promise<AttachedPage> => {
  const attached = new Promise<{ targetId: string; sessionId: string }>((resolve) => {
    let isFirst = true;
    browser.on('Target.attachedToTarget', ({ targetInfo: { targetId }, sessionId }) => {
      if (isFirst) resolve({ targetId, sessionId });
      // Closes pages that the browser itself opens, for example to show its news.
      else logUnlessBrowserGone(browser.send('Target.closeTarget', { targetId }));
      isFirst = false;
    });
  });
  // Closes the browser's developer tools, since the player might press F12 before the page can block that key.
  browser.on('Target.targetCreated', ({ targetInfo: { targetId, url } }) => {
    if (url.startsWith('devtools:')) logUnlessBrowserGone(browser.send('Target.closeTarget', { targetId }));
  });
  logUnlessBrowserGone(browser.send('Target.setDiscoverTargets', { discover: true }));
  const filter = [{ type: 'page' }];
  await browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true, filter });
  const { targetId, sessionId } = await attached;
  browser.on('Target.detachedFromTarget', (gone) => {
    if (gone.sessionId === sessionId) close();
  });
  return { page: page(sessionId), targetId };
};

const looksAgainMs = 3000;

/**
 * Resolves when the browser has painted the game's page. Throws "BROWSER_SILENT" when the browser shows an error page of its own
 * instead, for example because security software keeps it from the game's page.
 */
export const waitUntilShown = async (page: DevtoolsSession, shown: Promise<void>, program: string): Promise<void> => {
  const isShown = shown.then(() => true);
  // An ordinary start ends before the browser is asked for the first time, so this doesn't slow it down.
  while (!(await Promise.race([isShown, wait(looksAgainMs, false, { ref: false })]))) {
    const { frameTree } = await page.send('Page.getFrameTree');
    if (frameTree.frame.unreachableUrl) throw Object.assign(new Error('BROWSER_SILENT'), { path: program });
  }
};
