import { useEffect, useState } from 'react';
import type { ServerMs } from '../../rules/times.ts';
import { getUtcNow } from './utcTime.ts';

const MINUTE_MS = 60_000;

/** The time, anew at each whole minute while somebody looks. */
export const useMinute = (isShown: boolean): ServerMs => {
  const [now, setNow] = useState(getUtcNow);
  useEffect(() => {
    if (!isShown) return;
    let timer: ReturnType<typeof setTimeout>;
    const tick = () => {
      setNow(getUtcNow());
      timer = setTimeout(tick, MINUTE_MS - (getUtcNow() % MINUTE_MS));
    };
    tick();
    return () => clearTimeout(timer);
  }, [isShown]);
  return now;
};
