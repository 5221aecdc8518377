import { useEffect, useState } from 'react';
import type { LocalMs, ServerMs } from '../../rules/times.ts';
import { getUtcNow } from './utcTime.ts';

/** Its user is drawn again each time. Null: there is nothing to count. */
const useRedraw = (everyMs: number | null): void => {
  const [, setLooks] = useState(0);
  useEffect(() => {
    const timer = everyMs === null ? undefined : setInterval(() => setLooks((looks) => looks + 1), everyMs);
    return () => clearInterval(timer);
  }, [everyMs]);
};

/** For what this machine has dated. */
export const useNow = (everyMs: number | null): LocalMs => {
  useRedraw(everyMs);
  return Date.now();
};

/** For what the server has dated, flights without a mission among them. */
export const useUtcNow = (everyMs: number | null): ServerMs => {
  useRedraw(everyMs);
  return getUtcNow();
};
