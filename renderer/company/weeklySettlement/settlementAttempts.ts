/** Asks for the weekly settlement until the server has given a definite answer. */
import type { SettlementOutcome } from './settleWeek.ts';

interface WeeklySettlementAttemptState {
  /**
   * Whether the server has settled the week, or has said that no settlement is due yet. While this is true, no request is sent.
   */
  checked: boolean;
  inFlight: boolean;
  /** How often the request was repeated. The next delay depends on this number. */
  retryAttempt: number;
  retryTimer: ReturnType<typeof setTimeout> | null;
}

/** The delays before the first four repetitions. All further repetitions use the last delay. */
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

/**
 * Returns true when the server has settled the week, or has said that no settlement is due yet. If the server doesn't answer, the
 * request is repeated later.
 */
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
