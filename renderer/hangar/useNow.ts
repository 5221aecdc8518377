import { useEffect, useState } from 'react';

/** Milliseconds since the epoch; its user is drawn again each time. Null: there is nothing to count. */
export const useNow = (everyMs: number | null): number => {
  const [, setLooks] = useState(0);
  useEffect(() => {
    const timer = everyMs === null ? undefined : setInterval(() => setLooks((looks) => looks + 1), everyMs);
    return () => clearInterval(timer);
  }, [everyMs]);
  return Date.now();
};

/** "62:05", never below "0:00". */
export const formatMmSs = (ms: number): string => {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
};
