/** Measures the main process's memory while the player looks through a large company. */
import { readFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { measureLargeCompany } from './longestTasks.ts';

const rounds = 10;
const screenMs = 500;

/** Returns the process's resident memory in megabytes, which includes the loaded parts of program files. Works only on Linux. */
export const measureMemory = (): Promise<number> =>
  measureLargeCompany(async (captain) => {
    await captain.reload();
    for (let round = 0; round < rounds; round += 1) {
      for (const screen of ['Aircraft', '← Back', 'Company', '← Back']) {
        await captain.press(screen);
        await wait(screenMs);
      }
    }
    const [, kilobytes] = /^VmRSS:\s*(\d+)/m.exec(readFileSync(`/proc/${captain.pid}/status`, 'utf8')) ?? [];
    return Number(kilobytes) / 1024;
  });
