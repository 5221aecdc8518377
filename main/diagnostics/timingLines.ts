/** For developers: lines on the console that tell how long something took, and those that are kept in a file. */
import { appendFileSync } from 'node:fs';
import path from 'node:path';

let isOn = false;
let traceFile = '';

/** A packaged game prints none. `folder`: the application's. */
export const switchTimingLines = (on: boolean, folder: string): void => {
  isOn = on;
  traceFile = path.join(folder, 'wl_trace.log');
};

export const appendTrace = (line: string): void => {
  if (!isOn) return;
  try {
    appendFileSync(traceFile, `${line}\n`);
  } catch {
    // The console has it too.
  }
};

/** A moment in the page. */
export const markPageMoment = (label: string): void => {
  const now = Date.now();
  logOpTs(`renderer:${label}`);
  appendTrace(`[diag] ${new Date(now).toISOString()} epochMs=${now} mark=renderer:${label}`);
};

const given = (extra: unknown): readonly unknown[] => (extra === undefined ? [] : [extra]);

export const logOpLatency = (label: string, startedAtMs: number, extra?: unknown): void => {
  if (isOn) console.log(`[latency] ${label} ${Date.now() - startedAtMs}ms`, ...given(extra));
};

export const logOpTs = (label: string, extra?: unknown): void => {
  const now = Date.now();
  if (isOn) console.log(`[ts] ${label} epochMs=${now} iso=${new Date(now).toISOString()}`, ...given(extra));
};
