/**
 * What the player wants of the server for his mission, when that doesn't say yes at once. Without an answer the same
 * wish is sent again until there is one; a refusal tells him why, so that he can go on.
 */
import type { V1Failure } from '../../rules/records/server/result.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { useAuthorityStore, useServerAvailabilityStore } from '../state/statusStores.ts';
import type { TextKey } from '../texts/texts.ts';
import { type OpenWish, useFlightScreen } from './flightScreen.ts';
import type { Reaction } from './reactions.ts';

const RETRY_MS = 30_000;

type Cause = Pick<V1Failure, 'code' | 'message'>;

/** The player reads of it once, however often it is sent. `lines` come before the one that says so. */
export const keepAsking = (openWish: OpenWish, cause: Cause, ...lines: readonly TextKey[]): void => {
  const isKnown = useFlightScreen.getState().openWish?.kind === openWish.kind;
  useFlightScreen.setState({ openWish });
  if (isKnown) return;
  const notice = { title: 'mas_unanswered_title', lines: [...lines, 'mas_unanswered'], code: reasonOf(cause) } as const;
  useFlightScreen.setState({ notice });
};

/** The answer is there: what the player was told while he waited is over. */
export const closeWish = (): void => useFlightScreen.setState({ openWish: null, notice: null });

export const tellRefusal = (title: TextKey, cause: Cause, ...lines: readonly TextKey[]): void =>
  useFlightScreen.setState({ openWish: null, notice: { title, lines, code: reasonOf(cause) } });

/** After a restart the flight can't be reported until its airports are known. */
const mayAsk = (): boolean => {
  const { departure, arrival } = useFlightScreen.getState();
  return useAuthorityStore.getState().status.phase === 'READY' && departure !== null && arrival !== null;
};

const isReached = (): boolean => mayAsk() && useServerAvailabilityStore.getState().availability.status !== 'offline';

/** As soon as the server is back and in line with the save, and every half minute from then on. */
export const createWishSender = (): Reaction => {
  let could = isReached();
  const send = (): void => void useFlightScreen.getState().openWish?.ask();
  return {
    watch: () => [useFlightScreen.getState().openWish?.kind, mayAsk(), isReached()],
    run: () => {
      const isNews = isReached() && !could;
      could = isReached();
      if (!mayAsk() || !useFlightScreen.getState().openWish) return undefined;
      if (isNews) send();
      const timer = setInterval(send, RETRY_MS);
      return () => clearInterval(timer);
    },
  };
};
