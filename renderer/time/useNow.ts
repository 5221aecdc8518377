import { useEffect, useReducer } from 'react';
import type { ComputerClockMs, ServerMs } from '../../rules/times.ts';
import { redrawPeriodicallyWhileSeen } from '../attention.ts';
import { getUtcNow } from './utcTime.ts';

/** Renders the component again at this interval while the page is visible. With null it does nothing. */
const useRedraw = (everyMs: number | null): void => {
  const [, redraw] = useReducer((times: number) => times + 1, 0);
  useEffect(() => (everyMs === null ? undefined : redrawPeriodicallyWhileSeen(everyMs, redraw)), [everyMs]);
};

/** Returns the computer's own time, to compare with times that this computer has recorded. */
export const useNow = (everyMs: number | null): ComputerClockMs => {
  useRedraw(everyMs);
  return Date.now();
};

/** Returns the server's time, to compare with times from the server, such as the arrival of a ferry. */
export const useUtcNow = (everyMs: number | null): ServerMs => {
  useRedraw(everyMs);
  return getUtcNow();
};
