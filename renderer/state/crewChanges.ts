/**
 * Asks the server to change crews, one change at a time. Before the player's mission departs, also freezes its crew, which then
 * can't change any more. While that crew is being frozen, the other crews can't be changed either.
 */
import { create } from 'zustand';
import type { DepartedMission } from '../../bridge/v1/missions.ts';
import { activeMissionShape } from '../../rules/records/missionShapes.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { readRefusal, readRefusalCode } from '../../rules/serverRefusalReason.ts';
import {
  type CrewCommitRequest,
  changedCrews,
  isSameCrew,
  reservePlayerSeat,
  touchesLockedCrew,
} from '../../rules/staff/crewChangeDrafts.ts';
import {
  fittingEntries,
  fittingOrNull,
  nonEmptyText,
  number,
  parseAndCheckJson,
  shapeWithFields,
  withDefault,
} from '../../rules/valueShapes.ts';
import { useMissionStore } from './missionStore.ts';
import { persistUserAircraft } from './playerAircraftAndCrewMissions.ts';
import { findAircraft, findAircraftByServerId, usePlayerStore } from './playerStore.ts';
import { tellPlayerIfAnswerPending } from './serverAnswers.ts';
import { settle } from './settle.ts';
import { useStaffStore } from './staffStore.ts';

/**
 * The error code for a crew change that the server hasn't answered yet. The main process keeps asking for the answer, and the
 * player has been told that the answer is missing.
 */
export const ANSWER_MISSING = 'ANSWER_MISSING';

interface CrewFailure {
  /** Null when the failure isn't about a single aircraft. */
  readonly aircraftLocalId: number | null;
  readonly code: string;
}

type CrewCommitResult = { readonly ok: true } | { readonly ok: false; readonly code: string };

interface Departure {
  readonly offerToken: string;
  readonly aircraftLocalId: number;
  /** Runs before the crew is frozen. If it returns false, the crew isn't frozen. */
  readonly beforeFreeze: () => Promise<boolean>;
  /** Called with the error code when the crew can't be frozen now. */
  readonly onRefused?: (code: string) => void;
}

interface PendingCrewAssign {
  readonly inFlight: CrewCommitRequest | null;
  /**
   * The crew change that the server hasn't answered yet. The main process keeps asking for the answer, because the server might
   * have made the change.
   */
  readonly unanswered: CrewCommitRequest | null;
  readonly lastFailure: { readonly request: CrewCommitRequest; readonly failures: readonly CrewFailure[] } | null;
  readonly departureInFlight: boolean;
  /** The request must change something. An empty one would replace an earlier request that is still unanswered. */
  commit(request: CrewCommitRequest): Promise<CrewCommitResult>;
  /** Returns true once the mission is ready to depart and its crew can't change any more. */
  freezeForDeparture(departure: Departure): Promise<boolean>;
  dismissFailure(): void;
}

const isSameRequest = (one: CrewCommitRequest, other: CrewCommitRequest): boolean =>
  one.playerAircraftId === other.playerAircraftId &&
  one.entries.size === other.entries.size &&
  [...one.entries].every(([id, crew]) => {
    const same = other.entries.get(id);
    return same !== undefined && isSameCrew(crew, same);
  });

interface Refusal {
  readonly code: string;
  /** Never empty. */
  readonly failures: readonly CrewFailure[];
}

const refuse = (code: string, aircraftLocalId: number | null = null): Refusal => ({
  code,
  failures: [{ aircraftLocalId, code }],
});

const crewFailure = shapeWithFields<CrewFailure>({ aircraftLocalId: withDefault(number, null), code: nonEmptyText });

/**
 * Reads from the server's refusal which aircraft are the reason. If the refusal names none, returns one failure about the whole
 * change.
 */
const refusalOf = (failure: V1Failure): Refusal => {
  const { code } = failure;
  const { failures } = readRefusal(failure);
  const named = fittingOrNull(fittingEntries(crewFailure), failures) ?? [];
  if (named.length > 0) return { code, failures: named };
  return { ...refuse(readRefusalCode(failure)), code };
};

const isTouchingLockedCrew = (request: CrewCommitRequest): boolean => {
  const { activeMission: mission, phase } = useMissionStore.getState();
  const { assignedAircraftId } = usePlayerStore.getState();
  return touchesLockedCrew(request, { ...useStaffStore.getState(), mission, phase, assignedAircraftId });
};

type Seated = ServerReplyData<'POST /v1/employees/assign-batch'>;

const receiveSeats = ({ economy }: Pick<Seated, 'economy'>): void => {
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  useStaffStore.getState().reloadFromDb();
};

/**
 * To be called when the server refuses a crew change late. The refusal appears beside the seats, and the change isn't sent again.
 */
export const receiveLateSeatRefusal = (code: string): void => {
  const { unanswered: request } = usePendingCrewAssignStore.getState();
  if (request)
    usePendingCrewAssignStore.setState({ unanswered: null, lastFailure: { request, failures: refuse(code).failures } });
};

/** To be called when the server confirms late that the employees have their seats. */
export const receiveLateSeatConfirmation = (data: Seated): void => {
  receiveSeats(data);
  usePendingCrewAssignStore.setState({ unanswered: null });
};

/**
 * Returns the step that follows once the employees have their seats: the player takes a seat in this aircraft or, if `aircraftId`
 * is null, gives up their current seat.
 */
