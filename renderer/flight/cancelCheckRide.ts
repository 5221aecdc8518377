import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';

/** The check ride counts as failed. Without a token, the one that is under way. */
export const cancelCheckRide = async (offerToken?: string): Promise<void> => {
  const { activeMission, endCheckRide, reconcilePersistedMissionPresence } = useMissionStore.getState();
  const running = activeMission?.isCheckRide ? activeMission.token : undefined;
  const token = offerToken ?? running ?? usePlayerStore.getState().checkRideStatus?.mission.offerToken;
  if (!token) return;
  if (!(await window.gameStateAPI.failCheckRide(token))) {
    // The save may have ended it long ago.
    usePlayerStore.getState().reloadFromDb();
    reconcilePersistedMissionPresence();
    return;
  }
  endCheckRide(token);
  clearCheckRide(token);
};

export const clearCheckRide = (offerToken: string): void => {
  const { checkRideStatus, setCheckRideStatus } = usePlayerStore.getState();
  if (checkRideStatus?.mission.offerToken === offerToken) setCheckRideStatus(null);
};
