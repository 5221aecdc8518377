/** For developers: prints on the console when something happened, or how long it took. `appendTrace` writes into a file. */
import { appendFileSync } from 'node:fs';
import path from 'node:path';

let isOn = false;
let traceFile = '';

/** Switches the timing lines on or off. A packaged game prints none. `folder` is where the file with the lines is written. */
export const setUpTimingLog = (on: boolean, folder: string): void => {
  isOn = on;
  traceFile = path.join(folder, 'wl_trace.log');
};

export const appendTrace = (line: string): void => {
  if (!isOn) return;
  try {
    appendFileSync(traceFile, `${line}\n`);
  } catch {
    // If the file can't be written, the line is at least on the console.
  }
};

/** Logs that the page has just reached the point in its work that `label` names. */
export const logTimeOfPageStep = (label: string): void => {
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
