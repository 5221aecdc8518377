/** Runs the browser that shows the window. */
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { hostname } from 'node:os';
import path from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { type BrowserLook, browserFlags, firstPreferences, type Machine } from './browserFlags.ts';
import { connectDevtools, type Devtools, type DevtoolsSession, unlessGone } from './devtools.ts';

export interface Browser extends AttachedPage {
  readonly devtools: DevtoolsSession;
  /** The profile was made for this start. */
  readonly isNew: boolean;
  /** Its page is gone and its profile free. */
  readonly ended: Promise<unknown>;
  close(): void;
}

interface AttachedPage {
  readonly page: DevtoolsSession;
  readonly targetId: string;
}

interface RunningBrowser {
  readonly devtools: Devtools;
  /** Gives the exit code, or what was wrong. */
  readonly ended: Promise<number | string | null>;
  close(): void;
}

const patienceMs = 10_000;
const closesWithinMs = 5000;

/** The page's storage lies in the profile. What `prepare` does is done before the first page can be used. */
export const startBrowser = async (
  program: string,
  profile: string,
  look: BrowserLook,
  prepare: (devtools: DevtoolsSession) => Promise<unknown> = async () => undefined,
): Promise<Browser> => {
  const isNew = prepareProfile(profile);
  const giveUpAt = performance.now() + patienceMs;
  for (;;) {
    const { devtools, ended, close } = launch(program, profile, look);
    const ready = Promise.all([attachToPage(devtools, close), prepare(devtools.browser)]);
    const [attached] = await Promise.race([ready, ended.then(() => [])]).catch(() => {
      close();
      return [];
    });
    if (attached) return { ...attached, devtools: devtools.browser, isNew, ended, close };
    const reason = await ended;
    // It hands its order to an earlier browser that still has the profile, on its way out.
    if (reason !== 0 || performance.now() > giveUpAt) {
      throw new Error(`The browser that should show the game ended at once (${program}: ${reason}).`);
    }
    await wait(100);
  }
};

/** Elsewhere the system draws in the place of a missing card. */
const describeMachine = (): Machine => ({
  isRoot: process.getuid?.() === 0,
  hasGraphicsCard:
    process.platform !== 'linux' ||
    (existsSync('/dev/dri') && readdirSync('/dev/dri').some((name) => name.startsWith('renderD'))),
});

const launch = (program: string, profile: string, look: BrowserLook): RunningBrowser => {
  const browser = spawn(program, browserFlags(look, profile, describeMachine()), {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    // The terminal's Ctrl+C is for the game, which then closes the window in its order.
    detached: process.platform !== 'win32',
    // On Linux these two decide on the language and colours of dialogs and frame.
    env: { ...process.env, LANGUAGE: look.locale.replace('-', '_'), GTK_THEME: 'Adwaita:dark' },
  });
  const ended = new Promise<number | string | null>((resolve) => {
    browser.once('error', ({ message }) => resolve(message));
    browser.once('exit', (code, signal) => resolve(code ?? signal));
  });
  const [, , , toBrowser, fromBrowser] = browser.stdio;
  const devtools = connectDevtools(toBrowser as Writable, fromBrowser as Readable);
  const close = () => {
    const stuck = setTimeout(() => browser.kill('SIGKILL'), closesWithinMs);
    ended.then(() => clearTimeout(stuck));
    devtools.close();
  };
  return { devtools, ended, close };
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
  const filter = [{ type: 'page' }];
  await browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true, filter });
  const { targetId, sessionId } = await attached;
  browser.on('Target.detachedFromTarget', (gone) => {
    if (gone.sessionId === sessionId) close();
  });
  return { page: page(sessionId), targetId };
};

const prepareProfile = (profile: string): boolean => {
  const preferences = path.join(profile, 'Default', 'Preferences');
  const isNew = !existsSync(preferences);
  try {
    mkdirSync(path.dirname(preferences), { recursive: true });
    if (isNew) writeFileSync(preferences, JSON.stringify(firstPreferences));
  } catch (cause) {
    throw new Error('USER_DATA_NOT_WRITABLE', { cause });
  }
  freeFromOldName(path.join(profile, 'SingletonLock'));
  return isNew;
};

/** A browser that was killed before the computer got another name would ask the player about this lock. */
const freeFromOldName = (lock: string): void => {
  try {
    if (!readlinkSync(lock).startsWith(`${hostname()}-`)) rmSync(lock);
  } catch {
    // The usual case: there is none.
  }
};
