/** Computes how many weeks old a company is. */
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';

const WEEK_MS = 604_800_000;

/** Returns 1 during the first seven days, and also when the company's founding date is unknown. */
export const companyAgeWeeks = (createdAt: string | null | undefined, now: ServerMs): number => {
  const age = now - parseServerTimeMs(createdAt ?? '');
  return age > 0 ? Math.floor(age / WEEK_MS) + 1 : 1;
};
