/** Opens a web address in the system's own browser. No shell is involved, since it could run parts of the address as commands. */
import { spawn } from 'node:child_process';
import { tmpdir } from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';
import { findBrowser } from '../chromium/findBrowser.ts';
import { getSystem32ProgramPath } from './getSystem32ProgramPath.ts';

type Command = readonly [program: string, ...args: string[]];

const answeredAfterMs = 3000;
// A command that still runs after this time has become the browser itself, so the browser counts as started.
const settledAfterMs = 15_000;

export const openExternal = async (url: string): Promise<void> => {
  const address = new URL(url);
  // With a "file:" address, the system could start a program instead of opening a page.
  if (address.protocol !== 'https:' && address.protocol !== 'http:') throw new Error('NOT_A_WEB_ADDRESS');
  // The caller waits at most `answeredAfterMs`. If a command fails only after that, the next command is still tried.
  await Promise.race([openSomehow(address.href), wait(answeredAfterMs, undefined, { ref: false })]);
};

const openSomehow = async (address: string): Promise<void> => {
  for (const command of browserCommands(process.platform, address)) {
    if (await starts(command)) return;
  }
  // For root, Chromium starts only with `--no-sandbox`, which none of the usual programs pass.
  if (process.getuid?.() === 0 && (await starts([findBrowser(), '--no-sandbox', address]))) return;
  throw new Error('NO_BROWSER_STARTED');
};

export const browserCommands = (platform: NodeJS.Platform, address: string): readonly Command[] => {
  if (platform === 'win32') {
    return [[getSystem32ProgramPath('rundll32.exe'), 'url.dll,FileProtocolHandler', address]];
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
    // The browser's working folder is the temporary folder. If it were the program's folder, updates couldn't replace that folder
    // on Windows.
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
