/** For developers: lines on the console that tell how long something took. They print nothing yet. */

export const logOpLatency = (_label: string, _startedAtMs: number, _extra?: unknown): void => undefined;

export const logOpTs = (_label: string, _extra?: unknown): void => undefined;
