import { useEffect, useReducer } from 'react';
import type { LocalMs, ServerMs } from '../../rules/times.ts';
import { redrawWhileSeen } from '../attention.ts';
import { getUtcNow } from './utcTime.ts';

/** Its user is drawn again each time, while somebody looks. Null: there is nothing to count. */
const useRedraw = (everyMs: number | null): void => {
  const [, redraw] = useReducer((times: number) => times + 1, 0);
  useEffect(() => (everyMs === null ? undefined : redrawWhileSeen(everyMs, redraw)), [everyMs]);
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
