/** Reads the player's mission from the save, and never changes the save. */
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import { activeMissionShape, checkRideStatusShape } from '../../rules/records/missionShapes.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';

interface SavedMission {
  readonly mission: ActiveMission | null;
  readonly phase: MissionPhase;
}

const noMission: SavedMission = { mission: null, phase: 'IDLE' };

/**
 * Whether the mission can be restored from the save. A check ride can be restored only if the save still names it as the check
 * ride under way.
 */
export const isRestorableCheckRide = (mission: ActiveMission, status: CheckRideStatus | null): boolean =>
  !mission.isCheckRide ||
  (mission.token !== undefined && status?.status === 'ACTIVE' && status.mission?.offerToken === mission.token);

/** Removes the company's aircraft and crew from a check ride, because check rides are flown without them. */
export const withoutCheckRideAircraft = (mission: ActiveMission): ActiveMission => {
  if (!mission.isCheckRide) return mission;
  const { selectedAircraftId, copilotHiredId, crewSnapshot, ...checkRide } = mission;
  return checkRide;
};

export const readSavedMission = (saved: LoadSyncSnapshot | null): SavedMission => {
  const stored = parseAndCheckJson(saved?.user?.active_mission_json, activeMissionShape);
  const phase = saved?.user?.active_mission_phase || 'IDLE';
  const status = parseAndCheckJson(saved?.user?.check_ride_status, checkRideStatusShape);
  if (!stored || phase === 'COMPLETED' || !isRestorableCheckRide(stored, status)) return noMission;
  return { mission: withoutCheckRideAircraft(stored), phase };
};
