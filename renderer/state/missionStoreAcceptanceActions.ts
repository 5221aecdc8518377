/** Makes an offer or a claimed contract the active mission. Only one can be accepted at a time. */
import type { StateCreator } from 'zustand';
import { RESTORED_LEGACY_AI_PROGRESS_GATE } from '../../rules/autonomous/crewFlightsDuringPlayerMission.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrewFlightPermission } from '../../rules/records/missionProgress.ts';
import { sendEventWithinPage } from './eventsWithinPage.ts';
import { restoreMissionProgress, startMissionProgress } from './missionProgress.ts';
import type { AcceptanceActions, MissionState, MissionStore } from './missionStoreTypes.ts';
import { usePlayerStore } from './playerStore.ts';
import { readSave } from './readAndWriteSave.ts';
import { isRestorableCheckRide, readSavedMission, withoutCheckRideAircraft } from './savedMission.ts';
import { isPlanFor } from './simbriefFlightPlans.ts';
import { requestMissionSave, saveMission } from './writeMissionToSave.ts';

const tellOfAcceptance = () => sendEventWithinPage('wl:mission-accepted');

const mayBegin = (mission: ActiveMission): boolean => isRestorableCheckRide(mission, usePlayerStore.getState().checkRideStatus);

/**
 * Reads from the save how much is left of the time in which hired crews may fly before the player departs. If the mission isn't
 * in the save, returns a time of 0, or null for a mission with a leased aircraft. With null, the mission can't begin.
 */
const readStoredGate = (mission: ActiveMission): CrewFlightPermission | null => {
  const saved = readSave();
  const stored = readSavedMission(saved).mission;
  const isStored = stored?.id === mission.id && stored.token === mission.token;
  if (isStored) return restoreMissionProgress(saved?.user?.active_mission_progress_json ?? null, stored).aiProgressGate;
  return mission.leaseAcceptance ? null : { ...RESTORED_LEGACY_AI_PROGRESS_GATE };
};

export const createAcceptanceActions: StateCreator<MissionStore, [], [], AcceptanceActions> = (set, get) => ({
  beginMissionAcceptance: (key) => {
    const { activeMission, acceptanceInFlightId } = get();
    if (activeMission || acceptanceInFlightId !== null) return false;
    set({ acceptanceInFlightId: key });
    return true;
  },
  finishMissionAcceptance: (key) => {
    if (get().acceptanceInFlightId === key) set({ acceptanceInFlightId: null });
  },

  acceptMission: async (offered) => {
    const mission = withoutCheckRideAircraft(offered);
    if (!mayBegin(mission) || get().activeMission) return false;
    const started = { ...newMission(mission, get()), ...startMissionProgress(Date.now()) };
    const saving = requestMissionSave(started);
    set(started);
    const saved = await saving?.catch(() => false);
    if (saved === false) {
      if (get().activeMission === mission) set({ activeMission: null, phase: 'IDLE' });
      return false;
    }
    tellOfAcceptance();
    return true;
  },
  activatePersistedMission: (stored) => {
    const mission = withoutCheckRideAircraft(stored);
    if (!mayBegin(mission)) return false;
    const gate = readStoredGate(mission);
    if (!gate) return false;
    const { activeMission } = get();
    if (activeMission) return activeMission.token === mission.token;
    set({ ...newMission(mission, get()), ...startMissionProgress(Date.now(), gate) });
    tellOfAcceptance();
    return true;
  },

  markCompetitiveStarted: ({ contract, claim_request_id, token, token_expires_at, started_at }) => {
    const { activeMission: mission } = get();
    const isClaimed =
      mission?.isCompetitive &&
      mission.competitiveContractId === contract.contract_id &&
      mission.competitiveClaimRequestId === claim_request_id;
    if (!isClaimed || !started_at) return;
    set({ activeMission: { ...mission, token, expiresAt: token_expires_at, competitiveStartedAt: started_at } });
    saveMission(get());
  },
});

const noPlan = { sbWaypoints: null, sbFixes: null, sbRouteInfo: null };

const newMission = (activeMission: ActiveMission, { sbRouteInfo: plan }: MissionState) => ({
  activeMission,
  // The loaded flight plan is kept only if it has this mission's route. Otherwise it belongs to another mission, such as an offer
  // that the player has turned down.
  ...(plan && isPlanFor(plan, activeMission.departure, activeMission.arrival) ? {} : noPlan),
  phase: 'IDLE' as const,
  flightTrail: [],
  startupRestorePending: false,
  canComplete: false,
});
