/**
 * Starts the missions of hired crews, one at a time for each aircraft. If the answer to a request gets lost, the same request is
 * sent again.
 */
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { isWellFormedCrewMission } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionCandidate } from '../../rules/records/autonomousMissions.ts';
import type { RequestJournalEntry, V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import { isAircraftBusy } from '../../rules/serverRefusalReason.ts';
import { crewMissionStartWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import { localAircraftMaintenanceOverdue } from '../mirror/maintenanceOverdue.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import { findAircraft, findAircraftByInstanceId } from '../save/gameState/fleet.ts';
import { hasPendingAiStart } from '../save/openRequestsForAircraft.ts';
import { createConcurrentCallDeduplicator } from '../serverLink/concurrentCallDeduplicator.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { type MutationBody, type MutationReplyData, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { releaseAiDispatchIntent } from './cancelPlannedTakeOff.ts';
import { assertAiSearchMutation, waitAiSearch } from './checkFoundMissionOrPauseSearch.ts';

interface CrewMissionStarterServices
  extends Pick<MovementProjections, 'raiseMovementCommitVersion' | 'publishMovementProjection'>,
    Pick<SharedServices, 'save' | 'reference' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'complete'>;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  /** Some missions exist only on the server. Adds them to the save. */
  readonly runAiReconcile: () => Promise<{ readonly ok: boolean }>;
}

type StartResult = V1Result<MutationReplyData<'aiMissionStart'>>;
type StartBody = MutationBody<'aiMissionStart'>;

/** An aircraft that the server has called busy, and the countdown to its take-off at that moment. */
interface BusyAircraft {
  readonly id: number;
  readonly countdown: string | null;
}
type RecoveredStarts =
  | { readonly ok: true; readonly busy: readonly BusyAircraft[] }
  | { readonly ok: false; readonly code: string; readonly retryable: true };

export type CrewMissionStarter = ReturnType<typeof createCrewMissionStarter>;

export const createCrewMissionStarter = (services: CrewMissionStarterServices) => {
  const { save, requestContext, requestJournal, clock } = services;
  const { aircraftAudit } = services.diagnostics;
  const startsUnderWay = createConcurrentCallDeduplicator();
  const startKey = (instanceId: string | null) => JSON.stringify([requestContext.capture(), instanceId]);

  const pendingStarts = (): readonly RequestJournalEntry[] => {
    const { accountId } = requestContext.capture();
    const isStart = ({ endpoint, accountId: owner }: RequestJournalEntry) =>
      endpoint === V1_MUTATIONS.aiMissionStart && owner === accountId;
    return requestJournal.pending().filter(isStart);
  };
  const isStarting = (instanceId: string | null): boolean =>
    instanceId !== null && (startsUnderWay.isRunning(startKey(instanceId)) || hasPendingAiStart(pendingStarts(), instanceId));

  const announceRelease = (): void => {
    services.raiseMovementCommitVersion();
    services.publishMovementProjection();
  };
  /**
   * Ends the countdown to a take-off once the server has started or refused the mission. If another request to start a mission
   * with this aircraft is unanswered, the countdown stays.
   */
  const releaseConfirmedAiDispatch = (aircraftId: number, expectedCountdown: string | null): void => {
    const db = save.getGameStateDb();
    const isPending = hasPendingAiStart(pendingStarts(), findAircraft(db, aircraftId)?.server_instance_id ?? null);
    if (releaseAiDispatchIntent(db, aircraftId, expectedCountdown, isPending)) announceRelease();
  };

  const perform = async (
    aircraftId: number,
    given: unknown,
    searchId: string | null,
    entry: RequestJournalEntry | undefined,
    expectedCountdown: string | null,
  ): Promise<StartResult> => {
    const context = requestContext.capture();
    const instanceId = findAircraft(save.getGameStateDb(), aircraftId)?.server_instance_id || null;
    const replayed = entry ?? pendingStarts().find((pending) => hasPendingAiStart([pending], instanceId));
    const known = replayed && readAiStartRequest(replayed);
    if (replayed && !known) return localFailure('AI_START_JOURNAL_INVALID', true);

    const body = known ?? buildAiStartPayload(aircraftId, instanceId, given);
    if (typeof body === 'string') {
      const refusal = localFailure(body, false);
      const asked = { aircraft_instance_id: instanceId, aircraft_local_id: aircraftId, ai_candidate: Object(given) };
      aircraftAudit.recordAircraftOperation('AI_START_REJECTED', { ...asked, worker_result: workerOutcome(refusal) });
      releaseConfirmedAiDispatch(aircraftId, expectedCountdown);
      return refusal;
    }
    const { aircraft_instance_id, candidate } = body;
    const audited = {
      aircraft_instance_id,
      from_icao: candidate.departure,
      to_icao: candidate.arrival,
      ai_candidate: candidate,
      operation_id: `ai-start:${aircraft_instance_id}`,
    };
    aircraftAudit.recordAircraftOperation('AI_START_REQUESTED', audited);

    const check = () =>
      checkStart(save.getGameStateDb(), services.reference, { aircraftId, searchId, candidate, expectedCountdown });
    const result = await services.v1Caller.mutate(
      'aiMissionStart',
      body,
      crewMissionStartWishFormat.write({ instanceId: aircraft_instance_id, candidate }),
      replayed ? { requestId: replayed.requestId } : { preflight: check },
    );
    if (!result.ok && !result.retryable && requestContext.isCurrent(context) && !isAircraftBusy(result)) {
      const isStale = result.code === 'AI_SEARCH_STALE' || result.code === 'REQUEST_ALREADY_RESOLVED';
      if (!isStale) waitAiSearch(save.getGameStateDb(), aircraftId, clock.now());
      if (result.code !== 'REQUEST_ALREADY_RESOLVED') releaseConfirmedAiDispatch(aircraftId, expectedCountdown);
    }
    const outcome = { ...audited, worker_result: workerOutcome(result) };
    if (result.ok) {
      const { session_id: ai_session_id } = result.data.session;
      aircraftAudit.recordAircraftOperation('AI_START_CONFIRMED', { ...outcome, ai_session_id });
    } else aircraftAudit.recordAircraftOperation('AI_START_REJECTED', outcome);
    return result;
  };

  /**
   * Starts a mission. If a request to start a mission with the same aircraft is already under way, returns the answer to that
   * request instead.
   */
  const startAiDispatch = async (
    aircraftId: number,
    candidate: unknown,
    searchId: string | null = null,
    entry?: RequestJournalEntry,
  ): Promise<StartResult> => {
    const context = requestContext.capture();
    const aircraft = findAircraft(save.getGameStateDb(), aircraftId);
    const countdown = aircraft?.dispatch_countdown_until ?? null;
    let isOwnStart = false;
    const result = await startsUnderWay.run(startKey(aircraft?.server_instance_id ?? null), () => {
      isOwnStart = true;
      return perform(aircraftId, candidate, searchId, entry, countdown);
    });
    // `runAiReconcile` waits for all unanswered starts, so it is called only after this start is over. Otherwise each would wait
    // for the other.
    const mustAdopt = isOwnStart && !entry && !result.ok && !result.retryable && isAircraftBusy(result);
    if (mustAdopt && requestContext.isCurrent(context)) {
      const { ok } = await services.runAiReconcile();
      if (ok && requestContext.isCurrent(context)) releaseConfirmedAiDispatch(aircraftId, countdown);
    }
    return result;
  };

  const recoverPendingAiStarts = async (): Promise<RecoveredStarts> => {
    const context = requestContext.capture();
    const busy: BusyAircraft[] = [];
    // Unanswered requests aren't sent again until the save belongs to the signed-in account.
    if (!services.ownership.ownsCanonicalSave()) return { ok: true, busy };
    for (const entry of pendingStarts()) {
      const request = readAiStartRequest(entry);
      const aircraft = request && findAircraftByInstanceId(save.getGameStateDb(), request.aircraft_instance_id);
      if (!aircraft) {
        // If a stored request can't be read, or its aircraft has left the company, the request is dropped. Otherwise it would
        // hold up every later synchronisation.
        requestJournal.complete(entry.requestId);
        continue;
      }
      const result = await startAiDispatch(aircraft.id, request.candidate, null, entry);
      if (!requestContext.isCurrent(context)) return { ok: false, code: 'REQUEST_CONTEXT_CHANGED', retryable: true };
      if (result.ok) continue;
      if (result.retryable) return { ok: false, code: result.code, retryable: true };
      if (isAircraftBusy(result)) busy.push({ id: aircraft.id, countdown: aircraft.dispatch_countdown_until });
    }
    return { ok: true, busy };
  };

  return {
    startAiDispatch,
    recoverPendingAiStarts,
    hasUnansweredAiStart: (): boolean => pendingStarts().length > 0,
    releaseConfirmedAiDispatch,
    /**
     * Cancels the countdowns to take-off that were still running when the program last ended, since their missions are no longer
     * known.
     */
    releaseUnsentAiDispatchesAfterBootstrap: (): void => {
      const db = save.getGameStateDb();
      const waiting = db
        .prepare<[], OwnedAircraftRow>(
          "SELECT * FROM owned_aircraft WHERE ai_status = 'IDLE' AND dispatch_countdown_until IS NOT NULL",
        )
        .all();
      const released = waiting.filter(({ id, dispatch_countdown_until, server_instance_id }) =>
        releaseAiDispatchIntent(db, id, dispatch_countdown_until, isStarting(server_instance_id)),
      );
      if (released.length > 0) announceRelease();
    },
  };
};

/** Returns the body of the request, or an error code when something is missing. */
const buildAiStartPayload = (aircraftId: number, instanceId: string | null, candidate: unknown): StartBody | string => {
  if (!Number.isFinite(aircraftId) || aircraftId <= 0) return 'NO_AIRCRAFT';
  if (!instanceId) return 'AIRCRAFT_NOT_MIGRATED';
  // An invalid candidate couldn't be read back from the stored request, so the request could never be sent again.
  return isWellFormedCrewMission(candidate) ? { aircraft_instance_id: instanceId, candidate } : 'NO_CANDIDATE';
};

export const readAiStartRequest = ({ fingerprint }: Pick<RequestJournalEntry, 'fingerprint'>): StartBody | null => {
  const { instanceId, candidate } = crewMissionStartWishFormat.read(fingerprint) ?? {};
  return instanceId && candidate ? { aircraft_instance_id: instanceId, candidate } : null;
};

interface CheckedStart {
  readonly aircraftId: number;
  readonly searchId: string | null;
  readonly candidate: AiMissionCandidate;
  readonly expectedCountdown: string | null;
}

/**
 * Returns a refusal if the mission is no longer wanted. To be called just before the start is sent, because the player may have
 * changed the plan meanwhile.
 */
const checkStart = (db: Database, catalogue: Pick<ReferenceQueries, 'employees'>, start: CheckedStart): V1Failure | undefined => {
  const { aircraftId, searchId, candidate, expectedCountdown } = start;
  const aircraft = findAircraft(db, aircraftId);
  try {
    assertAiSearchMutation(db, aircraftId, searchId, candidate);
  } catch {
    // Whatever the error was, the crew has to begin a new search.
    return localFailure('AI_SEARCH_STALE', false);
  }
  const isUnfit = () => aircraft?.parked_icao !== candidate.departure || localAircraftMaintenanceOverdue(db, catalogue, aircraft);
  if (searchId && isUnfit()) return localFailure('AI_SEARCH_STALE', false);
  const isAsBefore = aircraft?.ai_status === 'IDLE' && aircraft.dispatch_countdown_until === expectedCountdown;
  return isAsBefore ? undefined : localFailure('AI_DISPATCH_STALE', false);
};
