/** The week is settled when the game is entered, and again whenever the next one is due. */
import { currentWeeklySettlementLoyalties, doWeeklySettlement } from '../../company/settlement/settleWeek.ts';
import { getUtcNow } from '../../hub/clock/utcTime.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import {
  attemptWeeklySettlement,
  cancelWeeklySettlementRetry,
  createWeeklySettlementAttemptState,
} from './settlementAttempts.ts';

/** A timer can't wait longer: a day is enough to look again. */
const LONGEST_WAIT_MS = 86_400_000;

/** While the player is in his game and it agrees with the server. */
export const followWeeklySettlement = (): (() => void) => {
  const state = createWeeklySettlementAttemptState();
  let isOver = false;
  let dueTimer: ReturnType<typeof setTimeout> | undefined;

  const attempt = (): void => {
    const loyalties = currentWeeklySettlementLoyalties();
    // A retry that comes late must not settle for the next player.
    const settle = async () => (isOver ? { confirmed: false, retryable: false } : doWeeklySettlement(loyalties));
    void attemptWeeklySettlement(state, settle);
  };
  const waitForNext = (): void => {
    clearTimeout(dueTimer);
    const left = Date.parse(usePlayerStore.getState().nextSettlementAt) - getUtcNow();
    if (!(left > 0)) return;
    dueTimer = setTimeout(
      () => {
        if (left > LONGEST_WAIT_MS) return waitForNext();
        state.checked = false;
        attempt();
      },
      Math.min(left, LONGEST_WAIT_MS),
    );
  };

  const unsubscribe = usePlayerStore.subscribe(({ nextSettlementAt }, before) => {
    if (nextSettlementAt === before.nextSettlementAt) return;
    attempt();
    waitForNext();
  });
  attempt();
  waitForNext();
  return () => {
    isOver = true;
    clearTimeout(dueTimer);
    unsubscribe();
    cancelWeeklySettlementRetry(state);
  };
};
