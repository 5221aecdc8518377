/**
 * The one way to ask the game server for something. Whoever asks says what follows from each end, so that the player
 * learns of every one of them.
 */
import type { SealedAnswer } from '../../bridge/table.ts';
import type { V1Failure, V1Result, V1Success } from '../../rules/records/server/result.ts';
import { holdSteps } from './nextSteps.ts';
import { tell } from './windowEvents.ts';

type MaybeLater<Result> = Result | Promise<Result>;

interface Outcomes<Data, Result> {
  /**
   * The server has booked it. An answer that comes late goes to the same function, so it takes what it needs from the
   * answer and the stores, not from a dialog that may be gone.
   */
  readonly done: (data: Data, answer: V1Success<Data>) => MaybeLater<Result>;
  /** Nothing was booked, and asking again would change nothing: the player reads why, and is free to go on. */
  readonly refused: (refusal: V1Failure) => MaybeLater<Result>;
  /** Nobody knows yet, or it can't be decided now. The same wish again is the same request, and is booked once. */
  readonly unanswered: (failure: V1Failure) => MaybeLater<Result>;
}

/** Fails only with what an outcome itself raises. */
export const settle = async <Data, Result>(
  call: SealedAnswer<Data>,
  { done, refused, unanswered }: Outcomes<Data, Result>,
): Promise<Result> => {
  const answer = await (call as Promise<V1Result<Data>>).catch(unreachable);
  if (answer.ok) {
    if (Object.hasOwn(Object(answer.data), 'lease_renewals')) tell('wl:leases-renewed');
    const { requestId } = answer;
    return requestId ? holdSteps(requestId, () => done(answer.data, answer)) : done(answer.data, answer);
  }
  return answer.retryable ? unanswered(answer) : refused(answer);
};

/**
 * False when the main process has failed itself, as it does when the disk is full. It hasn't written the wish down, so it
 * won't ask again. What has reached the network bears an id.
 */
export const isTakenUp = ({ code, requestId }: Pick<V1Failure, 'code' | 'requestId'>): boolean =>
  code !== 'NETWORK_ERROR' || requestId !== undefined;

/** The main process has refused the message, or is gone: whether it had asked the server nobody can tell. */
const unreachable = (error: unknown): V1Failure => {
  console.error('[server call]', error);
  return { ok: false, status: 0, code: 'NETWORK_ERROR', message: String(error), retryable: true };
};