const seatStep = (aircraftId: number | null | undefined): PlannedStep => {
  const aircraft = aircraftId === null ? null : findAircraft(aircraftId)?.server_instance_id || undefined;
  return aircraft === undefined ? undefined : { kind: 'TAKE_SEAT', aircraft };
};

/** Assigns the employees' seats first, then the player's own. Returns null when both are done, otherwise the refusal. */
const send = async (request: CrewCommitRequest): Promise<Refusal | null> => {
  if (isTouchingLockedCrew(request)) return refuse('MISSION_CREW_LOCKED');
  const changed = changedCrews(request.entries, useStaffStore.getState().employees);
  let { playerAircraftId } = request;
  if (changed.size > 0) {
    const crews = [...changed].sort(([a], [b]) => a - b).map(([aircraftLocalId, crew]) => ({ aircraftLocalId, ...crew }));
    const refusal = await settle<Seated, Refusal | null>(window.v1API.employeeAssignBatch(crews, seatStep(playerAircraftId)), {
      done: (data, { next }) => {
        receiveSeats(data);
        // If an earlier request for the same crews was still open, this is its answer, too. `next` then holds the seat that the
        // player wanted with the earlier request, and the player gets this seat now.
        if (playerAircraftId === undefined && next?.kind === 'TAKE_SEAT')
          playerAircraftId = findAircraftByServerId(next.aircraft)?.id ?? null;
        return null;
      },
      refused: refusalOf,
      unanswered: (failure) => refuse(tellPlayerIfAnswerPending(failure) ? ANSWER_MISSING : failure.code),
    });
    if (refusal) return refusal;
  }
  if (playerAircraftId === undefined || (await persistUserAircraft(playerAircraftId))) return null;
  return refuse('LOCAL_PLAYER_ASSIGNMENT_SAVE_FAILED', playerAircraftId);
};

const isIdleMission = ({ offerToken, aircraftLocalId }: Departure): boolean => {
  const { activeMission: mission, phase } = useMissionStore.getState();
  return (
    mission?.token === offerToken &&
    mission.selectedAircraftId === aircraftLocalId &&
    !mission.isCheckRide &&
    !mission.isCompetitive &&
    phase === 'IDLE'
  );
};

export const usePendingCrewAssignStore = create<PendingCrewAssign>()((set, get) => {
  let running: Promise<CrewCommitResult> | null = null;

  const start = async (wish: CrewCommitRequest): Promise<CrewCommitResult> => {
    const request = reservePlayerSeat(wish, usePlayerStore.getState().assignedAircraftId);
    const refusal = await send(request).catch((error) => {
      console.error('[crew] assignment failed:', error);
      return refuse('EMPLOYEE_ASSIGN_BATCH_TRANSPORT_FAILED');
    });
    useMissionStore.getState().reloadConfirmedMissionCrew();
    running = null;
    const isMissing = refusal?.code === ANSWER_MISSING;
    set({
      inFlight: null,
      unanswered: isMissing ? request : null,
      lastFailure: refusal && !isMissing ? { request, failures: refusal.failures } : null,
    });
    return refusal ? { ok: false, code: refusal.code } : { ok: true };
  };

  const freeze = async (departure: Departure): Promise<boolean> => {
    const { offerToken, aircraftLocalId, beforeFreeze, onRefused } = departure;
    if (running && !(await running).ok) return false;
    if (!isIdleMission(departure)) return false;
    if (useMissionStore.getState().activeMission?.crewSnapshot?.state === 'SYNC_REQUIRED') {
      onRefused?.('CREW_NOT_CONFIRMED');
      return false;
    }
    if (!(await beforeFreeze()) || !isIdleMission(departure)) return false;

    const stay = ({ code }: V1Failure): false => {
      // The main process might have stored the departure although its answer got lost, so the mission is read from the save.
      useMissionStore.getState().reloadConfirmedMissionCrew(true);
      onRefused?.(code);
      return false;
    };
    return settle<DepartedMission, boolean>(window.v1API.missionCrewDeparture({ offerToken, aircraftLocalId }), {
      done: ({ missionJson, phase }) => {
        const mission = parseAndCheckJson(missionJson, activeMissionShape);
        const crewSnapshot = mission?.crewSnapshot;
        const isOfMission = phase === 'AT_DEPARTURE' && mission?.token === offerToken && isIdleMission(departure);
        if (!isOfMission || !crewSnapshot?.locked || crewSnapshot.state !== 'CONFIRMED') return false;
        const crew = { offerToken, crewSnapshot, copilotHiredId: mission.copilotHiredId ?? null };
        return useMissionStore.getState().adoptMissionCrewProjection(crew, 'AT_DEPARTURE');
      },
      refused: stay,
      unanswered: stay,
    });
  };

  return {
    inFlight: null,
    unanswered: null,
    lastFailure: null,
    departureInFlight: false,
    dismissFailure: () => set({ lastFailure: null }),

    commit: async (request) => {
      const { inFlight, departureInFlight } = get();
      if (inFlight) {
        return running && isSameRequest(inFlight, request) ? running : { ok: false, code: 'CREW_COMMIT_IN_FLIGHT' };
      }
      if (departureInFlight) return { ok: false, code: 'MISSION_CREW_LOCKED' };
      set({ inFlight: request, lastFailure: null });
      running = start(request);
      return running;
    },

    freezeForDeparture: async (departure) => {
      if (get().departureInFlight || !isIdleMission(departure)) return false;
      set({ departureInFlight: true });
      try {
        return await freeze(departure);
      } finally {
        set({ departureInFlight: false });
      }
    },
  };
});
