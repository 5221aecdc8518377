/**
 * Asks the server what has become of leases that have run out. After some days the server renews them or takes the aircraft back,
 * without telling the page.
 */
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import { endAll } from '../endAll.ts';
import { bringCompanyInLine } from '../state/companyInLine.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { hear } from '../state/windowEvents.ts';
import { eachMinute } from '../time/eachMinute.ts';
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
    void bringCompanyInLine();
  };
  const askSoon = () => {
    askAt = 0;
  };
  return endAll([hear('wl:leases-renewed', askSoon), eachMinute(look)]);
};
