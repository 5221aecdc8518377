import { useEffect, useState } from 'react';
import { getUtcNow } from './utcTime.ts';

const MINUTE = 60_000;

const readClock = (): string => new Date(getUtcNow()).toISOString().slice(11, 16);

/** The time of day in UTC, such as "09:05". Renders its user again with each minute. */
export const useUtcClock = (): string => {
  const [text, setText] = useState(readClock);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    // Counted anew each time: the clock may have been put right meanwhile.
    const waitForNextMinute = () => {
      timer = setTimeout(
        () => {
          setText(readClock());
          waitForNextMinute();
        },
        MINUTE - (getUtcNow() % MINUTE),
      );
    };
    waitForNextMinute();
    return () => clearTimeout(timer);
  }, []);
  return text;
};
