/** While the player flies, looks for hired crews that have nothing to do, and sends them out one by one. */
import { AI_CHECK_INTERVAL_MS, isDispatchCountdownOver } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { findDispatchObstacle } from '../hangar/aircraftCrewAndMaintenance.ts';
import { transitionAircraftState } from '../hangar/fleetActions.ts';
import { mailOverdueMaintenance } from '../state/maintenanceMails.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { areCrewsWorking, dispatchAiMission } from './dispatch.ts';
import { reconcileAiWithServer } from './reconcileCrewMissionsWithServer.ts';

const FIRST_DISPATCH_MS = 60_000;
const AT_DEPARTURE_NM = 3;
const REDISPATCH_MS = 2000;

const player = usePlayerStore.getState;

/**
 * Returns the aircraft that the player's mission occupies. A competitive contract occupies its aircraft only after the server has
 * started the contract.
 */
const playersAircraft = (): number | null => {
  const { activeMission: mission } = useMissionStore.getState();
  return isCompetitivePreDeparture(mission) ? null : (mission?.selectedAircraftId ?? null);
};

/** Makes aircraft ready for their next mission when the countdown that follows the player's approval is over. */
const endCountdowns = (): void => {
  for (const { id, ai_status, dispatch_countdown_until: until } of player().aircraft) {
    if (ai_status !== 'DISPATCH_COUNTDOWN' || !until || !isDispatchCountdownOver(until, Date.now())) continue;
    try {
      transitionAircraftState(id, 'DISPATCH_COUNTDOWN_EXPIRED');
    } catch (error) {
      // If the player has just taken back the approval, the main process refuses to make the aircraft ready. After any other
      // failure, the next pass tries again.
      console.warn('[AI]', error);
    }
  }
};

const isAtDeparture = (): boolean => {
  const { flightData: sample } = useSimConnectStore.getState();
  const { departure } = useUnsavedFlightState.getState();
  if (useMissionStore.getState().phase !== 'AT_DEPARTURE' || !sample?.onGround || !departure) return false;
  return haversineNm(sample.latitude, sample.longitude, departure.lat, departure.lon) <= AT_DEPARTURE_NM;
};

/**
 * Makes the aircraft wait until the player approves its next mission, so that the player can change its crew or use it otherwise.
 */
const takeBackApproval = ({ id, ai_status, dispatch_countdown_until }: OwnedAircraft): void => {
  if (ai_status !== 'IDLE') return;
  if (dispatch_countdown_until) transitionAircraftState(id, 'RETURN_TO_IDLE');
  transitionAircraftState(id, 'FORCE_AWAITING_APPROVAL');
};

/**
 * Holds back an aircraft that needs maintenance, and tells the player. The workshop accepts only aircraft that wait for approval.
 */
const holdForMaintenance = async (aircraft: OwnedAircraft, captain: HiredEmployee): Promise<void> => {
  takeBackApproval(aircraft);
  await mailOverdueMaintenance(aircraft, captain, aircraft.parked_icao);
};

/**
 * To be called when the crews' work ends. The player then has to approve each aircraft again, unless the search for its next
 * mission has begun.
 */
const releaseApproved = (): void => {
  const { aircraft: fleet } = player();
  for (const aircraft of fleet.filter((each) => each.dispatch_countdown_until && !each.ai_search_json)) {
    try {
      takeBackApproval(aircraft);
    } catch (error) {
      // While a request to start a mission is unanswered, the approval can't be taken back, so the aircraft stays approved.
      console.warn('[AI] approval kept:', error);
    }
  }
};

