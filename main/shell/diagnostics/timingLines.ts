/** For developers: lines on the console that tell how long something took. */

let isOn = false;

/** A packaged game prints none. */
export const switchTimingLines = (on: boolean): void => {
  isOn = on;
};

const given = (extra: unknown): readonly unknown[] => (extra === undefined ? [] : [extra]);

export const logOpLatency = (label: string, startedAtMs: number, extra?: unknown): void => {
  if (isOn) console.log(`[latency] ${label} ${Date.now() - startedAtMs}ms`, ...given(extra));
};

export const logOpTs = (label: string, extra?: unknown): void => {
  const now = Date.now();
  if (isOn) console.log(`[ts] ${label} epochMs=${now} iso=${new Date(now).toISOString()}`, ...given(extra));
};
