/** Sends an aircraft to another airport, or back to the hub. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import type { PendingRequest, V1Failure } from '../../rules/records/server/callResult.ts';
import { relocationWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { assertAiSearchMutation, waitAiSearch } from '../autonomous/checkFoundMissionOrPauseSearch.ts';
import { restoreAiSearchAfterHubFailure, suspendAiSearchForHub } from '../autonomous/missionSearchDuringHubMove.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { readAircraftLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import { localAircraftMaintenanceOverdue } from '../mirror/maintenanceOverdue.ts';
import { isFerryToNextMission, readAiSearch, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { readHubs } from '../save/gameState/airportDataInSave.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import { hasPendingAiStart, pendingRelocations } from '../save/openRequestsForAircraft.ts';
import type { LateAnswerTeller } from '../serverLink/lateAnswers.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { impossibleNowFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface AircraftRelocatorServices
  extends Pick<EconomyMirror, 'applyEconomyMirror'>,
    Pick<MovementProjections, 'raiseMovementCommitVersion' | 'publishMovementProjection'>,
    LateAnswerTeller,
    Pick<SharedServices, 'save' | 'reference' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  /** Returns the account's open requests. */
  readonly accountRequests: () => readonly PendingRequest[];
  /**
   * The server's ids of aircraft that are being sent to the hub. Until the server has answered, commands for their crews' search
   * for a mission are refused.
   */
  readonly movesBeingSent: Set<string>;
  readonly requestJournal: Pick<RequestJournal, 'pending'>;
}

