/** The time in UTC, also on a machine whose clock is wrong. */

import { outsideHosts } from '../../../rules/outsideHosts.ts';
import { fields, readStored, text } from '../../../rules/shapes.ts';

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

let utcOffsetMs = 0;
let offsetInitialized = false;

const parseTime = ({ name, read }: TimeSource, reply: string): number => {
  const time = read(reply);
  if (Number.isFinite(time)) return time;
  throw new Error(`${name}: parse failed`);
};

/** Smaller ones are the clock's own corrections. */
const CLOCK_STEP_MS = 60_000;

/** Jumps when somebody sets the clock, on some systems after a sleep too. */
const readStep = (): number => Date.now() - performance.now();

/** At the last measurement. Null before it. */
let measuredStep: number | null = null;

const measure = async (): Promise<void> => {
  for (const source of TIME_SOURCES) {
    try {
      const before = Date.now();
      const reply = await window.httpAPI.get(source.address);
      // The reply was written half-way there and back.
      const halfway = (before + Date.now()) / 2;
      utcOffsetMs = parseTime(source, reply) - halfway;
      measuredStep = readStep();
      console.log(`[UTC] synced via ${source.name} (offset ${Math.round(utcOffsetMs)}ms)`);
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

/** In milliseconds since the epoch. */
export const getUtcNow = (): number => {
  const step = readStep();
  if (measuredStep !== null && Math.abs(step - measuredStep) > CLOCK_STEP_MS) {
    measuredStep = step;
    void measure();
  }
  return Date.now() + utcOffsetMs;
};
