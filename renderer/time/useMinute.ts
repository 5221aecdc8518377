import { useEffect, useState } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { isSeen } from '../attention.ts';
import { eachMinute } from './eachMinute.ts';
import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;

/** The time, anew at each whole minute while somebody looks, else only this often. */
export const useMinute = (isShown = true, unseenMs = Number.POSITIVE_INFINITY): ServerMs => {
  const [now, setNow] = useState(getUtcNow);
  useEffect(() => {
    if (!isShown) return;
    const look = () => {
      const time = getUtcNow();
      const stepMs = isSeen() ? MINUTE_MS : unseenMs;
      setNow((before) => (Math.floor(before / stepMs) === Math.floor(time / stepMs) ? before : time));
    };
    look();
    return eachMinute(look);
  }, [isShown, unseenMs]);
  return now;
};

/** In UTC, such as "09:05". */
export const timeOfDay = (time: number): string => (Number.isFinite(time) ? new Date(time).toISOString().slice(11, 16) : '—');

/** The time of day in UTC. Renders its user again with each minute. */
export const useUtcClock = (): string => timeOfDay(useMinute());