/** Creates the loop that sends out hired crews. `isLive` tells whether the mission's screen is still open. */
export const createDispatchLoop = (isLive: () => boolean) => {
  const inProgress = new Set<number>();
  let hasBegun = false;
  let firstPass: ReturnType<typeof setTimeout> | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;

  /** Makes one attempt to send out the aircraft, unless another attempt is under way. */
  const dispatch = async (captain: HiredEmployee, aircraft: OwnedAircraft): Promise<void> => {
    if (inProgress.has(aircraft.id)) return;
    inProgress.add(aircraft.id);
    try {
      if (findDispatchObstacle(aircraft) === 'maintenance') await holdForMaintenance(aircraft, captain);
      else await dispatchAiMission(captain, aircraft, isLive);
    } catch (error) {
      // If this attempt fails, the next pass tries again to send out the aircraft.
      console.warn(`[AI] aircraft ${aircraft.id} stays:`, error);
    } finally {
      inProgress.delete(aircraft.id);
    }
  };

  /** Returns the captains who can leave now, with their aircraft. `taken` is the aircraft that the player flies. */
  const readyCaptains = (taken: number | null) => {
    const busy = player().aiActiveMissions.filter(({ status }) => status === 'ACTIVE');
    return useStaffStore.getState().employees.flatMap((captain) => {
      const { hired_id, pilot_slot, assigned_aircraft_id } = captain;
      const aircraft = player().aircraft.find(({ id }) => id === assigned_aircraft_id);
      if (pilot_slot !== 'CAPTAIN' || !aircraft || aircraft.id === taken || aircraft.ai_status !== 'IDLE') return [];
      if (busy.some((row) => row.pilot_hired_id === hired_id || row.aircraft_own_id === aircraft.id)) return [];
      return [{ captain, aircraft }];
    });
  };

  const startAiMissions = async (force = false): Promise<void> => {
    if (hasBegun && !force) return;
    hasBegun = true;
    endCountdowns();
    await reconcileAiWithServer('startAiMissions');
    for (const { aircraft } of readyCaptains(playersAircraft())) {
      // The attempts for other aircraft took time, so this captain might no longer be ready.
      const ready = readyCaptains(playersAircraft()).find((each) => each.aircraft.id === aircraft.id);
      if (isLive() && ready) await dispatch(ready.captain, ready.aircraft);
    }
  };

  return {
    startAiMissions,
    /** Sends out the crews that have become free between two passes of `startAiMissions`. */
    scanIdle: (): void => {
      for (const { captain, aircraft } of readyCaptains(player().assignedAircraftId)) void dispatch(captain, aircraft);
    },
    /** To be called when a crew has landed. Sends the crew on its next mission, unless the aircraft needs maintenance. */
    redispatch: ({ pilot_hired_id, aircraft_own_id }: AiMissionRow): void => {
      setTimeout(async () => {
        const captain = useStaffStore.getState().employees.find(({ hired_id }) => hired_id === pilot_hired_id);
        const aircraftId = captain?.assigned_aircraft_id ?? aircraft_own_id;
        const aircraft = player().aircraft.find(({ id }) => id === aircraftId);
        if (!isLive() || captain?.pilot_slot !== 'CAPTAIN' || !aircraft) return;
        // A worn-out aircraft or one on its way to the hub can't leave now, and the player needs no mail about its maintenance.
        if (aircraft.ai_status === 'GROUNDED' || aircraft.ai_status === 'TRANSIT') return;
        // If the main process already holds back the aircraft because of overdue maintenance, `dispatch` still tells the player.
        if (aircraft.ai_status === 'IDLE' || findDispatchObstacle(aircraft) === 'maintenance') await dispatch(captain, aircraft);
      }, REDISPATCH_MS);
    },
    /** Sends out crews once a minute from now on. The countdowns of approved aircraft end at one of these ticks. */
    startTimer: (): void => {
      const anchor = () => player().setAiCheckAnchorAt(Date.now());
      clearInterval(timer);
      anchor();
      timer = setInterval(() => {
        // Stores the time of this tick, from which countdowns are computed. The computer's clock might have changed since the last
        // tick.
        anchor();
        if (areCrewsWorking()) startAiMissions(true).catch((error) => console.warn('[AI]', error));
      }, AI_CHECK_INTERVAL_MS);
    },
    /** Sends out the first crews a minute after the player has arrived at the departure airport. */
    awaitDeparture: (): void => {
      if (hasBegun || firstPass || !isAtDeparture()) return;
      firstPass = setTimeout(() => {
        startAiMissions().catch((error) => console.warn('[AI]', error));
      }, FIRST_DISPATCH_MS);
    },
    end: (): void => {
      clearInterval(timer);
      clearTimeout(firstPass);
      releaseApproved();
    },
  };
};
