/** Moves aircraft to the hub when their missions are over, if the player has asked for that beforehand. */
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import { relocationWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { finishReservedAiHubReturnAtHub } from '../mirror/endFulfilledHubReturnOrder.ts';
import { isFerryToNextMission, readAiSearch, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { findServerIdOfLastCompletedMission } from '../save/aiMissionRows.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';
import { findAircraftByInstanceId } from '../save/gameState/fleet.ts';
import type { LateAnswerTeller } from '../serverLink/lateAnswers.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { impossibleNowFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { waitAiSearch } from './checkFoundMissionOrPauseSearch.ts';

interface AircraftToHubMoverServices
  extends Pick<MovementProjections, 'raiseMovementCommitVersion' | 'publishMovementProjection'>,
    LateAnswerTeller,
    Pick<SharedServices, 'save' | 'mailbox' | 'requestContext' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly requestJournal: Pick<RequestJournal, 'pending'>;
}

/** The aircraft that the server has just listed, or undefined when the server wasn't asked. */
type KnownFleet = readonly ServerAircraft[] | undefined;

export type AircraftToHubMover = ReturnType<typeof createAircraftToHubMover>;

export const createAircraftToHubMover = (services: AircraftToHubMoverServices) => {
  const { save, v1Caller, requestContext, clock } = services;
  const announce = (): void => {
    services.raiseMovementCommitVersion();
    services.publishMovementProjection();
  };

  /** Repeats the unanswered requests to move aircraft, and returns the server's ids of these aircraft. */
  const retryPendingAiHubMoves = async (fleet?: KnownFleet): Promise<ReadonlySet<string>> => {
    const context = requestContext.capture();
    const sent = new Set<string>();
    for (const { requestId, endpoint, fingerprint, accountId } of services.requestJournal.pending()) {
      if (endpoint !== V1_MUTATIONS.relocateAircraft || accountId !== context.accountId) continue;
      const move = relocationWishFormat.read(fingerprint);
      if (!move) continue;
      const { instanceId, icao, kind } = move;
      const db = save.getGameStateDb();
      const local = findAircraftByInstanceId(db, instanceId);
      const isKnown = fleet ? fleet.some(({ instance_id }) => instance_id === instanceId) : local !== undefined;
      // The request for a ferry flight is repeated here only if it belongs to a crew's search. `retryFerries` repeats the others.
      const isOwn = kind !== 'FERRY' || (local !== undefined && isFerryToNextMission(db, local.id, icao));
      if (!isKnown || !isOwn) continue;

      const body = { aircraft_instance_id: instanceId, to_icao: icao, kind };
      sent.add(instanceId);
      const result = await v1Caller.mutate('relocateAircraft', body, relocationWishFormat.write(move), { requestId });
      if (!requestContext.isCurrent(context)) break;
      const isRefused = !result.ok && !result.retryable && result.code !== 'REQUEST_ALREADY_RESOLVED';
      if (isRefused && local) resumeSearch(local.id, body.kind);
      // Only a refused return to the hub needs a message: the player expects the aircraft there. After a refused ferry flight,
      // the crew just searches again.
      services.tellLateAnswer({ endpoint, requestId, fingerprint, body }, result, result.ok || kind === 'FERRY');
    }
    return sent;
  };

  /** Lets a crew's search for a mission go on after the server has refused to move the aircraft. */
  const resumeSearch = (aircraftId: number, kind: 'HUB_MOVE' | 'FERRY'): void => {
    const db = save.getGameStateDb();
    const plan = readAiSearch(db, aircraftId);
    if (kind === 'FERRY') waitAiSearch(db, aircraftId, clock.now());
    else if (plan?.phase === 'hub_move') writeAiSearch(db, aircraftId, { ...plan, phase: 'waiting' });
  };

  const finishAtHub = (aircraft: OwnedAircraftRow, instanceId: string, hub: string, server: ServerAircraft): boolean => {
    const db = save.getGameStateDb();
    const event = `ai-return:${findServerIdOfLastCompletedMission(db, aircraft.id) ?? aircraft.id}`;
    let hasMail = false;
    const isFinished = finishReservedAiHubReturnAtHub(db, aircraft.id, hub, server, () => {
      hasMail = services.mailbox.ensureAircraftHubReturnEmail(instanceId, event, hub);
    });
    if (hasMail) services.mailbox.notifyEmailAdded();
    if (isFinished) announce();
    return isFinished;
  };

  const groundWornOut = (aircraftId: number): boolean => {
    const { changes } = save
      .getGameStateDb()
      .prepare(
        `UPDATE owned_aircraft SET ai_status = 'GROUNDED', hub_move_reserved = 0, hub_move_eta = NULL,
           dispatch_countdown_until = NULL
         WHERE id = ? AND remaining_life_hours <= 0 AND ${awaitsReturn}`,
      )
      .run(aircraftId);
    if (changes > 0) announce();
    return changes > 0;
  };

  const resumeCompletedAiHubMoveReservations = async (fleet?: KnownFleet): Promise<void> => {
    const context = requestContext.capture();
    const resent = await retryPendingAiHubMoves(fleet);
    if (!requestContext.isCurrent(context)) return;
    // Once a move has been sent, the server's list of aircraft is out of date.
    let known = resent.size > 0 ? undefined : fleet;
    const hub = readMainHub(save.getGameStateDb());
    if (!hub) return;
    const awaiting = save
      .getGameStateDb()
      .prepare<[], OwnedAircraftRow>(`SELECT * FROM owned_aircraft WHERE ${awaitsReturn}`)
      .all();
    for (const aircraft of awaiting) {
      const { id, server_instance_id: instanceId } = aircraft;
      if (!instanceId || resent.has(instanceId) || groundWornOut(id)) continue;
      const server = known?.find(({ instance_id }) => instance_id === instanceId);
      if (server && finishAtHub(aircraft, instanceId, hub, server)) continue;

      known = undefined;
      const check = (): V1Failure | undefined => {
        if (groundWornOut(id)) return impossibleNowFailure('MAINTENANCE_REQUIRED');
        const stillAwaits = save
          .getGameStateDb()
          .prepare(`SELECT 1 FROM owned_aircraft WHERE id = ? AND ${awaitsReturn}`)
          .get(id);
        return stillAwaits ? undefined : localFailure('LOCAL_AIRCRAFT_INTENT_STALE', false);
      };
      const body = { aircraft_instance_id: instanceId, to_icao: hub, kind: 'HUB_MOVE' } as const;
      const wish = relocationWishFormat.write({ instanceId, icao: hub, kind: 'HUB_MOVE' });
      const result = await v1Caller.mutate('relocateAircraft', body, wish, { preflight: check });
      if (!requestContext.isCurrent(context)) return;
      const request = { endpoint: V1_MUTATIONS.relocateAircraft, requestId: result.requestId ?? '', fingerprint: wish, body };
      if (result.ok) services.tellLateAnswer(request, result, true);
      else console.warn('[ai:hub-move:resume]', instanceId, result.code);
    }
  };

  return { retryPendingAiHubMoves, resumeCompletedAiHubMoveReservations };
};

/** The SQL condition for aircraft that have to return to the hub: their mission is over, and they have no other task. */
const awaitsReturn = `hub_move_reserved = 1 AND ai_status IN ('ON_MISSION_AI', 'AWAITING_APPROVAL')
  AND COALESCE(transit_to_icao, '') = '' AND status <> '정비중'
  AND NOT EXISTS (SELECT 1 FROM ai_missions WHERE aircraft_own_id = owned_aircraft.id AND status = 'ACTIVE')`;
