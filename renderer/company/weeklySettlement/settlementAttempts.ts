/** Asks for the weekly settlement until the server has given a definite answer. */
import type { SettlementOutcome } from './settleWeek.ts';

interface WeeklySettlementAttemptState {
  /** No further attempt until this is false again. */
  checked: boolean;
  inFlight: boolean;
  /** Chooses the next delay. */
  retryAttempt: number;
  retryTimer: ReturnType<typeof setTimeout> | null;
}

/** Every later one waits as long as the last. */
const RETRY_DELAYS_MS: readonly number[] = [1000, 3000, 10_000, 30_000];

export const createWeeklySettlementAttemptState = (): WeeklySettlementAttemptState => ({
  checked: false,
  inFlight: false,
  retryAttempt: 0,
  retryTimer: null,
});

export const cancelWeeklySettlementRetry = (state: WeeklySettlementAttemptState): void => {
  if (state.retryTimer !== null) clearTimeout(state.retryTimer);
  state.retryTimer = null;
  state.retryAttempt = 0;
};

/** True when this attempt got the answer. Retries go on by themselves. */
export const attemptWeeklySettlement = async (
  state: WeeklySettlementAttemptState,
  settle: () => Promise<SettlementOutcome>,
): Promise<boolean> => {
  if (state.checked || state.inFlight) return false;
  state.inFlight = true;
  const { confirmed, retryable } = await settle().catch((error) => {
    console.error('[Settlement]', error);
    return { confirmed: false, retryable: true };
  });
  state.inFlight = false;
  if (confirmed) {
    state.checked = true;
    cancelWeeklySettlementRetry(state);
  } else if (retryable && state.retryTimer === null) {
    const delay = RETRY_DELAYS_MS[state.retryAttempt] ?? RETRY_DELAYS_MS.at(-1);
    state.retryAttempt++;
    state.retryTimer = setTimeout(() => {
      state.retryTimer = null;
      void attemptWeeklySettlement(state, settle);
    }, delay);
  }
  return confirmed;
};