export const createAircraftRelocator = (services: AircraftRelocatorServices) => {
  const { v1Caller, accountRequests, movesBeingSent, requestJournal, requestContext, save, reference, diagnostics, clock } =
    services;
  const { recordAircraftOperation, recordAircraftStateChange, aircraftLifecycleSnapshot } = diagnostics.aircraftAudit;

  const announce = (): void => {
    services.raiseMovementCommitVersion();
    services.publishMovementProjection();
  };

  /** Whether the server might already have begun a mission or another move of the aircraft, but hasn't answered yet. */
  const isMutationPending = (instanceId: string, wish: string): boolean =>
    movesBeingSent.has(instanceId) ||
    hasPendingAiStart(accountRequests(), instanceId) ||
    pendingRelocations(accountRequests(), instanceId).some((move) => relocationWishFormat.write(move) !== wish);

  /** Returns the crew's search plan, or null when the plan no longer contains a mission that begins at `toIcao`. */
  const findSearchFerry = (id: number, searchId: string, toIcao: string): AiSearchPlan | null => {
    const db = save.getGameStateDb();
    try {
      assertAiSearchMutation(db, id, searchId);
    } catch {
      // If something has changed since the search began, the crew has to search again.
      return null;
    }
    const plan = readAiSearch(db, id);
    const isSame = plan?.candidate?.departure === toIcao && findAircraft(db, id)?.parked_icao === plan.origin;
    return isSame ? plan : null;
  };

  const refuseMove = (id: number, toIcao: string, kind: 'FERRY' | 'HUB_MOVE', isSearch: boolean): V1Failure | undefined => {
    const db = save.getGameStateDb();
    const aircraft = findAircraft(db, id);
    if (!aircraft) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
    const { ai_status, status, remaining_life_hours: life } = aircraft;
    if (kind === 'FERRY' && !isSearch && ai_status !== 'AWAITING_APPROVAL') return impossibleNowFailure('AIRCRAFT_NOT_READY');
    if (aircraft.transit_to_icao) return impossibleNowFailure('AIRCRAFT_IN_TRANSIT');
    if (status === '정비중' || ai_status === 'MAINTENANCE') return impossibleNowFailure('AIRCRAFT_IN_MAINTENANCE');
    // An aircraft is always allowed to return to the workshop at its hub, unless it is worn out.
    const isHomeward = kind === 'HUB_MOVE' && isHub(db, toIcao) && ai_status !== 'GROUNDED' && (life ?? 1) > 0;
    if (!isHomeward && localAircraftMaintenanceOverdue(db, reference, aircraft))
      return impossibleNowFailure('MAINTENANCE_REQUIRED');
    return undefined;
  };

  const relocate: PageCallHandlers['v1:aircraft-relocate'] = async (id, toIcao, kind = 'FERRY', searchId = null) => {
    const db = save.getGameStateDb();
    const instanceId = findAircraft(db, id)?.server_instance_id;
    if (!instanceId) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
    const wish = relocationWishFormat.write({ instanceId, icao: toIcao, kind });
    const isHubMove = kind === 'HUB_MOVE';
    // A ferry to a crew's next mission is checked against the crew's search plan instead.
    if (searchId === null && isMutationPending(instanceId, wish)) return impossibleNowFailure('AI_SEARCH_MUTATION_PENDING', true);

    if (isHubMove) movesBeingSent.add(instanceId);
    try {
      const suspended = isHubMove && isHub(db, toIcao) ? suspendAiSearchForHub(db, id, toIcao) : null;
      if (suspended) announce();
      const about = { aircraft_instance_id: instanceId, to_icao: toIcao, kind };
      const before = aircraftLifecycleSnapshot(instanceId);
      const audited = { aircraft_instance_id: instanceId, to_icao: toIcao, movement_type: kind };
      recordAircraftOperation('AIRCRAFT_TRANSIT_REQUESTED', audited);

      const result = await v1Caller.mutate('relocateAircraft', about, wish, {
        preflight: () => {
          // If the same move has been requested before, nothing is checked: the server might already have begun the move.
          const isRepeated = accountRequests().some(
            ({ endpoint, fingerprint }) => endpoint === V1_MUTATIONS.relocateAircraft && fingerprint === wish,
          );
          if (isRepeated) return undefined;
          const plan = searchId === null ? null : findSearchFerry(id, searchId, toIcao);
          if (searchId !== null && !plan) return localFailure('AI_SEARCH_STALE', false);
          const refusal = refuseMove(id, toIcao, kind, searchId !== null);
          if (!refusal && plan) writeAiSearch(save.getGameStateDb(), id, { ...plan, phase: 'ferry' });
          return refusal;
        },
      });

      const outcome = { ...audited, worker_result: workerOutcome(result) };
      if (result.ok) {
        const { economy, relocation } = result.data;
        services.applyEconomyMirror(economy);
        const after = aircraftLifecycleSnapshot(instanceId);
        recordAircraftStateChange(
          'AIRCRAFT_TRANSIT_CONFIRMED',
          { reason: 'TRANSIT_STARTED', source: 'main.v1:aircraft-relocate', before, after },
          { ...outcome, transit_arrives_at: relocation.arrives_at, authoritative_amount: relocation.cost },
        );
        return result;
      }
      recordAircraftOperation('AIRCRAFT_TRANSIT_REJECTED', outcome);
      if (!result.retryable && result.code !== 'REQUEST_ALREADY_RESOLVED') {
        if (suspended) restoreAiSearchAfterHubFailure(save.getGameStateDb(), id, suspended);
        else if (searchId && result.code !== 'AI_SEARCH_STALE') waitAiSearch(save.getGameStateDb(), id, clock.now());
        if (suspended || searchId) announce();
      }
      return result;
    } finally {
      if (isHubMove) movesBeingSent.delete(instanceId);
    }
  };

  /**
   * Repeats ferry requests whose answers were lost: the server may have carried them out, but the player might never ask again.
   * Ferries to a crew's next mission are left out, because the crew's search repeats them.
   */
  const retryFerries = async (): Promise<void> => {
    const context = requestContext.capture();
    for (const { requestId, endpoint, fingerprint, accountId } of requestJournal.pending()) {
      const move = relocationWishFormat.read(fingerprint);
      const isOwn = endpoint === V1_MUTATIONS.relocateAircraft && accountId === context.accountId;
      if (move?.kind !== 'FERRY' || !isOwn) continue;
      const { instanceId, icao: to_icao, kind } = move;
      const id = readAircraftLocalIds(save.getGameStateDb()).get(instanceId);
      if (id !== undefined && isFerryToNextMission(save.getGameStateDb(), id, to_icao)) continue;
      const body = { aircraft_instance_id: instanceId, to_icao, kind };
      const result = await v1Caller.mutate('relocateAircraft', body, relocationWishFormat.write(move), { requestId });
      if (!requestContext.isCurrent(context)) return;
      if (result.ok) services.applyEconomyMirror(result.data.economy);
      services.tellLateAnswer({ endpoint, requestId, fingerprint, body }, result);
    }
  };

  return {
    relocate,
    retryFerries,
  };
};

const isHub = (db: Database, icao: string): boolean => readHubs(db).some((hub) => hub.icao === icao);
