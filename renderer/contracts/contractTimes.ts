import { parseServerTimeMs, type ServerMs, twoDigits } from '../../rules/times.ts';
import { hoursAndMinutes, splitMinutes } from '../texts/durations.ts';

/** Returns a text such as "01h 30m". */
export const expectedFlightTimeText = (seconds: number): string => {
  const { h, m } = splitMinutes(Math.round(seconds / 60));
  return `${twoDigits(h)}h ${twoDigits(m)}m`;
};

/** Returns how long the contract is still on the board, such as "1h 1m" or "5m". */
export const remainingText = (expiresAt: string, now: ServerMs): string => {
  const seconds = Math.ceil((parseServerTimeMs(expiresAt) - now) / 1000);
  return Number.isNaN(seconds) ? '—' : hoursAndMinutes(seconds / 60, 'h', 'm');
};
