/** `npm run bench`: the figures that the game is to hold, one line each. */
import { spawn } from 'node:child_process';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { findBrowser } from '../desktop/chromium/findBrowser.ts';
import { attachToPage, createPlayer, forgetDevtools, type Player } from '../e2e/player.ts';
import { setUp } from './steps.mjs';

/**
 * Sorts a copy. With an even count it takes the upper of the two middle values, so 4, 1, 3, 2
 * gives 3. An empty list gives NaN.
 */
const median = (values: readonly number[]): number => [...values].sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN;

/**
 * NaN counts as missed, since no comparison with it is true. A missed aim is only printed and
 * doesn't stop the run.
 */
const report = (what: string, value: number, aim: number, unit: string, detail = '') =>
  console.log(`${value <= aim ? 'holds ' : 'MISSED'} ${what}: ${value.toFixed(2)}${unit}, aim ${aim}${unit}${detail}`);

/** In milliseconds of the wall clock. */
const readFirstFrame = (page: Page): Promise<number> =>
  page.evaluate(
    () =>
      new Promise((resolve) => {
        // The page may have painted before this runs. With buffered, the observer also gets
        // entries from before it existed.
        new PerformanceObserver((list) => {
          const [first] = list.getEntriesByName('first-contentful-paint');
          // Adding timeOrigin turns the page's relative time into wall-clock time, which can be
          // compared with Date.now() in this process.
          if (first) resolve(performance.timeOrigin + first.startTime);
        }).observe({ type: 'paint', buffered: true });
      }),
  );

const timeProgram = async (player: Player): Promise<number> => {
  const startedAt = Date.now();
  const session = await player.open();
  const firstFrame = await readFirstFrame(session.page);
  session.kill('SIGTERM');
  // Waits for the exit, so that the closing program doesn't slow the next measurement down.
  await session.exitCode;
  return firstFrame - startedAt;
};

/** The same browser, showing one word in an app window. */
const timeEmptyWindow = async ({ home }: Player): Promise<number> => {
  const profile = path.join(home, 'empty');
  const address = 'data:text/html,empty';
  // Port 0 lets the browser choose a free port, so the page is looked up by profile and address
  // instead.
  const flags = ['--no-first-run', '--remote-debugging-port=0', `--user-data-dir=${profile}`, `--app=${address}`];
  // Chromium refuses to start as root with its sandbox on. Windows has no getuid, hence the
  // optional call.
  if (process.getuid?.() === 0) flags.push('--no-sandbox');
  if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) flags.push('--headless');
  forgetDevtools(profile);
  const startedAt = Date.now();
  const browser = spawn(findBrowser(), flags, { stdio: 'ignore' });
  const page = await attachToPage(profile, address);
  const firstFrame = await readFirstFrame(page);
  // Listens before the kill, so that the event can't be missed.
  const ended = new Promise((resolve) => browser.on('close', resolve));
  browser.kill();
  await ended;
  return firstFrame - startedAt;
};

/**
 * Both kinds of start take turns, so a slow spell of the computer affects both. The result is a
 * ratio: 600 ms against 500 ms is 1.2 and holds, 800 ms is 1.6 and misses.
 */
const benchStart = async (player: Player) => {
  const program: number[] = [];
  const empty: number[] = [];
  // The first round fills the caches and doesn't count.
  for (let round = 0; round < 8; round += 1) {
    program.push(await timeProgram(player));
    empty.push(await timeEmptyWindow(player));
  }
  const [ours, theirs] = [program, empty].map((times) => median(times.slice(1)));
  if (!ours || !theirs) throw new Error('NO_FRAMES');
  const detail = ` (${ours.toFixed(0)} ms against ${theirs.toFixed(0)} ms)`;
  report('first frame, against an empty app window', ours / theirs, 1.5, ' times', detail);
};

const benchBridge = async (player: Player) => {
  const { page } = await player.open();
  // This function runs inside the page, where median doesn't exist, so it returns the raw times.
  const [requests, blockingCalls] = await page.evaluate(async () => {
    const time = async (call: () => unknown) => {
      const times: number[] = [];
      // Ten at a time: a page's clock is a coarse one.
      for (let round = 0; round < 100; round += 1) {
        const startedAt = performance.now();
        for (let one = 0; one < 10; one += 1) await call();
        times.push((performance.now() - startedAt) / 10);
      }
      return times;
    };
    return [
      // Both are answered at once, whatever the save holds.
      await time(() => window.simAPI.getCurrentStatus().catch(() => null)),
      await time(() => window.gameStateAPI.writeProgressSync('bench', '', 'no epoch')),
    ];
  });
  report('request over the bridge and back, median', median(requests ?? []), 0.5, ' ms');
  report('synchronous call, median', median(blockingCalls ?? []), 3, ' ms');
};

// Exits before a player exists, so there is nothing to clean up yet.
if (!(await setUp())) process.exit(1);
const player = createPlayer();
try {
  await benchStart(player);
  await benchBridge(player);
} finally {
  await player.leave();
}
