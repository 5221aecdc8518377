/** The week is settled when the game is entered, and again whenever the next one is due. */
import { parseServerTimeMs, type ServerMs } from '../../../rules/times.ts';
import {
  attemptWeeklySettlement,
  cancelWeeklySettlementRetry,
  createWeeklySettlementAttemptState,
} from '../../company/weeklySettlement/settlementAttempts.ts';
import { currentWeeklySettlementLoyalties, doWeeklySettlement } from '../../company/weeklySettlement/settleWeek.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { atServerTime } from '../../time/atServerTime.ts';
import { getUtcNow } from '../../time/utcTime.ts';

/** The server's clock may be a little behind: then the week is not due yet, and the date stays. Doubles each time. */
const FIRST_LOOK_AGAIN_MS = 5000;
const LONGEST_LOOK_AGAIN_MS = 10 * 60_000;

/** While the player is in his game and it agrees with the server. */
export const followWeeklySettlement = (): (() => void) => {
  const state = createWeeklySettlementAttemptState();
  let isOver = false;
  let cancel = (): void => undefined;
  let lookAgainMs = FIRST_LOOK_AGAIN_MS;

  const attempt = (): void => {
    const loyalties = currentWeeklySettlementLoyalties();
    // A retry that comes late must not settle for the next player.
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
    cancel = atServerTime(time as ServerMs, () => {
      // Without a definite answer it is asked for again anyway, or was refused.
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
