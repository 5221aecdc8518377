/** Starts the browser's process, and connects to it over two pipes. */
import { spawn } from 'node:child_process';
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

export const launchBrowser = (program: string, profile: string, options: BrowserFlagOptions): RunningBrowser => {
  const browser = spawn(program, browserFlags(options, profile, computerFactsForBrowserStart), {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    // Without `detached`, Ctrl+C in the terminal would end the browser before the game has closed the window properly.
    detached: process.platform !== 'win32',
    // On Linux these variables choose the language and colours of the browser's dialogs and window frame. Without any `LANG`, as
    // in a container, the browser would hang when the path of its profile has letters beyond ASCII.
    env: {
      LANG: 'C.UTF-8',
      ...process.env,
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
