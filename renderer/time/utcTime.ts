/** The time in UTC, also on a machine whose clock is wrong. */
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { createServerTime } from '../../rules/serverTime.ts';
import { fields, readStored, text } from '../../rules/shapes.ts';
import type { ServerMs } from '../../rules/times.ts';

interface TimeSource {
  readonly name: string;
  readonly address: string;
  /** In milliseconds since the epoch; not a number when the reply tells none. */
  readonly read: (reply: string) => number;
}

const TIME_SOURCES: readonly TimeSource[] = [
  {
    name: 'world time service',
    address: `https://${outsideHosts.time}/api/timezone/Etc/UTC`,
    read: (reply) => Date.parse(readStored(reply, fields({ utc_datetime: text }))?.utc_datetime ?? ''),
  },
  {
    name: 'time trace',
    address: `https://${outsideHosts.timeTrace}/cdn-cgi/trace`,
    read: (reply) => Number.parseFloat(/^ts=(.*)/m.exec(reply)?.[1] ?? '') * 1000,
  },
];

const utcClock = createServerTime({ now: () => Date.now(), monotonicNow: () => performance.now() });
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
      // The reply was written half-way there and back.
      utcClock.set(Math.round(parseTime(source, reply) + (performance.now() - before) / 2));
      console.log(`[UTC] synced via ${source.name} (offset ${Math.round(utcClock.now() - Date.now())}ms)`);
      return;
    } catch (error) {
      console.warn(`[UTC] ${source.name} failed:`, error);
    }
  }
  console.warn('[UTC] all sources failed — using system clock');
};

/** Finds out how far this machine's clock is off. Until then, and when nobody answers, it is believed. */
export const initUtcOffset = async (): Promise<void> => {
  if (offsetInitialized) return;
  offsetInitialized = true;
  await measure();
};

const ASK_AGAIN_MS = 3 * 60_000;
/** By the monotonic clock. */
let askAgainAt = 0;

/** In milliseconds since the epoch, for whatever the server has dated. */
export const getUtcNow = (): ServerMs => {
  if (utcClock.isDoubtful() && performance.now() >= askAgainAt) {
    askAgainAt = performance.now() + ASK_AGAIN_MS;
    void measure();
  }
  return utcClock.now();
};
