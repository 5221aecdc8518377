/** The mission that the save holds. Reading it never changes the save. */
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import { storedCheckRide, storedMission } from '../../rules/records/missionShapes.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { readStored } from '../../rules/shapes.ts';

interface SavedMission {
  readonly mission: ActiveMission | null;
  readonly phase: MissionPhase;
}

const noMission: SavedMission = { mission: null, phase: 'IDLE' };

/** A check ride goes on only while the save names it as the running one. */
export const isRestorableCheckRide = (mission: ActiveMission, status: CheckRideStatus | null): boolean =>
  !mission.isCheckRide ||
  (mission.token !== undefined && status?.status === 'ACTIVE' && status.mission?.offerToken === mission.token);

/** The aircraft and crew of a check ride are not the company's. */
export const withoutCheckRideAircraft = (mission: ActiveMission): ActiveMission => {
  if (!mission.isCheckRide) return mission;
  const { selectedAircraftId, copilotHiredId, crewSnapshot, ...checkRide } = mission;
  return checkRide;
};

export const readSavedMission = (saved: LoadSyncSnapshot | null): SavedMission => {
  const stored = readStored(saved?.user?.active_mission_json, storedMission);
  const phase = saved?.user?.active_mission_phase || 'IDLE';
  const status = readStored(saved?.user?.check_ride_status, storedCheckRide);
  if (!stored || phase === 'COMPLETED' || !isRestorableCheckRide(stored, status)) return noMission;
  return { mission: withoutCheckRideAircraft(stored), phase };
};
