import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';

/** Ends the check ride with this token as failed. Without a token, ends the current check ride. */
export const cancelCheckRide = async (offerToken?: string): Promise<void> => {
  const { activeMission, endCheckRide, reconcilePersistedMissionPresence } = useMissionStore.getState();
  const running = activeMission?.isCheckRide ? activeMission.token : undefined;
  const token = offerToken ?? running ?? usePlayerStore.getState().checkRideStatus?.mission.offerToken;
  if (!token) return;
  if (!(await window.gameStateAPI.failCheckRide(token))) {
    // If the save no longer holds this check ride, the page is outdated, and reads the save again.
    usePlayerStore.getState().reloadFromDb();
    reconcilePersistedMissionPresence();
    return;
  }
  endCheckRide(token);
  forgetEndedCheckRide(token);
};

export const forgetEndedCheckRide = (offerToken: string): void => {
  const { checkRideStatus, setCheckRideStatus } = usePlayerStore.getState();
  if (checkRideStatus?.mission.offerToken === offerToken) setCheckRideStatus(null);
};
