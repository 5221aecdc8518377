/**
 * Asks the server what has become of leases that have run out. After some days the server renews them or takes the aircraft back,
 * without telling the page.
 */
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { onEventWithinPage } from '../state/eventsWithinPage.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { updateCompanyFromServer } from '../state/updateCompanyFromServer.ts';
import { callEachMinute } from '../time/callEachMinute.ts';
import { getUtcNow } from '../time/utcTime.ts';

const ASK_EVERY_MS = 3_600_000;

export const followOverdueLeases = (): (() => void) => {
  let askAt = 0;
  const look = () => {
    const now = getUtcNow();
    const { phase } = useMissionStore.getState();
    // The server isn't asked during a flight, because the simulator needs the computer's power.
    const isFlying = phase !== 'IDLE' && phase !== 'COMPLETED';
    const isOverdue = usePlayerStore.getState().aircraft.some((aircraft) => isLeaseExpired(aircraft, now));
    if (isFlying || !isOverdue || now < askAt) return;
    askAt = now + ASK_EVERY_MS;
    void updateCompanyFromServer();
  };
  const askSoon = () => {
    askAt = 0;
  };
  return combineCleanups([onEventWithinPage('wl:leases-renewed', askSoon), callEachMinute(look)]);
};
