/** Removes the mission from the store when it ends, and updates its crew when the main process reports changes. */
import type { StateCreator } from 'zustand';
import { activeMissionShape } from '../../rules/records/missionShapes.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import { createEmptyMissionProgress } from './missionProgress.ts';
import type { MissionCrewUpdateActions, MissionRemovalActions, MissionState, MissionStore } from './missionStoreTypes.ts';
import { readSave, writeUntilDone } from './readAndWriteSave.ts';

/**
 * Returns the state without a mission. `acceptanceInFlightId` is left out, because the player might already be accepting another
 * mission.
 */
export const clearedMissionState = (): Omit<MissionState, 'acceptanceInFlightId'> => ({
  activeMission: null,
  phase: 'IDLE',
  sbWaypoints: null,
  sbFixes: null,
  sbRouteInfo: null,
  flightTrail: [],
  startupRestorePending: false,
  canComplete: false,
  ...createEmptyMissionProgress(),
});

export const createMissionRemovalActions: StateCreator<MissionStore, [], [], MissionRemovalActions> = (set, get) => ({
  abandonMission: () => {
    const { activeMission: mission } = get();
    const { id, token, isCheckRide } = mission ?? {};
    // The player can't accept another mission while the save still holds this one.
    void writeUntilDone(() => {
      const { activeMission: next } = get();
      // Between two tries, the player might accept the same offer again.
      if (next !== mission && next?.id === id) return undefined;
      const { gameStateAPI: save } = window;
      return isCheckRide && token ? save.failCheckRide(token) : save.clearActiveMission(id);
    });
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
    // A completed mission is never in the save, and stays in the store until the player has seen its result.
    if (!activeMission || phase === 'COMPLETED') return;
    if (readSave()?.user?.active_mission_json === null) set(clearedMissionState());
  },
});

/** Copies the crew of the mission from the main process, which decides who flies. */
export const createMissionCrewUpdateActions: StateCreator<MissionStore, [], [], MissionCrewUpdateActions> = (set, get) => ({
  adoptMissionCrewProjection: ({ offerToken, crewSnapshot, copilotHiredId }, departurePhase) => {
    const { activeMission: mission, phase } = get();
    const isOfMission =
      mission?.token === offerToken &&
      !mission.isCheckRide &&
      !mission.isCompetitive &&
      mission.selectedAircraftId === crewSnapshot.aircraftLocalId;
    // A message from before the departure might come late, and must not unlock the crew again.
    if (!isOfMission || (mission.crewSnapshot?.locked && !crewSnapshot.locked)) return false;
    if (departurePhase && (phase !== 'IDLE' || !crewSnapshot.locked)) return false;
    set({ activeMission: { ...mission, crewSnapshot, copilotHiredId }, phase: departurePhase ?? phase });
    return true;
  },
  reloadConfirmedMissionCrew: (adoptDeparture = false) => {
    // Without a mission, the save isn't read, because reading it takes long in a large company.
    const user = get().activeMission && readSave()?.user;
    const stored = parseAndCheckJson(user?.active_mission_json, activeMissionShape);
    if (!stored?.token || !stored.crewSnapshot) return false;
    const departs = adoptDeparture && user?.active_mission_phase === 'AT_DEPARTURE' && get().phase === 'IDLE';
    const crew = { offerToken: stored.token, crewSnapshot: stored.crewSnapshot, copilotHiredId: stored.copilotHiredId ?? null };
    return get().adoptMissionCrewProjection(crew, departs ? 'AT_DEPARTURE' : undefined);
  },
});
