/** Finds a mission for a hired crew, asks the server to start it, and reports the start in the event log. */
import type { AirportInBounds } from '../../bridge/referenceCatalogues.ts';
import { isWaitingToSearchAgain, parseAiSearch } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import { calculateRelocationCost } from '../../rules/fleet/ferry.ts';
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import { aircraftMaintenanceStatus } from '../../rules/fleet/maintenanceInterval.ts';
import { shouldRunAiEmployeeRuntime } from '../../rules/flight/restrictionsDuringMission.ts';
import { isMissionRouteAllowed } from '../../rules/missions/forbiddenRoutesAndVisitedAirports.ts';
import { canOperateAtAirport } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import { getMissionCandidateBounds } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { isAircraftBusy } from '../../rules/serverRefusalReason.ts';
import type { ServerMs } from '../../rules/times.ts';
import { crewMissionStartWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { findDispatchObstacle } from '../hangar/aircraftCrewAndMaintenance.ts';
import { transitionAircraftState } from '../hangar/fleetActions.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { readExcludedAirports } from '../offers/offerGenerationInput.ts';
import { logAiAccepted, logAiSearching, logAiSearchWaiting } from '../state/eventLogLines.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { applyServerAnswer } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { canCrewFly, generateAiMissionFor, getAiAirportCoords } from './crewMission.ts';
import { type FoundMission, orderAiSearchAirports, resolveAiSearch } from './crewMissionSearch.ts';
import { reconcileAiWithServer } from './reconcileCrewMissionsWithServer.ts';
import { isMsfsFacilityConnected, verifyMsfsRunway } from './usableRunwaysInSimulator.ts';

/**
 * A search for a mission looks at the airports within the first of these distances, then at those within the next. Most searches
 * succeed nearby, and reading all airports of the world takes long.
 */
const SEARCH_RADII_NM = [200, 1500, 11_000];

/** Whether hired crews work: only while the player flies, and not while the simulator is paused. */
export const areCrewsWorking = (): boolean => {
  const { flightData } = useSimConnectStore.getState();
  return shouldRunAiEmployeeRuntime(useMissionStore.getState().activeMission, flightData !== null) && !isSimulatorPaused();
};

export const crewOfMission = ({ pilot_hired_id, copilot_hired_id }: AiMissionRow) => {
  const nameOf = (id: number | null) => {
    const employee = useStaffStore.getState().employees.find(({ hired_id }) => hired_id === id);
    return employee && getEmpName(employee);
  };
  return { captainName: nameOf(pilot_hired_id), copilotName: nameOf(copilot_hired_id) };
};

/**
 * To be called when no mission could begin. Withdraws the player's approval for the aircraft's next mission, so that its crew can
 * be changed again. If the player has approved the aircraft once more meanwhile, the new approval stays.
 */
const releaseApproval = ({ id, dispatch_countdown_until: approved }: OwnedAircraft): void => {
  const now = findAircraft(id);
  if (!approved || now?.ai_status !== 'IDLE' || now.dispatch_countdown_until !== approved) return;
  try {
    transitionAircraftState(id, 'RETURN_TO_IDLE');
  } catch (error) {
    // While a request to start a mission is unanswered, the approval can't be withdrawn, so the aircraft stays approved.
    console.warn('[AI] approval kept:', error);
  }
};

const isStartPending = async ({ server_instance_id }: OwnedAircraft): Promise<boolean> =>
  (await window.v1API.pendingRequests()).some(
    ({ endpoint, fingerprint }) =>
      endpoint === '/v1/ai-missions/start' && crewMissionStartWishFormat.read(fingerprint)?.instanceId === server_instance_id,
  );

const findMission = async (
  captain: HiredEmployee,
  aircraft: OwnedAircraft,
  isLive: () => boolean,
): Promise<FoundMission | null> => {
  const { id, aircraft_id, parked_icao } = aircraft;
  const [exclusions, type, origin, canAskSimulator] = await Promise.all([
    readExcludedAirports(),
    window.aircraftAPI.getById(aircraft_id),
    getAiAirportCoords(parked_icao),
    isMsfsFacilityConnected(),
  ]);
  if (!type || !origin) {
    releaseApproval(aircraft);
    return null;
  }
  const label = () => formatAircraftLabel(aircraft, { captainName: getEmpName(captain) });
  return resolveAiSearch({
    command: (command) => window.v1API.aiSearch(id, command),
    cancelled: () => {
      const { assignedAircraftId } = usePlayerStore.getState();
      const state = findAircraft(id)?.ai_status;
      return !isLive() || !areCrewsWorking() || assignedAircraftId === id || (state !== 'IDLE' && state !== 'AWAITING_APPROVAL');
    },
    airports: async function* () {
      // The hub's mechanics let an aircraft fly longer without maintenance, but only when it takes off at the hub.
      const isDueElsewhere = aircraftMaintenanceStatus(aircraft, [], null).overdue;
      // If no mission can begin at another airport, there is no need to search for airports.
      if (isDueElsewhere || !canCrewFly(aircraft, type)) return;
      let lookedAtNm = -1;
      for (const radiusNm of SEARCH_RADII_NM) {
        const bounds = getMissionCandidateBounds(origin.lat, origin.lon, radiusNm);
        const airports = await window.airportsAPI.queryBounds({ ...bounds, zoom: 8 });
        const { balance } = usePlayerStore.getState();
        const mayBegin = (airport: AirportInBounds, distanceNm: number): boolean =>
          distanceNm > lookedAtNm &&
          distanceNm <= radiusNm &&
          canOperateAtAirport(type.allowed_airport_types, airport.type) &&
          isMissionRouteAllowed(exclusions, airport.icao, airport.icao) &&
          calculateRelocationCost(distanceNm) <= balance;
        yield* orderAiSearchAirports(origin, airports, mayBegin);
        lookedAtNm = radiusNm;
      }
    },
    generate: (icao, accepts) => generateAiMissionFor({ aircraft, type, exclusions }, icao, accepts),
    verify: async (icao) => (canAskSimulator ? verifyMsfsRunway(icao) : 'unavailable'),
    ferry: async (plan) => {
      // If the ferry flight doesn't begin, the search keeps its plan, and asks for the flight again next time.
      const noFerry = refreshMovementProjection;
      await settle<object, void>(window.v1API.aircraftRelocate(id, plan.candidate.departure, 'FERRY', plan.id), {
        done: applyServerAnswer,
        refused: noFerry,
        unanswered: noFerry,
      });
    },
    onSearchStarted: () => logAiSearching(label()),
    onSearchWaiting: () => logAiSearchWaiting(label()),
  });
};

type Preflight =
  | 'AIRCRAFT_NOT_FOUND'
  | 'AI_DISPATCH_STALE'
  | 'LEASE_EXPIRED'
  | 'AIRCRAFT_NOT_IDLE'
  | 'HUB_MOVE_RESERVED'
  | 'USER_ASSIGNED'
  | 'ACTIVE_AI_MISSION';

/** Returns what keeps the aircraft from taking off, or null. */
const checkAiDispatchPreflight = (
  aircraft: OwnedAircraft | undefined,
  expectedCountdown: string | null,
  { assignedAircraftId, flying, now }: { assignedAircraftId: number | null; flying: ReadonlySet<number>; now: ServerMs },
): Preflight | null => {
  if (!aircraft) return 'AIRCRAFT_NOT_FOUND';
  if (aircraft.dispatch_countdown_until !== expectedCountdown) return 'AI_DISPATCH_STALE';
  if (isLeaseExpired(aircraft, now)) return 'LEASE_EXPIRED';
  if (aircraft.ai_status !== 'IDLE') return 'AIRCRAFT_NOT_IDLE';
  if (aircraft.hub_move_reserved) return 'HUB_MOVE_RESERVED';
  if (aircraft.id === assignedAircraftId) return 'USER_ASSIGNED';
  return flying.has(aircraft.id) ? 'ACTIVE_AI_MISSION' : null;
};

const mayTakeOff = async ({ id, dispatch_countdown_until }: OwnedAircraft): Promise<boolean> => {
  const flying = new Set((await window.aiMissionsAPI.getActive()).map(({ aircraft_own_id }) => aircraft_own_id));
  const { assignedAircraftId } = usePlayerStore.getState();
  return (
    checkAiDispatchPreflight(findAircraft(id), dispatch_countdown_until, { assignedAircraftId, flying, now: getUtcNow() }) ===
    null
  );
};

/** Cancels a mission that the server has started but the save couldn't store. Otherwise nobody would ever end the mission. */
const takeBack = async (aircraftId: number, sessionId: string): Promise<void> => {
  const report = ({ code }: V1Failure): string => {
    console.error(`[AI invariant] aircraft ${aircraftId} still flies session ${sessionId}`);
    const about = `aircraft=${aircraftId}:session=${sessionId}:error=${code}`;
    window.v1API.diagMark(`aiStartFinalizeCompensationFailed:${about}`);
    return 'START_FINALIZE_CANCEL_FAILED';
  };
  const outcome = await settle<object, string>(window.v1API.aiCancel(sessionId), {
    done: () => 'START_FINALIZE_COMPENSATED',
    refused: report,
    unanswered: report,
  });
  await reconcileAiWithServer(outcome);
};

/** Sends a hired crew on a mission. Returns the mission's row, or null when no mission has started. */
export const dispatchAiMission = async (
  captain: HiredEmployee,
  aircraft: OwnedAircraft,
  isLive: () => boolean,
): Promise<AiMissionRow | null> => {
  const { id } = aircraft;
  if (!findAircraft(id) || findDispatchObstacle(aircraft)) {
    releaseApproval(aircraft);
    return null;
  }
  // If the server hasn't answered an earlier request to start a mission, the main process repeats that request by itself.
  if (await isStartPending(aircraft)) return null;
  const plan = parseAiSearch(aircraft.ai_search_json);
  if (plan && isWaitingToSearchAgain(plan, Date.now())) return null;

  const found = await findMission(captain, aircraft, isLive);
  refreshMovementProjection();
  if (!found) return null;
  if (!(await mayTakeOff(aircraft))) {
    releaseApproval(aircraft);
    return null;
  }
  const stay = (failure: V1Failure): null => {
    if (!isAircraftBusy(failure)) console.warn(`[AI] aircraft ${id} stays:`, failure.code);
    return null;
  };
  const session_id = await settle<ServerReplyData<'POST /v1/ai-missions/start'>, string | null>(
    window.v1API.aiStart(id, found.candidate, found.searchId),
    { done: ({ session }) => session.session_id, refused: stay, unanswered: stay },
  );
  refreshMovementProjection();
  if (session_id === null) return null;
  const rowId = await window.aiMissionsAPI.finalizeDispatch({ aircraft_own_id: id }, session_id);
  const row = usePlayerStore.getState().aiActiveMissions.find((mission) => mission.id === rowId);
  if (rowId === null) await takeBack(id, session_id);
  if (!row) return null;
  const { from_icao, to_icao, total_sec, reward } = row;
  logAiAccepted(formatAircraftLabel(aircraft, crewOfMission(row)), from_icao, to_icao, total_sec, reward);
  return row;
};
