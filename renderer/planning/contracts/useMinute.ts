import { useEffect, useState } from 'react';

const MINUTE_MS = 60_000;

/** The time, anew at each whole minute while somebody looks. */
export const useMinute = (isShown: boolean): number => {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!isShown) return;
    let timer: ReturnType<typeof setTimeout>;
    const tick = () => {
      setNow(Date.now());
      timer = setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS));
    };
    tick();
    return () => clearTimeout(timer);
  }, [isShown]);
  return now;
};
