/** Sends the page's simple requests to the server. The replies are in the save before the page gets them. */
import { createHash } from 'node:crypto';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';

export const createCompanyCallHandlers = ({ mutate }: Pick<V1Caller, 'mutate'>) =>
  ({
    'v1:account-reset-game': () => mutate('resetGame', {}, 'reset-game'),
    'v1:loan-borrow': (given) => {
      const amount = Math.floor(given);
      return mutate('loanBorrow', { amount }, `borrow:${amount}`);
    },
    'v1:loan-repay': (given) => {
      const amount = Math.floor(given);
      return mutate('loanRepay', { amount }, `repay:${amount}`);
    },
    // The fingerprint leaves out the employees' loyalties, because these might change before the request is repeated. With
    // another fingerprint, the server would settle a second week.
    'v1:settle-week': (loyalties) => mutate('settleWeek', { loyalties }, 'settle-week'),
    'v1:feedback-submit': (type, content) => {
      const digest = createHash('sha256').update(`${type}\0${content}`).digest('hex');
      return mutate('feedbackSubmit', { type, content }, `feedback:${digest}`);
    },
    'v1:airport-report': (given, reason) => {
      const airport_icao = typeof given === 'string' ? given.trim().toUpperCase() : '';
      return mutate('airportReport', { airport_icao, reason }, `airport-report:${airport_icao}:${reason}`);
    },
  }) satisfies Partial<PageCallHandlers>;
