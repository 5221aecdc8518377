/** What every answer of the game server means to the stores, and what the player reads while one is missing. */
import type { SealedAnswer } from '../../bridge/table.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import type { V1Failure, V1Success } from '../../rules/records/server/result.ts';
import { t } from '../texts/texts.ts';
import { tellOfMissingAnswer } from './lateNews.ts';
import { refreshMovementProjection } from './movementProjection.ts';
import { usePlayerStore } from './playerStore.ts';
import { settle } from './settle.ts';

/** What the server has booked is in the save before the page hears of it: the stores follow. */
export const takeOver = (data: object): void => {
  // Not every answer tells of money.
  const { economy } = data as { readonly economy?: ServerEconomy | null };
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  refreshMovementProjection();
};

/**
 * True when the request got as far as having an id: the main process goes on asking, and tells what became of it. The
 * player has then read that.
 */
export const tellIfAskedAgain = ({ requestId }: Pick<V1Failure, 'requestId'>): boolean => {
  if (requestId) tellOfMissingAnswer();
  return requestId !== undefined;
};

/** Null once it is done. Otherwise why it isn't, in words; empty when the answer is missing, and the player knows. */
export const doneOrReason = <Data>(
  call: SealedAnswer<Data>,
  done: (data: Data, answer: V1Success<Data>) => unknown,
  refused: (refusal: V1Failure) => string | Promise<string>,
): Promise<string | null> =>
  settle<Data, string | null>(call, {
    done: async (data, answer) => {
      await done(data, answer);
      return null;
    },
    refused,
    unanswered: (failure) => (tellIfAskedAgain(failure) ? '' : t('ans_not_now')),
  });

/** For questions that change nothing. Fails with the code when there is no answer, for whatever reason. */
export const dataOf = <Data>(question: SealedAnswer<Data>): Promise<Data> => {
  const fail = ({ code }: V1Failure): never => {
    throw new Error(code);
  };
  return settle(question, { done: (data) => data, refused: fail, unanswered: fail });
};
