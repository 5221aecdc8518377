/** How the mission leaves the store, and how its crew comes to it from the main process. */
import type { StateCreator } from 'zustand';
import { storedMission } from '../../rules/records/missionShapes.ts';
import { readStored } from '../../rules/shapes.ts';
import { createMissionProgress } from './missionProgress.ts';
import type { CrewActions, EndActions, MissionState, MissionStore } from './missionState.ts';
import { readSave, writeSave } from './saveAccess.ts';

/** The lock of an acceptance stays: it belongs to whoever took it. */
export const clearedMissionState = (): Omit<MissionState, 'acceptanceInFlightId'> => ({
  activeMission: null,
  phase: 'IDLE',
  sbWaypoints: null,
  sbFixes: null,
  sbRouteInfo: null,
  flightTrail: [],
  startupRestorePending: false,
  canComplete: false,
  ...createMissionProgress(),
});

export const createEndActions: StateCreator<MissionStore, [], [], EndActions> = (set, get) => ({
  abandonMission: () => {
    const { activeMission: mission } = get();
    const { token } = mission ?? {};
    writeSave((save) => (mission?.isCheckRide && token ? save.failCheckRide(token) : save.clearActiveMission(mission?.id)));
    set(clearedMissionState());
  },
  endCheckRide: (offerToken) => {
    const { activeMission: mission } = get();
    if (!mission?.isCheckRide || mission.token !== offerToken) return false;
    set(clearedMissionState());
    return true;
  },
  closeMission: () => set(clearedMissionState()),
  reconcilePersistedMissionPresence: () => {
    const { activeMission, phase } = get();
    // A completed one is never in the save, and stays until its result has been seen.
    if (!activeMission || phase === 'COMPLETED') return;
    if (readSave()?.user?.active_mission_json === null) set(clearedMissionState());
  },
});

/** The main process decides who flies; here it is only copied. */
export const createCrewActions: StateCreator<MissionStore, [], [], CrewActions> = (set, get) => ({
  adoptMissionCrewProjection: ({ offerToken, crewSnapshot, copilotHiredId }, departurePhase) => {
    const { activeMission: mission, phase } = get();
    const isOfMission =
      mission?.token === offerToken &&
      !mission.isCheckRide &&
      !mission.isCompetitive &&
      mission.selectedAircraftId === crewSnapshot.aircraftLocalId;
    // News from before the departure never unlock the crew again.
    if (!isOfMission || (mission.crewSnapshot?.locked && !crewSnapshot.locked)) return false;
    if (departurePhase && (phase !== 'IDLE' || !crewSnapshot.locked)) return false;
    set({ activeMission: { ...mission, crewSnapshot, copilotHiredId }, phase: departurePhase ?? phase });
    return true;
  },
  reloadConfirmedMissionCrew: (adoptDeparture = false) => {
    // To read the whole save takes long in a large company.
    const user = get().activeMission && readSave()?.user;
    const stored = readStored(user?.active_mission_json, storedMission);
    if (!stored?.token || !stored.crewSnapshot) return false;
    const departs = adoptDeparture && user?.active_mission_phase === 'AT_DEPARTURE' && get().phase === 'IDLE';
    const crew = { offerToken: stored.token, crewSnapshot: stored.crewSnapshot, copilotHiredId: stored.copilotHiredId ?? null };
    return get().adoptMissionCrewProjection(crew, departs ? 'AT_DEPARTURE' : undefined);
  },
});
