/** Requests the weekly settlement when the player enters the game, and again whenever the next one is due. */
import { parseServerTimeMs, type ServerMs } from '../../../rules/times.ts';
import {
  attemptWeeklySettlement,
  cancelWeeklySettlementRetry,
  createWeeklySettlementAttemptState,
} from '../../company/weeklySettlement/settlementAttempts.ts';
import { currentWeeklySettlementLoyalties, doWeeklySettlement } from '../../company/weeklySettlement/settleWeek.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { callAtServerTime } from '../../time/callAtServerTime.ts';
import { getUtcNow } from '../../time/utcTime.ts';

/** How long to wait before asking the server again, if the week isn't due yet. Each further wait is twice as long. */
const FIRST_LOOK_AGAIN_MS = 5000;
const LONGEST_LOOK_AGAIN_MS = 10 * 60_000;

/** To be kept running while the player is in the game, and the save agrees with the server. */
export const requestWeeklySettlementWhenDue = (): (() => void) => {
  const state = createWeeklySettlementAttemptState();
  let isOver = false;
  let cancel = (): void => undefined;
  let lookAgainMs = FIRST_LOOK_AGAIN_MS;

  const attempt = (): void => {
    const loyalties = currentWeeklySettlementLoyalties();
    // If the player has signed out meanwhile, a late retry must not settle the week of the next account.
    const settle = async () => (isOver ? { confirmed: false, retryable: false } : doWeeklySettlement(loyalties));
    void attemptWeeklySettlement(state, settle);
  };
  const waitForNext = (): void => {
    cancel();
    const due = parseServerTimeMs(usePlayerStore.getState().nextSettlementAt);
    if (Number.isNaN(due)) return;
    const now = getUtcNow();
    const isLate = due <= now;
    const time = isLate ? now + lookAgainMs : due;
    lookAgainMs = isLate ? Math.min(lookAgainMs * 2, LONGEST_LOOK_AGAIN_MS) : FIRST_LOOK_AGAIN_MS;
    cancel = callAtServerTime(time as ServerMs, () => {
      // An overdue settlement has been requested already. Another request is needed only if the server has answered that the week
      // isn't due yet. Without an answer, the request is repeated anyway. After a refusal, another request wouldn't help.
      if (!isLate || state.checked) {
        state.checked = false;
        attempt();
      }
      waitForNext();
    });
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
    cancel();
    unsubscribe();
    cancelWeeklySettlementRetry(state);
  };
};
