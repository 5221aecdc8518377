import { createHash } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { createCompanyCallHandlers } from './companyCalls.ts';

const digest = createHash('sha256').update('bug\0It rains').digest('hex');

test.each<[(ask: ReturnType<typeof createCompanyCallHandlers>) => unknown, string, object, string]>([
  [(ask) => ask['v1:loan-borrow'](250.9), 'loanBorrow', { amount: 250 }, 'borrow:250'],
  [(ask) => ask['v1:loan-repay'](250.9), 'loanRepay', { amount: 250 }, 'repay:250'],
  [(ask) => ask['v1:settle-week']([]), 'settleWeek', { loyalties: [] }, 'settle-week'],
  [
    (ask) => ask['v1:airport-report'](' rksi ', 'NO_RUNWAY'),
    'airportReport',
    { airport_icao: 'RKSI', reason: 'NO_RUNWAY' },
    'airport-report:RKSI:NO_RUNWAY',
  ],
  [
    (ask) => ask['v1:feedback-submit']('bug', 'It rains'),
    'feedbackSubmit',
    { type: 'bug', content: 'It rains' },
    `feedback:${digest}`,
  ],
])('a call from the page is sent to the server in the form that the server expects (call: %s)', (ask, ...sent) => {
  const mutate = vi.fn();
  ask(createCompanyCallHandlers({ mutate: mutate as V1Caller['mutate'] }));
  expect(mutate).toHaveBeenCalledExactlyOnceWith(...sent);
});
