import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';

/** The player has seen what the flight has brought: the mission leaves the store. `onComplete` leads home. */
export const closeCompletion = (onComplete: () => void): void => {
  const { activeMission, endCheckRide, abandonMission } = useMissionStore.getState();
  usePlayerStore.getState().setMissionCompleteModalOpen(false);
  if (activeMission?.isCheckRide && activeMission.token) endCheckRide(activeMission.token);
  else abandonMission();
  onComplete();
};
