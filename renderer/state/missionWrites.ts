/** Every change of the mission goes to the save whole: mission, phase and progress. */
import type { MissionPhase } from '../../rules/records/mission.ts';
import { type MissionProgress, serializeMissionProgress } from './missionProgress.ts';
import type { MissionState } from './missionState.ts';

type SavedState = MissionProgress & Pick<MissionState, 'activeMission' | 'phase'>;
type SaveAnswer = ReturnType<Window['gameStateAPI']['saveActiveMission']>;

/** Undefined without a mission, and for a completed one: it has left the save for good. */
export const sendMission = (state: SavedState, phase: MissionPhase = state.phase): SaveAnswer | undefined =>
  state.activeMission && phase !== 'COMPLETED'
    ? window.gameStateAPI?.saveActiveMission(JSON.stringify(state.activeMission), phase, serializeMissionProgress(state))
    : undefined;

/** For changes that stand in memory whatever becomes of the write: the next one carries them too. */
export const saveMission = (state: SavedState, phase?: MissionPhase): void => {
  sendMission(state, phase)?.catch(() => undefined);
};
