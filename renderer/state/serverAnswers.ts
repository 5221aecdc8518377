/** Copies answers from the game server into the stores, and tells the player when an answer is missing. */
import type { ServerAnswerForSettle } from '../../bridge/channelDeclarations.ts';
import type { V1Failure, V1Success } from '../../rules/records/server/callResult.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { t } from '../texts/texts.ts';
import { refreshMovementProjection } from './movementProjection.ts';
import { usePlayerStore } from './playerStore.ts';
import { settle } from './settle.ts';
import { tellOfMissingAnswer } from './wishOutcomes.ts';

/** Updates the stores after an answer from the server. The main process has already written the answer into the save. */
export const applyServerAnswer = (data: object): void => {
  // Not every answer holds the company's money.
  const { economy } = data as { readonly economy?: ServerEconomy | null };
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  // If this fails, the wish is done all the same, and the next projection shows it.
  void runOrLogError('[server answer] projection refresh', refreshMovementProjection);
};

/**
 * Tells the player that the server's answer is missing, if the main process keeps asking for the answer. The main process does so
 * for each request that has an id. Returns whether the player has been told.
 */
export const tellPlayerIfAnswerPending = ({ requestId }: Pick<V1Failure, 'requestId'>): boolean => {
  if (requestId) tellOfMissingAnswer();
  return requestId !== undefined;
};

/**
 * Resolves to null when the wish is done, otherwise to a text that tells why not. The text is empty when the server hasn't
 * answered yet, because the player has already been told that the answer is missing.
 */
export const settleAndExplainFailure = <Data>(
  call: ServerAnswerForSettle<Data>,
  done: (data: Data, answer: V1Success<Data>) => unknown,
  refused: (refusal: V1Failure) => string | Promise<string>,
): Promise<string | null> =>
  settle<Data, string | null>(call, {
    done: async (data, answer) => {
      await done(data, answer);
      return null;
    },
    refused,
    unanswered: (failure) => (tellPlayerIfAnswerPending(failure) ? '' : t('ans_not_now')),
  });

/** Returns the data of the server's answer. Throws the error code when the server refuses or doesn't answer. */
export const readAnswerData = <Data>(question: ServerAnswerForSettle<Data>): Promise<Data> => {
  const fail = ({ code }: V1Failure): never => {
    throw new Error(code);
  };
  return settle(question, { done: (data) => data, refused: fail, unanswered: fail });
};
