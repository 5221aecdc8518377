/** Hands a web address to the system's own browser. No shell reads the address on the way. */
import { spawn } from 'node:child_process';
import { tmpdir } from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';
import { findBrowser } from '../chromium/findBrowser.ts';
import { windowsProgram } from './windowsProgram.ts';

type Command = readonly [program: string, ...args: string[]];

const answeredAfterMs = 3000;
// An opener that is still there after this time has become the browser itself.
const settledAfterMs = 15_000;

export const openExternal = async (url: string): Promise<void> => {
  const address = new URL(url);
  // The system would run a program behind a "file:" address.
  if (address.protocol !== 'https:' && address.protocol !== 'http:') throw new Error('NOT_A_WEB_ADDRESS');
  // On a busy machine an opener may take longer to fail. The next one still gets its turn.
  await Promise.race([openSomehow(address.href), wait(answeredAfterMs, undefined, { ref: false })]);
};

const openSomehow = async (address: string): Promise<void> => {
  for (const command of browserCommands(process.platform, address)) {
    if (await starts(command)) return;
  }
  // For root, Chromium refuses to start without this, and no opener passes it.
  if (process.getuid?.() === 0 && (await starts([findBrowser(), '--no-sandbox', address]))) return;
  throw new Error('NO_BROWSER_STARTED');
};

export const browserCommands = (platform: NodeJS.Platform, address: string): readonly Command[] => {
  if (platform === 'win32') {
    return [[windowsProgram('rundll32.exe'), 'url.dll,FileProtocolHandler', address]];
  }
  if (platform === 'darwin') return [['/usr/bin/open', address]];
  return [
    ['xdg-open', address],
    ['gio', 'open', address],
    ['x-www-browser', address],
  ];
};

const starts = ([program, ...args]: Command): Promise<boolean> =>
  new Promise((resolve) => {
    // On Windows no update could replace the program's folder while a browser started from there runs.
    const opener = spawn(program, args, { cwd: tmpdir(), detached: true, stdio: 'ignore', windowsHide: true });
    const settled = setTimeout(resolve, settledAfterMs, true).unref();
    const settle = (started: boolean): void => {
      clearTimeout(settled);
      resolve(started);
    };
    opener.once('error', () => settle(false));
    opener.once('exit', (code) => settle(code === 0));
    opener.unref();
  });
