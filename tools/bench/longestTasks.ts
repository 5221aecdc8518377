/** Measures for how long the page can't react while the player looks through a large company. */
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PassThrough, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import { connectDevtools } from '../../desktop/chromium/devtoolsProtocolClient.ts';
import { type PlayerWithCompany, startGameAndFoundCompany } from '../../e2e/startGameAndFoundCompany.ts';
import { startGameServer } from '../../gameServer/startGameServer.ts';
import { growCompany } from './gameServerResponseTimes.ts';

/** The texts on the buttons, in the order in which they are pressed. `New page` is no button, but loads the page again. */
const presses = [
  'New page',
  'Inbox',
  '✕',
  'My Info',
  '← Back',
  'Company',
  'Assets',
  'Settlement',
  '✕',
  'Assignments',
  'Hub Staff',
  '✕',
  'Staff Management',
  '← Back',
  '← Back',
  'Aircraft',
  'All Owned',
  'Sort: Type',
  '← Back',
  'Aircraft Market',
  'Used Market',
  'Sell Aircraft',
  '← Back',
  'Item Shop',
  '← Back',
  'Map & Travel',
  '← Back',
  'Contracts',
  'Global Contracts',
  '← Back',
  'Leaderboard',
  '← Back',
] as const;
export type PressedButton = (typeof presses)[number];

/** For each screen the best of three rounds counts, because other programs can slow down single rounds. */
const rounds = 3;
/** The wait after each press, in which the page finishes its work. */
const settleMs = 1000;
const ledgerRows = 20_000;

const fillLedger = async (count: number): Promise<void> => {
  for (let row = 0; row < count; row += 1) {
    const created_at = new Date(Date.now() - row * 3_600_000).toISOString();
    const entry = { source_key: `bench-${row}`, type: 'MISSION_REWARD', amount: row, balance_after: row, created_at };
    const added = window.flightLogAPI.addTransaction({ ...entry, description: 'RKSI → RJTT' });
    // Waits after every hundredth row, so that the requests don't pile up.
    if (row % 100 === 0) await added;
  }
};

/** Runs in the page: waits for a button, and presses it. Sets a performance mark that tells `findLongest` when that happens. */
const press = (name: string): Promise<void> =>
  new Promise((resolve) => {
    const look = setInterval(() => {
      const layer = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document;
      const button = [...layer.querySelectorAll('button')].find(
        (each) => !each.closest('[hidden]') && `${each.ariaLabel} ${each.textContent}`.includes(name),
      );
      if (!button && name !== 'New page') return;
      clearInterval(look);
      resolve();
      setTimeout(() => {
        // `New page` loads the page again. Its mark has no name, so that `findLongest` ignores the old page's last tasks.
        performance.mark(button ? `press ${name}` : 'press ');
        if (button) button.click();
        else {
          sessionStorage.setItem('wl_continue', '1');
          void window.appAPI.reload();
        }
      });
    }, 50);
  });

/** Connects to the page without Playwright, which would listen to all messages of the page and so slow it down. */
const attach = async (profile: string) => {
  const [port, address] = readFileSync(path.join(profile, 'DevToolsActivePort'), 'utf8').split('\n');
  const socket = new WebSocket(`ws://127.0.0.1:${port}${address}`, { maxPayload: 0 });
  await once(socket, 'open');
  const fromBrowser = new PassThrough();
  socket.on('message', (text) => fromBrowser.write(`${text}\0`));
  const toBrowser = new Writable({
    decodeStrings: false,
    write: (text: string, _, done) => socket.send(text.slice(0, -1), done),
  });
  const { browser, page } = connectDevtools(toBrowser, fromBrowser);
  const { targetInfos } = await browser.send('Target.getTargets');
  const target = targetInfos.find(({ type, url }) => type === 'page' && url.startsWith('http'));
  if (!target) throw new Error('NO_PAGE');
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId: target.targetId, flatten: true });
  return { browser, page: page(sessionId), leave: () => socket.close() };
};

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** All times are in microseconds. `dur` is a task's whole length, `tdur` only the time in which its thread worked. */
  readonly ts: number;
  readonly dur?: number;
  readonly tdur?: number;
}

