/** In which week of its life a company is. */
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';

const WEEK_MS = 604_800_000;

/** 1 during the first seven days, and when nobody knows when it was founded. */
export const companyAgeWeeks = (createdAt: string | null | undefined, now: ServerMs): number => {
  const age = now - parseServerTimeMs(createdAt ?? '');
  return age > 0 ? Math.floor(age / WEEK_MS) + 1 : 1;
};
