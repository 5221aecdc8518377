/**
 * Handles the player's wishes about the mission if the server doesn't grant them at once. An unanswered wish is sent again. After
 * a refusal, the player reads why, and can go on.
 */
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { useAuthorityStore, useServerAvailabilityStore } from '../state/serverAndSimulatorStatus.ts';
import type { TextKey } from '../texts/texts.ts';
import { type UnansweredWish, useUnsavedFlightState } from './unsavedFlightState.ts';

const RETRY_MS = 30_000;

type Cause = Pick<V1Failure, 'code' | 'message'>;

/**
 * Keeps the wish, so that it is sent again until the server answers. When the wish is new, the player also reads a notice, which
 * begins with `lines`.
 */
export const keepSendingWish = (openWish: UnansweredWish, cause: Cause, ...lines: readonly TextKey[]): void => {
  const isKnown = useUnsavedFlightState.getState().openWish?.kind === openWish.kind;
  useUnsavedFlightState.setState({ openWish });
  if (isKnown) return;
  const notice = { title: 'mas_unanswered_title', lines: [...lines, 'mas_unanswered'], code: readRefusalCode(cause) } as const;
  useUnsavedFlightState.setState({ notice });
};

/** To be called when the server has answered the open wish. Also closes the notice about the missing answer. */
export const clearAnsweredWish = (): void => useUnsavedFlightState.setState({ openWish: null, notice: null });

export const showWishRefusal = (title: TextKey, cause: Cause, ...lines: readonly TextKey[]): void =>
  useUnsavedFlightState.setState({ openWish: null, notice: { title, lines, code: readRefusalCode(cause) } });

/** Whether the open wish can be sent. After a restart, a flight can't be reported until its airports are known. */
const mayAsk = (): boolean => {
  const { departure, arrival } = useUnsavedFlightState.getState();
  return useAuthorityStore.getState().status.phase === 'READY' && departure !== null && arrival !== null;
};

const isReached = (): boolean => mayAsk() && useServerAvailabilityStore.getState().availability.status !== 'offline';

/** Sends the open wish as soon as the server is back and agrees with the save, and every half minute from then on. */
export const createWishSender = () => {
  let seen = '';
  let could = isReached();
  let timer: ReturnType<typeof setInterval> | undefined;
  const send = (): void => {
    if (mayAsk()) useUnsavedFlightState.getState().openWish?.ask();
  };
  return {
    follow: (): void => {
      const now = [useUnsavedFlightState.getState().openWish?.kind, mayAsk(), isReached()].join();
      if (now === seen) return;
      seen = now;
      const isNews = isReached() && !could;
      could = isReached();
      clearInterval(timer);
      timer = setInterval(send, RETRY_MS);
      if (isNews) send();
    },
    end: (): void => clearInterval(timer),
  };
};
