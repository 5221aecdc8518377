/** An ordinary mission ends without pay. The server frees its aircraft and books what that costs the company's name. */
import { abandonAcceptedLeaseMission } from '../../rules/fleet/leaseBinding.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { usePlayerStore } from '../state/playerStore.ts';

/** Sent again until the server has it: nobody has to wait. */
const reportInBackground = ({ token, selectedAircraftId }: ActiveMission): void => {
  if (!token || typeof selectedAircraftId !== 'number') return;
  window.v1API.missionLeaseAbandon(token, selectedAircraftId).catch((error) => console.error('[mission]', error));
};

/** False: the mission stays. Only a leased aircraft has to be free first, and much can happen until it is. */
export const breakOffMission = async (mission: ActiveMission, mayEnd: () => boolean): Promise<boolean> => {
  const aircraft = usePlayerStore.getState().aircraft.find(({ id }) => id === mission.selectedAircraftId);
  const isLeased = Boolean(aircraft?.lease_due_at);
  const isFree = await abandonAcceptedLeaseMission(mission, isLeased, window.v1API);
  if (!isFree || !mayEnd()) return false;
  usePlayerStore.getState().addReputation(-1);
  if (!isLeased) reportInBackground(mission);
  return true;
};
