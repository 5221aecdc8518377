/** An ordinary mission ends without pay. The server frees its aircraft and books what that costs the company's name. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';

/** True once the server has freed the aircraft. */
const abandonAcceptedLeaseMission = async ({ token, selectedAircraftId }: ActiveMission): Promise<boolean> => {
  if (!token || typeof selectedAircraftId !== 'number') return false;
  return settle<unknown, boolean>(window.v1API.missionLeaseAbandon(token, selectedAircraftId), {
    done: () => true,
    refused: () => false,
    // The main process sends it again until the server has it.
    unanswered: () => false,
  });
};

/**
 * False: the mission stays. A leased aircraft has to be free first, and a flight that the server is pricing may be one
 * that it will pay: much can happen until it answers.
 */
export const breakOffMission = async (mission: ActiveMission, mayEnd: () => boolean): Promise<boolean> => {
  const aircraft = usePlayerStore.getState().aircraft.find(({ id }) => id === mission.selectedAircraftId);
  const isPriced = settlementPrepPhase(useMissionStore.getState().settlementPrep) === 'PREPARING';
  const mustWait = isPriced || Boolean(aircraft?.lease_due_at);
  if ((mustWait && !(await abandonAcceptedLeaseMission(mission))) || !mayEnd()) return false;
  usePlayerStore.getState().addReputation(-1);
  if (!mustWait) void abandonAcceptedLeaseMission(mission);
  return true;
};
