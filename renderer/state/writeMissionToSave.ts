/** Saves the player's mission, always as a whole: mission, phase and progress. */
import type { MissionPhase } from '../../rules/records/mission.ts';
import { type MissionProgress, serializeMissionProgress } from './missionProgress.ts';
import type { MissionState } from './missionStoreTypes.ts';

type SavedState = MissionProgress & Pick<MissionState, 'activeMission' | 'phase'>;
type SaveAnswer = ReturnType<Window['gameStateAPI']['saveActiveMission']>;

/** Saves the mission. Without a mission, or for a completed one, nothing is saved and undefined is returned. */
export const requestMissionSave = (state: SavedState, phase: MissionPhase = state.phase): SaveAnswer | undefined =>
  state.activeMission && phase !== 'COMPLETED'
    ? window.gameStateAPI?.saveActiveMission(JSON.stringify(state.activeMission), phase, serializeMissionProgress(state))
    : undefined;

/** Saves the mission, and ignores a failure. The store keeps the changes, so the next write saves them, too. */
export const saveMission = (state: SavedState, phase?: MissionPhase): void => {
  requestMissionSave(state, phase)?.catch(() => undefined);
};
