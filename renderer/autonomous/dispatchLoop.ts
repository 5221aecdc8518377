/** Looks for aircraft whose crews have nothing to do while the player flies, and sends them out one by one. */
import { AI_CHECK_INTERVAL_MS, isCountdownOver } from '../../rules/fleet/aircraftState.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { AiMissionRow } from '../../rules/records/autonomous.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { useFlightScreen } from '../flight/flightScreen.ts';
import type { Reaction } from '../flight/reactions.ts';
import { transitionAircraftState } from '../hangar/fleetActions.ts';
import { findDispatchObstacle } from '../hangar/fleetFacts.ts';
import { mailOverdueMaintenance } from '../state/maintenanceMails.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { dispatchAiMission, isCrewTime } from './dispatch.ts';
import { reconcileAiWithServer } from './reconcile.ts';

const FIRST_DISPATCH_MS = 60_000;
const AT_DEPARTURE_NM = 3;
const REDISPATCH_MS = 2000;

const player = usePlayerStore.getState;

/** The aircraft of a claimed contract is free until the contract begins. */
const playersAircraft = (): number | null => {
  const mission = useMissionStore.getState().activeMission;
  const isUnstarted = mission?.isCompetitive && !mission.competitiveStartedAt;
  return isUnstarted ? null : (mission?.selectedAircraftId ?? null);
};

/** What the player has approved is ready once its countdown is over. */
const endCountdowns = (): void => {
  for (const { id, ai_status, dispatch_countdown_until: until } of player().aircraft) {
    if (ai_status !== 'DISPATCH_COUNTDOWN' || !until || !isCountdownOver(until, Date.now())) continue;
    try {
      transitionAircraftState(id, 'DISPATCH_COUNTDOWN_EXPIRED');
    } catch (error) {
      // The player has called it back in this moment, or the next pass does it.
      console.warn('[AI]', error);
    }
  }
};

const isAtDeparture = (): boolean => {
  const { flightData: sample } = useSimConnectStore.getState();
  const { departure } = useFlightScreen.getState();
  if (useMissionStore.getState().phase !== 'AT_DEPARTURE' || !sample?.onGround || !departure) return false;
  return haversineNm(sample.latitude, sample.longitude, departure.lat, departure.lon) <= AT_DEPARTURE_NM;
};

/** It waits for the player again, who may do with it and its crew what he likes. */
const takeBackApproval = ({ id, ai_status, dispatch_countdown_until }: OwnedAircraft): void => {
  if (ai_status !== 'IDLE') return;
  if (dispatch_countdown_until) transitionAircraftState(id, 'RETURN_TO_IDLE');
  transitionAircraftState(id, 'FORCE_AWAITING_APPROVAL');
};

/** Without the workshop it can't fly, and only what waits for the player can be sent there. */
const holdForMaintenance = async (aircraft: OwnedAircraft, captain: HiredEmployee): Promise<void> => {
  takeBackApproval(aircraft);
  await mailOverdueMaintenance(aircraft, captain, aircraft.parked_icao);
};

/** Nobody looks for their missions any more, and without a search there is nothing that the player could call off. */
const releaseApproved = (): void => {
  const { aircraft: fleet } = player();
  for (const aircraft of fleet.filter((each) => each.dispatch_countdown_until && !each.ai_search_json)) {
    try {
      takeBackApproval(aircraft);
    } catch (error) {
      // A start that nobody has answered yet keeps it.
      console.warn('[AI] approval kept:', error);
    }
  }
};

/** `isLive`: the mission's screen is still there. */
export const createDispatchLoop = (isLive: () => boolean) => {
  const inProgress = new Set<number>();
  let hasBegun = false;
  let firstPass: ReturnType<typeof setTimeout> | undefined;

  /** One attempt at a time for each aircraft, whoever asks. */
  const dispatch = async (captain: HiredEmployee, aircraft: OwnedAircraft): Promise<void> => {
    if (inProgress.has(aircraft.id)) return;
    inProgress.add(aircraft.id);
    try {
      if (findDispatchObstacle(aircraft) === 'maintenance') await holdForMaintenance(aircraft, captain);
      else await dispatchAiMission(captain, aircraft, isLive);
    } catch (error) {
      // The next pass tries again.
      console.warn(`[AI] aircraft ${aircraft.id} stays:`, error);
    } finally {
      inProgress.delete(aircraft.id);
    }
  };

  /** With their aircraft. `taken`: the one that the player flies. */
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
      // Looked up again: the attempts before it took their time.
      const ready = readyCaptains(playersAircraft()).find((each) => each.aircraft.id === aircraft.id);
      if (isLive() && ready) await dispatch(ready.captain, ready.aircraft);
    }
  };

  return {
    startAiMissions,
    /** Between two passes, for whoever has become free. */
    scanIdle: (): void => {
      for (const { captain, aircraft } of readyCaptains(player().assignedAircraftId)) void dispatch(captain, aircraft);
    },
    /** The crew flies on from where it has landed, unless its aircraft needs the workshop. */
    redispatch: ({ pilot_hired_id, aircraft_own_id }: AiMissionRow): void => {
      setTimeout(async () => {
        const captain = useStaffStore.getState().employees.find(({ hired_id }) => hired_id === pilot_hired_id);
        const aircraftId = captain?.assigned_aircraft_id ?? aircraft_own_id;
        const aircraft = player().aircraft.find(({ id }) => id === aircraftId);
        if (!isLive() || captain?.pilot_slot !== 'CAPTAIN' || !aircraft) return;
        // No workshop helps one that is worn out, and one on its way home isn't held anywhere.
        if (aircraft.ai_status === 'GROUNDED' || aircraft.ai_status === 'TRANSIT') return;
        // The main process holds back what it has seen to be overdue: the player hears of that too.
        if (aircraft.ai_status === 'IDLE' || findDispatchObstacle(aircraft) === 'maintenance') await dispatch(captain, aircraft);
      }, REDISPATCH_MS);
    },
    reactions: [
      {
        // Its grid decides when a countdown ends. Another hub begins a new one.
        watch: () => [player().hubIcaos],
        run: () => {
          const anchor = () => player().setAiCheckAnchorAt(Date.now());
          anchor();
          const timer = setInterval(() => {
            // Anew each time: the timer doesn't follow the machine's clock.
            anchor();
            if (isCrewTime()) startAiMissions(true).catch((error) => console.warn('[AI]', error));
          }, AI_CHECK_INTERVAL_MS);
          return () => clearInterval(timer);
        },
      },
      {
        // The first crews leave when the player has settled in at his departure.
        watch: () => [useMissionStore.getState().activeMission?.id, isAtDeparture()],
        run: () => {
          if (hasBegun || firstPass || !isAtDeparture()) return;
          firstPass = setTimeout(() => {
            startAiMissions().catch((error) => console.warn('[AI]', error));
          }, FIRST_DISPATCH_MS);
        },
      },
    ] satisfies Reaction[],
    end: (): void => {
      clearTimeout(firstPass);
      releaseApproved();
    },
  };
};
