/** Asks time services for the current time, because the computer's clock may be wrong. */
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { createServerTimeClock } from '../../rules/serverTimeClock.ts';
import type { ServerMs } from '../../rules/times.ts';
import { parseAndCheckJson, shapeWithFields, text } from '../../rules/valueShapes.ts';

interface TimeSource {
  readonly name: string;
  readonly address: string;
  /** Returns milliseconds since the epoch, or NaN when the reply holds no time. */
  readonly read: (reply: string) => number;
}

const TIME_SOURCES: readonly TimeSource[] = [
  {
    name: 'world time service',
    address: `https://${outsideHosts.time}/api/timezone/Etc/UTC`,
    read: (reply) => Date.parse(parseAndCheckJson(reply, shapeWithFields({ utc_datetime: text }))?.utc_datetime ?? ''),
  },
  {
    name: 'time trace',
    address: `https://${outsideHosts.timeTrace}/cdn-cgi/trace`,
    read: (reply) => Number.parseFloat(/^ts=(.*)/m.exec(reply)?.[1] ?? '') * 1000,
  },
];

const utcClock = createServerTimeClock({ now: () => Date.now(), monotonicNow: () => performance.now() });
let offsetInitialized = false;

const parseTime = ({ name, read }: TimeSource, reply: string): number => {
  const time = read(reply);
  if (Number.isFinite(time)) return time;
  throw new Error(`${name}: parse failed`);
};

const measure = async (): Promise<void> => {
  for (const source of TIME_SOURCES) {
    try {
      const before = performance.now();
      const reply = await window.httpAPI.get(source.address);
      // The service read its clock about half-way between the request and the reply, so half of the waiting time is added.
      utcClock.set(Math.round(parseTime(source, reply) + (performance.now() - before) / 2));
      console.log(`[UTC] synced via ${source.name} (offset ${Math.round(utcClock.now() - Date.now())}ms)`);
      return;
    } catch (error) {
      console.warn(`[UTC] ${source.name} failed:`, error);
    }
  }
  console.warn('[UTC] all sources failed — using system clock');
};

/**
 * Measures how far this computer's clock is off. Until this is known, and when no service answers, the clock is taken as correct.
 */
export const initUtcOffset = async (): Promise<void> => {
  if (offsetInitialized) return;
  offsetInitialized = true;
  await measure();
};

const ASK_AGAIN_MS = 3 * 60_000;
/**
 * When the time services can be asked again. This is a time of `performance.now()`, which doesn't jump when the computer's clock
 * is changed.
 */
let askAgainAt = 0;

/** Returns milliseconds since the epoch, to compare with times from the server. */
export const getUtcNow = (): ServerMs => {
  if (utcClock.isDoubtful() && performance.now() >= askAgainAt) {
    askAgainAt = performance.now() + ASK_AGAIN_MS;
    void measure();
  }
  return utcClock.now();
};
