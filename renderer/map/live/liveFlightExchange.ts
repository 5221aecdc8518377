/** Shows the player's flight to other players, and receives the flights of those players. */
import { shouldSharePlayerLivePosition } from '../../../rules/flight/otherPlayersInFlight.ts';
import type { LiveFlightDetails } from '../../../rules/records/messagesAboutOtherPlayers.ts';
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { HiredEmployee } from '../../../rules/records/staff.ts';
import { combineCleanups } from '../../combineCleanups.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { callWhenAuthorityPhaseBegins, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { useLiveMapStore } from './liveMapStore.ts';

const findCopilot = (mission: ActiveMission, employees: readonly HiredEmployee[]): HiredEmployee | undefined => {
  const { isCheckRide, crewSnapshot, selectedAircraftId } = mission;
  if (isCheckRide || crewSnapshot?.state === 'SYNC_REQUIRED') return undefined;
  const copilotId = crewSnapshot ? crewSnapshot.copilotHiredId : mission.copilotHiredId;
  return employees.find(({ role, hired_id, assigned_aircraft_id, pilot_slot }) => {
    if (role !== 'PILOT') return false;
    if (copilotId !== undefined) return hired_id === copilotId;
    return selectedAircraftId !== undefined && assigned_aircraft_id === selectedAircraftId && pilot_slot === 'COPILOT';
  });
};

const wholeFrom = (lowest: number, value: number | null | undefined): number | null =>
  Number.isInteger(value) && Number(value) >= lowest ? Number(value) : null;

export const liveFlightDetails = (
  mission: ActiveMission | null,
  level: number,
  employees: readonly HiredEmployee[],
): LiveFlightDetails | null => {
  if (!mission) return null;
  const copilot = findCopilot(mission, employees);
  return {
    source: mission.isCompetitive ? 'global' : 'general',
    captain_level: wholeFrom(1, level),
    mission_type: mission.missionType,
    listed_reward: wholeFrom(0, mission.listedReward),
    copilot: copilot
      ? {
          name: getEmpName(copilot) ?? copilot.name,
          grade: copilot.grade,
          level: copilot.current_level,
          enhancement_tier: copilot.enhancement_tier ?? 0,
        }
      : null,
  };
};

const describeFlight = () => {
  const { activeMission: mission, phase } = useMissionStore.getState();
  const isShared = shouldSharePlayerLivePosition(useAuthorityStore.getState().status.phase === 'READY', mission, phase);
  if (!mission || !isShared) return { isShared: false, route: null, details: null };
  const { departure, arrival } = mission;
  return {
    isShared,
    route: departure && arrival ? { dep_icao: departure, arr_icao: arrival } : null,
    details: liveFlightDetails(mission, usePlayerStore.getState().level, useStaffStore.getState().employees),
  };
};

/** Tells the main process about the player's flight whenever it changes. The main process itself sends the positions. */
const shareFlight = (): (() => void) => {
  let told = '';
  const tell = (): void => {
    const flight = describeFlight();
    const text = JSON.stringify(flight);
    if (text === told) return;
    told = text;
    window.globalEventsAPI.setPlayerMissionActive(flight.isShared, flight.route, flight.details);
  };
  tell();
  return combineCleanups(
    [useAuthorityStore, useMissionStore, usePlayerStore, useStaffStore].map((store) => store.subscribe(tell)),
  );
};

/** Receives the other players' flights, and shares the player's own flight, whichever screen is open. */
export const exchangeLiveFlights = (): (() => void) => {
  const { receiveFrame, clearUsers, reset } = useLiveMapStore.getState();
  return combineCleanups([
    window.globalEventsAPI.onLiveFrame(receiveFrame),
    // When the connection is lost, the list of players is outdated. The next connection begins with a new list.
    window.globalEventsAPI.onConnectionState(({ connected }) => {
      if (!connected) clearUsers();
    }),
    callWhenAuthorityPhaseBegins('OFFLINE', reset),
    shareFlight(),
  ]);
};
