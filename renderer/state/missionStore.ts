/** Holds the player's own mission, from its acceptance to its end. It is read from the save when this module loads. */
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { isMissionTravelLocked } from '../../rules/flight/restrictionsDuringMission.ts';
import { type MissionProgress, restoreMissionProgress } from './missionProgress.ts';
import { createAcceptanceActions } from './missionStoreAcceptanceActions.ts';
import {
  clearedMissionState,
  createMissionCrewUpdateActions,
  createMissionRemovalActions,
} from './missionStoreEndAndCrewActions.ts';
import { createFlightActions } from './missionStoreFlightActions.ts';
import { createSettlementActions } from './missionStorePayActions.ts';
import type { MissionState, MissionStore } from './missionStoreTypes.ts';
import { readSaveAtPageLoad } from './readAndWriteSave.ts';
import { readSavedMission } from './savedMission.ts';
import type { StoreWithRequiredSelector } from './storeWithRequiredSelector.ts';

type LoadedFlight = MissionProgress & Pick<MissionState, 'phase'>;

/** Repairs a flight that an earlier version had set back to "IDLE" although it had landed: the flight waits for its pay again. */
const keepLanded = ({ phase, aiProgressGate, ...flight }: LoadedFlight): LoadedFlight =>
  phase === 'IDLE' && flight.settlementPrep.requested
    ? { ...flight, phase: 'APPROACHING_ARRIVAL', aiProgressGate: { ...aiProgressGate, blockedByInvalidResume: false } }
    : { ...flight, phase, aiProgressGate };

const loadMission = (): Partial<MissionState> => {
  const saved = readSaveAtPageLoad();
  const { mission, phase } = readSavedMission(saved);
  if (!mission) return {};
  const progress = restoreMissionProgress(saved?.user?.active_mission_progress_json ?? null, mission);
  const flight = keepLanded({ ...progress, phase });
  return { ...flight, activeMission: mission, startupRestorePending: flight.phase !== 'IDLE' };
};

export const useMissionStore: StoreWithRequiredSelector<MissionStore> = create<MissionStore>()((...store) => ({
  ...clearedMissionState(),
  ...loadMission(),
  acceptanceInFlightId: null,
  ...createAcceptanceActions(...store),
  ...createMissionCrewUpdateActions(...store),
  ...createMissionRemovalActions(...store),
  ...createFlightActions(...store),
  ...createSettlementActions(...store),
}));

/** Whether the player can't travel, because a mission is under way or being accepted. */
export const isTravelLocked = ({ activeMission, phase, acceptanceInFlightId }: MissionStore): boolean =>
  acceptanceInFlightId !== null || isMissionTravelLocked(activeMission, phase);

/** Returns the mission and its phase. The component is rendered only when one of them changes, and not with each sample. */
export const useMissionPhase = (): Pick<MissionStore, 'activeMission' | 'phase'> =>
  useMissionStore(useShallow(({ activeMission, phase }) => ({ activeMission, phase })));
