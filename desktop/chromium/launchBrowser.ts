/** Starts the browser's program. */
import { spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { type BrowserLook, browserFlags } from './browserFlags.ts';
import { connectDevtools, type Devtools } from './devtools.ts';
import { machine } from './machine.ts';
import { darkTheme } from './profile.ts';

interface RunningBrowser {
  readonly devtools: Devtools;
  /** Gives the exit code, or what was wrong. */
  readonly ended: Promise<number | string | null>;
  close(): void;
  /** For one that doesn't listen. */
  kill(): void;
}

const closesWithinMs = 5000;

/**
 * The browser makes a socket in a folder of its own there, some 46 letters further down. Linux takes 107 altogether: with more,
 * the browser ends at once.
 */
const chooseTemporaryFolder = ({ TMPDIR }: NodeJS.ProcessEnv): string | undefined =>
  Buffer.byteLength(TMPDIR ?? '') > 60 ? '/tmp' : TMPDIR;

export const launchBrowser = (program: string, profile: string, look: BrowserLook): RunningBrowser => {
  const browser = spawn(program, browserFlags(look, profile, machine), {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    // The terminal's Ctrl+C is for the game, which then closes the window in its order.
    detached: process.platform !== 'win32',
    // On Linux these decide on the language and colours of dialogs and frame. Where no LANG is set, as in a container, the
    // browser would stand still over a profile whose path has letters beyond ASCII.
    env: {
      LANG: 'C.UTF-8',
      ...process.env,
      TMPDIR: chooseTemporaryFolder(process.env),
      LANGUAGE: look.locale.replace('-', '_'),
      ...darkTheme(profile),
    },
  });
  const kill = () => void browser.kill('SIGKILL');
  // Most end by themselves once nobody holds the other end of their pipes.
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
