/** A page that is busy without end hears of nothing any more, also not that the player wants to close its window. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from './browser.ts';

type RunningPage = Pick<Browser, 'ended'> & { readonly page: Pick<Browser['page'], 'send'> };

// Each look wakes the page for a moment.
const lookEveryMs = 20_000;
/** Longer than any work, also on a computer that is short of memory. */
const patienceMs = 15_000;
/** After the computer has slept, only one of these is over at once. */
const pausesOfPatience = 10;

/** Breaks off whatever the page can't end, for as long as the browser runs. */
export const freeBusyPage = async ({ page, ended }: RunningPage, haste = 1): Promise<void> => {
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
  // It also fails when the page goes, which one that is busy can't.
  const answer = page.send('Runtime.evaluate', { expression: '0' }).then(settle, settle);
  for (let left = pausesOfPatience; left > 0 && !answered; left -= 1) {
    await Promise.race([answer, wait(withinMs / pausesOfPatience, undefined, { ref: false })]);
  }
  return answered;
};