/** The name of the performance mark that the browser itself sets at a reload, in the last task of the old page. */
const newPage = 'unloadEventEnd';

const isMark = ({ name }: TraceEvent): boolean => name === newPage || name.startsWith('press ');

/** Returns the longest task after each press, in milliseconds. */
const findLongest = (trace: readonly TraceEvent[]): ReadonlyMap<PressedButton, number> => {
  const marks = trace.filter(isMark).sort((a, b) => a.ts - b.ts);
  const tasks = trace.filter(
    ({ name, pid, tid }) => name === 'ThreadControllerImpl::RunTask' && pid === marks[0]?.pid && tid === marks[0].tid,
  );
  const longest = new Map<PressedButton, number>();
  for (const { ts, dur = 0, tdur = 0 } of tasks) {
    // The task that presses a button counts, too. It sets the mark while it runs, so the mark is compared with the task's end.
    // `newPage` is set by the old page's last task, which doesn't count, so this mark is compared with the task's beginning.
    const mark = marks.findLast((each) => each.ts <= (each.name === newPage ? ts : ts + dur));
    const name = (mark?.name === newPage ? 'New page' : mark?.name.slice('press '.length)) as PressedButton | '' | undefined;
    if (name) longest.set(name, Math.max(longest.get(name) ?? 0, tdur / 1000));
  }
  return longest;
};

const lookAround = async (profile: string): Promise<ReadonlyMap<PressedButton, number>> => {
  const { browser, page, leave } = await attach(profile);
  const trace: TraceEvent[] = [];
  browser.on('Tracing.dataCollected', ({ value }) => {
    // The protocol's types wrongly declare every field as a string.
    for (const event of value as unknown as TraceEvent[]) {
      if (event.name === 'ThreadControllerImpl::RunTask' || isMark(event)) trace.push(event);
    }
  });
  const ended = new Promise((resolve) => browser.once('Tracing.tracingComplete', resolve));
  const traceConfig = { includedCategories: ['toplevel', 'blink.user_timing'], excludedCategories: ['*'] };
  await browser.send('Tracing.start', { traceConfig });
  for (const name of presses) {
    const expression = `(${press})(${JSON.stringify(name)})`;
    await page.send('Runtime.evaluate', { expression, awaitPromise: true });
    await wait(settleMs);
  }
  await browser.send('Tracing.end');
  await ended;
  leave();
  return findLongest(trace);
};

const readCompany = async (captain: PlayerWithCompany): Promise<ReadonlyMap<PressedButton, number>> => {
  await captain.page.evaluate(fillLedger, ledgerRows);
  await captain.reload();
  await captain.page.context().browser()?.close();
  const least = new Map<PressedButton, number>();
  for (let round = 0; round < rounds; round += 1) {
    for (const [name, ms] of await lookAround(captain.profile)) least.set(name, Math.min(least.get(name) ?? Infinity, ms));
  }
  return least;
};

/**
 * Starts the game for a company with 200 aircraft and 300 employees, and calls `measure`. The page shows the aircraft and
 * employees only after `captain.reload()`.
 */
export const measureLargeCompany = async <Figures>(
  measure: (captain: PlayerWithCompany) => Promise<Figures>,
): Promise<Figures> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'bench-company-'));
  const gameServer = await startGameServer({ folder, survivesPowerCut: false, autoSignIn: true });
  try {
    const captain = await startGameAndFoundCompany(gameServer, 'Bench Air');
    try {
      const player = gameServer.switches.log().find(({ google_sub }) => google_sub !== null)?.google_sub;
      growCompany(gameServer, player ?? '');
      return await measure(captain);
    } finally {
      await captain.leave();
    }
  } finally {
    await gameServer.close();
    rmSync(folder, { recursive: true });
  }
};

/** Returns the longest task between each press and the next one, in milliseconds of the thread's own work. */
export const timeLongestTasks = (): Promise<ReadonlyMap<PressedButton, number>> => measureLargeCompany(readCompany);
