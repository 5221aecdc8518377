/** Time as the main process sees it. A test passes a clock that it moves itself. */
import { AsyncLocalStorage } from 'node:async_hooks';
import { createServerTime } from '../rules/serverTime.ts';
import { parseServerTimeMs, type ServerMs } from '../rules/times.ts';

export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Milliseconds that only grow, whatever happens to the system time. */
  monotonicNow(): number;
  /** Calls once after this many milliseconds, on nobody's behalf. The returned function cancels that. */
  after(ms: number, call: () => void): () => void;
  /** As `after`, where the time is somebody else's: he may need all of it, while a test shortens the program's own pauses. */
  giveUpAfter(ms: number, call: () => void): () => void;
}

/** Whoever sets a timer may have signed out when it is due: it must not go on in his name. */
const onNobodysBehalf = AsyncLocalStorage.snapshot();

const after: Clock['after'] = (ms, call) => {
  const timer = setTimeout(onNobodysBehalf, ms, call);
  return () => clearTimeout(timer);
};

export const systemClock: Clock = {
  now: Date.now,
  monotonicNow: () => performance.now(),
  after,
  giveUpAfter: after,
};

/** That of the whole program: it hears the time from the server too. */
export interface GameClock extends Clock {
  /** For whatever the server has dated, and for the flights that it ends. */
  serverNow(): ServerMs;
  /** Takes the time of an answer that has just come. What isn't one changes nothing. */
  hearServerTime(text: unknown): void;
}

export const followServerTime = (machine: Clock): GameClock => {
  const time = createServerTime(machine);
  return {
    ...machine,
    serverNow: time.now,
    hearServerTime: (text) => {
      const told = parseServerTimeMs(String(text));
      if (Number.isFinite(told)) time.set(told);
    },
  };
};
