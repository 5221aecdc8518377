/** A player with a home folder of their own, who runs the built program. */
import { spawn } from 'node:child_process';
import { cpSync, existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from 'playwright-core';
import { findProfilesFolder } from '../desktop/chromium/browserReachableFolder.ts';
import { findBrowser } from '../desktop/chromium/findBrowser.ts';
import { removeFolder } from '../desktop/system/removeFolder.ts';
import { findProcesses, type Process } from './processes.ts';

interface Run {
  readonly pid: number;
  /** What the program has logged so far. */
  readonly log: () => string;
  readonly exitCode: Promise<number | null>;
  readonly kill: (signal: NodeJS.Signals) => void;
}

export interface RunningGame extends Run {
  readonly page: Page;
}

export interface Player {
  readonly home: string;
  /** The profile folder of the browser that shows the window. */
  readonly profile: string;
  run(environment?: NodeJS.ProcessEnv): Run;
  /** Runs the program and waits until its window shows the interface. */
  open(): Promise<RunningGame>;
  /** Returns the page of the program that is already running. */
  attach(): Promise<Page>;
  /** Returns the running processes of the program and its browser. */
  readProcesses(): Process[];
  /** Ends what still runs and removes the home folder. */
  leave(): Promise<void>;
}

const pageAddress = 'http://app.wingloom.localhost/';

/** How long a step can take before it counts as failed. Even the busiest computer needs less time. */
const patienceMs = 60_000;

/** Creates a project folder for this player alone, because the program writes files for developers into it. */
const installGame = (home: string): string => {
  const game = path.join(home, 'game');
  // Without `filter`, Node.js 22 on Windows stops copying at a path with letters beyond ASCII.
  const copied = { recursive: true, filter: () => true };
  for (const name of ['package.json', 'dist/main', 'DB']) cpSync(name, path.join(game, name), copied);
  for (const name of ['dist/pictures', 'dist/renderer', 'desktop', 'node_modules', 'renderer', 'resources', 'simulatedFlight']) {
    symlinkSync(path.resolve(name), path.join(game, name), 'junction');
  }
  return game;
};

export const createPlayer = (): Player => {
  // The folder's name is short, because the browser makes a socket in this folder, and a socket's path can have only about a
  // hundred letters.
  const home = mkdtempSync(path.join(tmpdir(), 'player-'));
  const game = installGame(home);
  const profile = path.join(
    findProfilesFolder(findBrowser(), path.join(home, 'Wingloom'), { XDG_STATE_HOME: home }, home),
    'browser',
  );
  const runs: Run[] = [];
  const attach = async () => {
    try {
      return await Promise.race([attachToGame(profile), ...runs.slice(-1).map(awaitFailure)]);
    } catch (cause) {
      throw new Error(`The program did not come up:\n${runs.at(-1)?.log()}`, { cause });
    }
  };

  const run = (environment: NodeJS.ProcessEnv = {}): Run => {
    const program = spawn(process.execPath, ['dist/main/main.js'], {
      env: {
        ...process.env,
        XDG_CONFIG_HOME: home,
        XDG_CACHE_HOME: path.join(home, 'cache'),
        XDG_STATE_HOME: home,
        APPDATA: home,
        LOCALAPPDATA: home,
        // The program that simulates flights writes its web address into this folder, where the tests read it.
        HOME: home,
        USERPROFILE: home,
        TMPDIR: home,
        TMP: home,
        TEMP: home,
        WL_DEVTOOLS: '1',
        ...environment,
      },
      cwd: game,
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

  // Only the folder's own name is searched for, since Windows can write the rest of its path in several ways.
  const readProcesses = () => findProcesses(path.basename(home));

  return {
    home,
    profile,
    run,
    readProcesses,
    attach,
    open: async () => {
      deleteDevtoolsPortFile(profile);
      const started = run();
      const page = await attach();
      await page.getByRole('heading').waitFor();
      return { ...started, page };
    },
    leave: async () => {
      for (const started of runs) started.kill('SIGKILL');
      await Promise.all(runs.map(({ exitCode }) => exitCode));
      // While the browser ends, it still writes into its profile. On Windows `removeFolder` waits for that by itself.
      if (process.platform !== 'win32') await soon(() => readProcesses().length === 0);
      await removeFolder(home);
    },
  };
};

/** Rejects when the program ends with an error, because its window won't open any more. */
const awaitFailure = ({ exitCode }: Run): Promise<never> =>
  new Promise((_, reject) => void exitCode.then((code) => code && reject(new Error(`ENDED: ${code}`))));

const portFile = (profile: string): string => path.join(profile, 'DevToolsActivePort');

/** To be called before each start: a browser that was killed leaves the address of its DevTools behind. */
export const deleteDevtoolsPortFile = (profile: string): void => rmSync(portFile(profile), { force: true });

/** Waits until the browser with this profile shows this address, and returns the page. */
const attachToPage = async (profile: string, address: string): Promise<Page> => {
  const port = await soon(() => existsSync(portFile(profile)) && readFileSync(portFile(profile), 'utf8').split('\n')[0]);
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const pages = () => browser.contexts().flatMap((context) => context.pages());
  const page = await soon(() => pages().find((one) => one.url().startsWith(address)));
  page.setDefaultTimeout(patienceMs);
  return page;
};

/** Returns the game's page in the browser with this profile, once its scripts run. */
export const attachToGame = async (profile: string): Promise<Page> => {
  const page = await attachToPage(profile, pageAddress);
  // The page is visible before its scripts run.
  await page.waitForFunction('window.appAPI !== undefined');
  return page;
};

const soon = async <Found>(find: () => Found | undefined | false | ''): Promise<Found> => {
  for (const end = performance.now() + patienceMs; performance.now() < end; await wait(20)) {
    const found = find();
    if (found) return found;
  }
  throw new Error('TIMED_OUT');
};
