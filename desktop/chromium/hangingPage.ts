/** Interrupts a page that hangs in an endless loop. Otherwise the player couldn't even close its window. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from './startBrowser.ts';

type RunningPage = Pick<Browser, 'ended'> & { readonly page: Pick<Browser['page'], 'send'> };

// How often the page is checked. There shouldn't be more checks, since each one wakes the page for a moment.
const lookEveryMs = 20_000;
/**
 * How long a check waits for the page's answer before the page counts as hanging. No real work takes so long, even on a computer
 * that is short of memory.
 */
const patienceMs = 15_000;
/**
 * `patienceMs` is split into this many waits, because a wait ends early if the computer sleeps during it. After the sleep, the
 * page can still answer during the other waits.
 */
const pausesOfPatience = 10;

/** Interrupts the page's script whenever it hangs, until the browser ends. Tests shorten the waits with `haste`. */
export const interruptHangingPage = async ({ page, ended }: RunningPage, haste = 1): Promise<void> => {
  let isOver = false;
  ended.then(() => {
    isOver = true;
  });
  while (!isOver) {
    await wait(lookEveryMs / haste, undefined, { ref: false });
    if ((await answers(page, patienceMs / haste)) || isOver) continue;
    console.error('[window] The page was busy without end: what it did is broken off.');
    await page.send('Runtime.terminateExecution').catch(() => undefined);
  }
};

const answers = async (page: RunningPage['page'], withinMs: number): Promise<boolean> => {
  let answered = false;
  const settle = () => {
    answered = true;
  };
  // A failure counts as an answer, too, since it means that the page is gone, and not that it hangs.
  const answer = page.send('Runtime.evaluate', { expression: '0' }).then(settle, settle);
  for (let left = pausesOfPatience; left > 0 && !answered; left -= 1) {
    await Promise.race([answer, wait(withinMs / pausesOfPatience, undefined, { ref: false })]);
  }
  return answered;
};
