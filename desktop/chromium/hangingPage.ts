/** Interrupts a page that hangs in an endless loop. Otherwise the player couldn't even close its window. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from './startBrowser.ts';

type RunningPage = Pick<Browser, 'ended'> & Record<'page' | 'devtools', Pick<Browser['page'], 'send'>>;

// How often the page is checked. There shouldn't be more checks, since each one wakes the page for a moment.
const lookEveryMs = 20_000;
/**
 * A page counts as hanging when it hasn't answered for this long, and has kept the processor busy for at least half of that. No
 * real work takes so long. Otherwise the page only stands still, because the computer sleeps or is short of memory. If its script
 * were interrupted then, the page might never react to clicks again.
 */
const patienceMs = 15_000;

/** Interrupts the page's script whenever it hangs, until the browser ends. Tests shorten the waits with `haste`. */
export const interruptHangingPage = async (browser: RunningPage, haste = 1): Promise<void> => {
  let isOver = false;
  browser.ended.then(() => {
    isOver = true;
  });
  while (!isOver) {
    await wait(lookEveryMs / haste, undefined, { ref: false });
    if ((await answers(browser, patienceMs / haste)) || isOver) continue;
    console.error('[window] The page was busy without end: what it did is broken off.');
    await browser.page.send('Runtime.terminateExecution').catch(() => undefined);
  }
};

const answers = async ({ page, devtools }: RunningPage, withinMs: number): Promise<boolean> => {
  let answered = false;
  const settle = () => {
    answered = true;
  };
  // A failure counts as an answer, too, since it means that the page is gone, and not that it hangs.
  const answer = page.send('Runtime.evaluate', { expression: '0' }).then(settle, settle);
  let before: number;
  do {
    before = await readProcessorMs(devtools);
    await Promise.race([answer, wait(withinMs, undefined, { ref: false })]);
  } while (!answered && (await readProcessorMs(devtools)) - before < withinMs / 2);
  return answered;
};

/** Returns for how long the browser's pages have kept the processor busy since they were opened. */
const readProcessorMs = async (devtools: RunningPage['devtools']): Promise<number> => {
  const { processInfo } = await devtools.send('SystemInfo.getProcessInfo').catch(() => ({ processInfo: [] }));
  return processInfo.reduce((sum, { type, cpuTime }) => (type === 'renderer' ? sum + cpuTime * 1000 : sum), 0);
};
