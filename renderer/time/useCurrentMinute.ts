import { useEffect, useState } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { isWindowVisible } from '../attention.ts';
import { callEachMinute } from './callEachMinute.ts';
import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;

/**
 * Returns the time, updated every minute while the page is visible, otherwise at most every `unseenMs` milliseconds. While
 * `isShown` is false, the time isn't updated.
 */
export const useCurrentMinute = (isShown = true, unseenMs = Number.POSITIVE_INFINITY): ServerMs => {
  const [now, setNow] = useState(getUtcNow);
  useEffect(() => {
    if (!isShown) return;
    const look = () => {
      const time = getUtcNow();
      const stepMs = isWindowVisible() ? MINUTE_MS : unseenMs;
      setNow((before) => (Math.floor(before / stepMs) === Math.floor(time / stepMs) ? before : time));
    };
    look();
    return callEachMinute(look);
  }, [isShown, unseenMs]);
  return now;
};

/** Returns the time of day in UTC, such as "09:05". */
export const formatTimeOfDay = (time: number): string =>
  Number.isFinite(time) ? new Date(time).toISOString().slice(11, 16) : '—';

/** Returns the time of day in UTC, and renders the component again every minute. */
export const useUtcClock = (): string => formatTimeOfDay(useCurrentMinute());
