/** An ordinary mission ends without pay. The server frees its aircraft and books what that costs the company's name. */
import { abandonAcceptedLeaseMission } from '../../rules/fleet/leaseBinding.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';

/** Sent again until the server has it: nobody has to wait. */
const reportInBackground = ({ token, selectedAircraftId }: ActiveMission): void => {
  if (!token || typeof selectedAircraftId !== 'number') return;
  window.v1API.missionLeaseAbandon(token, selectedAircraftId).catch((error) => console.error('[mission]', error));
};

/**
 * False: the mission stays. A leased aircraft has to be free first, and a flight that the server is pricing may be one
 * that it will pay: much can happen until it answers.
 */
export const breakOffMission = async (mission: ActiveMission, mayEnd: () => boolean): Promise<boolean> => {
  const aircraft = usePlayerStore.getState().aircraft.find(({ id }) => id === mission.selectedAircraftId);
  const isPriced = settlementPrepPhase(useMissionStore.getState().settlementPrep) === 'PREPARING';
  const mustWait = isPriced || Boolean(aircraft?.lease_due_at);
  const isFree = await abandonAcceptedLeaseMission(mission, mustWait, window.v1API);
  if (!isFree || !mayEnd()) return false;
  usePlayerStore.getState().addReputation(-1);
  if (!mustWait) reportInBackground(mission);
  return true;
};
