/** Starts the browser's process, and connects to it over two pipes. */
import { spawn, spawnSync } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { type BrowserFlagOptions, browserFlags } from './browserFlags.ts';
import { computerFactsForBrowserStart } from './computerFactsForBrowserStart.ts';
import { connectDevtools, type Devtools } from './devtoolsProtocolClient.ts';
import { darkThemeEnvironmentVariables } from './profile.ts';

interface RunningBrowser {
  readonly devtools: Devtools;
  /** Resolves with the exit code, or with the signal or error that ended the browser. */
  readonly ended: Promise<number | string | null>;
  close(): void;
  /** Ends a browser that doesn't react to `close`. */
  kill(): void;
}

const closesWithinMs = 5000;

/**
 * Returns `/tmp` when the path in `TMPDIR` is too long. The browser makes a socket in this folder, with a path that is some 46
 * bytes longer. Linux allows 107 bytes. With a longer path, the browser would end at once.
 */
const chooseTemporaryFolder = ({ TMPDIR }: NodeJS.ProcessEnv): string | undefined =>
  Buffer.byteLength(TMPDIR ?? '') > 60 ? '/tmp' : TMPDIR;

/**
 * Returns false when the path has letters beyond ASCII, and the player's language isn't installed. The browser would then hang.
 */
const canReadPath = (profile: string): boolean => {
  if (process.platform !== 'linux' || /^[ -~]*$/.test(profile)) return true;
  const { stdout, stderr } = spawnSync('locale', ['charmap'], { encoding: 'utf8' });
  return stdout === 'UTF-8\n' && stderr === '';
};

export const launchBrowser = (program: string, profile: string, options: BrowserFlagOptions): RunningBrowser => {
  const browser = spawn(program, browserFlags(options, profile, computerFactsForBrowserStart), {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    // Without `detached`, Ctrl+C in the terminal would end the browser before the game has closed the window properly.
    detached: process.platform !== 'win32',
    // On Linux these variables choose the language and colours of the browser's dialogs and window frame.
    env: {
      LANG: 'C.UTF-8',
      ...process.env,
      // This language is always installed, but the browser's dialogs can then be in English. So it is only used when it must be.
      ...(!canReadPath(profile) && { LC_ALL: 'C.UTF-8' }),
      TMPDIR: chooseTemporaryFolder(process.env),
      LANGUAGE: options.locale.replace('-', '_'),
      ...darkThemeEnvironmentVariables(profile),
    },
  });
  const kill = () => void browser.kill('SIGKILL');
  // Most browsers end by themselves when the game does, because their pipes break. This ends the others.
  process.once('exit', kill);
  const ended = new Promise<number | string | null>((resolve) => {
    browser.once('error', ({ message }) => resolve(message));
    browser.once('exit', (code, signal) => resolve(code ?? signal));
  });
  ended.then(() => process.off('exit', kill));
  const [, , , toBrowser, fromBrowser] = browser.stdio;
  const devtools = connectDevtools(toBrowser as Writable, fromBrowser as Readable);
  const close = () => {
    const stuck = setTimeout(kill, closesWithinMs);
    ended.then(() => clearTimeout(stuck));
    devtools.close();
  };
  return { devtools, ended, close, kill };
};
