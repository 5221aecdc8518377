/** The player's own mission, from its acceptance to its end. Taken up from the save when this module loads. */
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { isMissionTravelLocked } from '../../rules/flight/flightState.ts';
import { createAcceptanceActions } from './missionAcceptance.ts';
import { clearedMissionState, createCrewActions, createEndActions } from './missionEnd.ts';
import { createFlightActions } from './missionFlight.ts';
import { type MissionProgress, restoreMissionProgress } from './missionProgress.ts';
import { createSettlementActions } from './missionSettlement.ts';
import type { MissionState, MissionStore } from './missionState.ts';
import { readSaveForNewStore } from './saveAccess.ts';
import { readSavedMission } from './savedMission.ts';
import type { SelectedStore } from './selectedStore.ts';

type LoadedFlight = MissionProgress & Pick<MissionState, 'phase'>;

/** Earlier versions took a flight back although it had landed and its price was asked for: it goes on waiting for that. */
const keepLanded = ({ phase, aiProgressGate, ...flight }: LoadedFlight): LoadedFlight =>
  phase === 'IDLE' && flight.settlementPrep.requested
    ? { ...flight, phase: 'APPROACHING_ARRIVAL', aiProgressGate: { ...aiProgressGate, blockedByInvalidResume: false } }
    : { ...flight, phase, aiProgressGate };

const loadMission = (): Partial<MissionState> => {
  const saved = readSaveForNewStore();
  const { mission, phase } = readSavedMission(saved);
  if (!mission) return {};
  const progress = restoreMissionProgress(saved?.user?.active_mission_progress_json ?? null, mission);
  const flight = keepLanded({ ...progress, phase });
  return { ...flight, activeMission: mission, startupRestorePending: flight.phase !== 'IDLE' };
};

export const useMissionStore: SelectedStore<MissionStore> = create<MissionStore>()((...store) => ({
  ...clearedMissionState(),
  ...loadMission(),
  acceptanceInFlightId: null,
  ...createAcceptanceActions(...store),
  ...createCrewActions(...store),
  ...createEndActions(...store),
  ...createFlightActions(...store),
  ...createSettlementActions(...store),
}));

/** He can't go anywhere by other means: he is on a mission, or will be as soon as the server has answered. */
export const isTravelLocked = ({ activeMission, phase, acceptanceInFlightId }: MissionStore): boolean =>
  acceptanceInFlightId !== null || isMissionTravelLocked(activeMission, phase);

/** What the player flies, and how far he is. */
export const useMissionPhase = (): Pick<MissionStore, 'activeMission' | 'phase'> =>
  useMissionStore(useShallow(({ activeMission, phase }) => ({ activeMission, phase })));
