/** A player with a home folder of their own, who runs the built program. */
import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from 'playwright-core';

interface Run {
  readonly pid: number;
  /** What the program has logged so far. */
  readonly log: () => string;
  readonly exitCode: Promise<number | null>;
  readonly kill: (signal: NodeJS.Signals) => void;
}

export interface Session extends Run {
  readonly page: Page;
}

export interface Player {
  readonly home: string;
  /** Of the program's browser. */
  readonly profile: string;
  run(environment?: NodeJS.ProcessEnv): Run;
  /** Runs the program and waits until its window shows the interface. */
  open(): Promise<Session>;
  /** Gives the page of the program that runs already. */
  attach(): Promise<Page>;
  /** Ends what still runs and removes the home folder. */
  leave(): Promise<void>;
}

const pageAddress = 'http://app.wingloom.localhost/';

export const createPlayer = (): Player => {
  const home = mkdtempSync(path.join(tmpdir(), 'wingloom-player-'));
  const profile = path.join(home, 'Wingloom', 'browser');
  const runs: Run[] = [];
  const attach = () => attachToPage(profile, pageAddress);

  const run = (environment: NodeJS.ProcessEnv = {}): Run => {
    const program = spawn(process.execPath, ['dist/main/main.js'], {
      env: {
        ...process.env,
        XDG_CONFIG_HOME: home,
        XDG_CACHE_HOME: path.join(home, 'cache'),
        APPDATA: home,
        // The simulated flight keeps there how to find it.
        ...{ HOME: home, USERPROFILE: home },
        ...{ TMPDIR: home, TMP: home, TEMP: home },
        WL_DEVTOOLS: '1',
        ...environment,
      },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    let log = '';
    for (const stream of [program.stdout, program.stderr]) {
      stream.setEncoding('utf8').on('data', (text: string) => {
        log += text;
      });
    }
    const exitCode = new Promise<number | null>((resolve) => {
      program.on('close', resolve);
    });
    const { pid } = program;
    if (pid === undefined) throw new Error('NOT_STARTED');
    const started: Run = { pid, log: () => log, exitCode, kill: (signal) => program.kill(signal) };
    runs.push(started);
    return started;
  };

  return {
    home,
    profile,
    run,
    attach,
    open: async () => {
      forgetDevtools(profile);
      const started = run();
      try {
        const page = await attach();
        await page.getByRole('heading').waitFor();
        return { ...started, page };
      } catch (cause) {
        throw new Error(`The program did not come up:\n${started.log()}`, { cause });
      }
    },
    leave: async () => {
      for (const started of runs) started.kill('SIGKILL');
      await Promise.all(runs.map(({ exitCode }) => exitCode));
      // The browser is still writing to its profile while it ends.
      await rm(home, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 });
    },
  };
};

const portFile = (profile: string): string => path.join(profile, 'DevToolsActivePort');

/** To be called before each start: a browser that was killed leaves the address of its DevTools behind. */
export const forgetDevtools = (profile: string): void => rmSync(portFile(profile), { force: true });

/** Gives the page with this address as soon as the browser that runs with this profile shows it. */
export const attachToPage = async (profile: string, address: string): Promise<Page> => {
  const port = await soon(() => existsSync(portFile(profile)) && readFileSync(portFile(profile), 'utf8').split('\n')[0]);
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const pages = () => browser.contexts().flatMap((context) => context.pages());
  return soon(() => pages().find((page) => page.url().startsWith(address)));
};

const soon = async <Found>(find: () => Found | undefined | false | ''): Promise<Found> => {
  for (const end = Date.now() + 20_000; Date.now() < end; await wait(10)) {
    const found = find();
    if (found) return found;
  }
  throw new Error('TIMED_OUT');
};
