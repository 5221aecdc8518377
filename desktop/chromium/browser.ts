/** Runs the browser that shows the window, and attaches to its one page. */
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserLook } from './browserFlags.ts';
import { type Devtools, type DevtoolsSession, unlessGone } from './devtools.ts';
import { launchBrowser } from './launchBrowser.ts';
import { prepareProfile } from './profile.ts';
import type { Bounds } from './screens.ts';

export interface Browser extends AttachedPage {
  readonly devtools: DevtoolsSession;
  /** Where the window was closed; null the first time. */
  readonly lastBounds: Bounds | null;
  /** Its page is gone and its profile free. */
  readonly ended: Promise<unknown>;
  close(): void;
}

interface AttachedPage {
  readonly page: DevtoolsSession;
  readonly targetId: string;
}

interface BrowserPlan {
  readonly program: string;
  /** The page's storage lies there. */
  readonly profile: string;
  readonly look: BrowserLook;
  /** The browser has painted its first page. */
  readonly shown: Promise<void>;
  /** Done before the page can be used. */
  readonly prepare: (devtools: DevtoolsSession) => Promise<unknown>;
}

const profileFreeWithinMs = 10_000;

/** Fails with BROWSER_ENDED, or with BROWSER_SILENT when it runs but obeys nobody: the rules of some computers want that. */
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
    // It hands its order to an earlier browser that still has the profile, on its way out.
    if (cause !== 0 || performance.now() > giveUpAt) {
      throw Object.assign(new Error('BROWSER_ENDED', { cause }), { path: program });
    }
    await wait(100);
  }
};

const paintsWithinMs = 60_000;
const obeysWithinMs = 10_000;

/** However slow the computer: a browser that has painted its page obeys soon, or never will. */
const findSilence = async (shown: Promise<void>): Promise<'silent'> => {
  await Promise.race([shown, wait(paintsWithinMs, undefined, { ref: false })]);
  return wait(obeysWithinMs, 'silent', { ref: false });
};

/** The browser lives as long as this page. */
const attachToPage = async ({ browser, page }: Devtools, close: () => void): Promise<AttachedPage> => {
  const attached = new Promise<{ targetId: string; sessionId: string }>((resolve) => {
    let isFirst = true;
    browser.on('Target.attachedToTarget', ({ targetInfo: { targetId }, sessionId }) => {
      if (isFirst) resolve({ targetId, sessionId });
      // Opened by the browser itself, to tell of its news for one.
      else unlessGone(browser.send('Target.closeTarget', { targetId }));
      isFirst = false;
    });
  });
  // A key that is pressed before any page can hold it back opens the browser's own tools.
  browser.on('Target.targetCreated', ({ targetInfo: { targetId, url } }) => {
    if (url.startsWith('devtools:')) unlessGone(browser.send('Target.closeTarget', { targetId }));
  });
  unlessGone(browser.send('Target.setDiscoverTargets', { discover: true }));
  const filter = [{ type: 'page' }];
  await browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true, filter });
  const { targetId, sessionId } = await attached;
  browser.on('Target.detachedFromTarget', (gone) => {
    if (gone.sessionId === sessionId) close();
  });
  return { page: page(sessionId), targetId };
};
