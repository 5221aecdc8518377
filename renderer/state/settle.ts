/**
 * `settle` is the only way to read an answer from the game server. Its caller has to handle each possible outcome, so that the
 * player learns of every one.
 */
import type { ServerAnswerForSettle } from '../../bridge/channelDeclarations.ts';
import type { V1Failure, V1Result, V1Success } from '../../rules/records/server/callResult.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';
import { runWithoutDuplicateSteps } from './stepsAfterAnswer.ts';
import { useGameEntryStatus } from './useGameEntryStatus.ts';
import { tellPlayerIfDiskFull } from './wishOutcomes.ts';

type MaybeLater<Result> = Result | Promise<Result>;

interface Outcomes<Data, Result> {
  /**
   * Called when the server has booked the wish. The same code handles late answers, so it must use only the answer and the
   * stores, and not a dialog that might be closed by then.
   */
  readonly done: (data: Data, answer: V1Success<Data>) => MaybeLater<Result>;
  /** Called when the server refuses the wish for good. Nothing was booked, and the player should read why. */
  readonly refused: (refusal: V1Failure) => MaybeLater<Result>;
  /**
   * Called when there is no answer, or no decision yet. If the player repeats the wish, the same request is sent again, and is
   * booked only once.
   */
  readonly unanswered: (failure: V1Failure) => MaybeLater<Result>;
}

/** Waits for the answer, and calls the function for its outcome. Throws only what that function throws. */
export const settle = async <Data, Result>(
  call: ServerAnswerForSettle<Data>,
  { done, refused, unanswered }: Outcomes<Data, Result>,
): Promise<Result> => {
  const answer = await (call as Promise<V1Result<Data>>).catch(unreachable);
  if (answer.ok) {
    if (Object.hasOwn(Object(answer.data), 'lease_renewals')) sendEventWithinPage('wl:leases-renewed');
    const { requestId } = answer;
    return requestId ? runWithoutDuplicateSteps(requestId, () => done(answer.data, answer)) : done(answer.data, answer);
  }
  return answer.retryable ? unanswered(answer) : refused(answer);
};

/**
 * Whether the main process has stored the wish, and keeps sending it until the server answers. This is false when the main
 * process itself has failed, for example because the disk is full. Then the error has no request id.
 */
export const isWishStored = ({ code, requestId }: Pick<V1Failure, 'code' | 'requestId'>): boolean =>
  code !== 'NETWORK_ERROR' || requestId !== undefined;

/**
 * Returns the failure for a call that the main process has refused or couldn't answer. The main process might already have sent
 * the request to the server.
 */
const unreachable = (error: unknown): V1Failure => {
  console.error('[server call]', error);
  // On the way into the game, the title screen and the sign-in tell the player that the disk is full. This message would only
  // appear in the game, when there might be room again.
  const { isStarted, isCompanyLoaded } = useGameEntryStatus.getState();
  if (isStarted && isCompanyLoaded) tellPlayerIfDiskFull(error);
  return { ok: false, status: 0, code: 'NETWORK_ERROR', message: String(error), retryable: true };
};
