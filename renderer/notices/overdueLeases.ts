/** Once a lease is over its owner renews it, or takes the aircraft back, when he likes. Nobody tells: the page asks. */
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
    // Not beside the simulator: it can wait for the landing.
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
