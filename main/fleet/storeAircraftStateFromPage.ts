/**
 * Changes the state of an aircraft in the save when the page asks for it, such as after the player has approved a take-off. None
 * of these changes needs an answer from the server.
 */
import type { Database } from 'better-sqlite3';
import type { AircraftChangeInSave, AircraftChangeInSaveResult } from '../../bridge/v1/syncWithServer.ts';
import { type AircraftEvent, computeAircraftColumnsAfterEvent } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { PendingRequest } from '../../rules/records/server/callResult.ts';
import type { AuthorityPhase } from '../../rules/records/server/connection.ts';
import { releaseAiDispatchIntent } from '../autonomous/cancelPlannedTakeOff.ts';
import { errorText } from '../errorText.ts';
import { applyMirrorRow } from '../mirror/mirrorRows.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import { hasPendingAiStart } from '../save/openRequestsForAircraft.ts';
import { guardAircraftHubReturnConflict } from '../save/refuseChangesUntilAircraftArrives.ts';
import { isCrewRosterMutationPath } from '../serverLink/serverCalls.ts';
import type { SharedServices } from '../services/sharedServices.ts';

/**
 * The events that the page can send. `true` marks the player's decisions during a hired crew's mission about what the aircraft
 * does afterwards.
 */
const localEvents: Readonly<Partial<Record<AircraftEvent, boolean>>> = {
  USER_APPROVE_DISPATCH: false,
  USER_CANCEL_DISPATCH: false,
  DISPATCH_COUNTDOWN_EXPIRED: false,
  RETURN_TO_IDLE: false,
  FORCE_AWAITING_APPROVAL: false,
  FORCE_IDLE: false,
  LIFE_DEPLETED: false,
  RESERVE_HUB_MOVE: true,
  CANCEL_HUB_MOVE_RESERVE: true,
  WAIT_AFTER_MISSION: true,
  CANCEL_WAIT_AFTER_MISSION: true,
};

/** Changes the aircraft's state, or throws an error code that says why not. `now` is in milliseconds since the epoch. */
const commitAircraftLocalIntent = (db: Database, intent: AircraftChangeInSave, now: number): void => {
  const { id, event, expectedState, expectedCountdown, aiCheckAnchorAt } = intent;
  const isForLater = Number.isInteger(id) ? localEvents[event] : undefined;
  if (isForLater === undefined) throw new Error('LOCAL_AIRCRAFT_INTENT_NOT_ALLOWED');
  db.transaction(() => {
    const aircraft = findAircraft(db, id);
    if (!aircraft) throw new Error('LOCAL_AIRCRAFT_NOT_FOUND');
    const isFlying =
      db.prepare("SELECT 1 FROM ai_missions WHERE aircraft_own_id = ? AND status = 'ACTIVE'").get(id) !== undefined;
    // Even after the mission, the player can cancel the aircraft's return to the hub, as long as the return hasn't begun.
    const callsBack =
      event === 'CANCEL_HUB_MOVE_RESERVE' && aircraft.ai_status === 'AWAITING_APPROVAL' && aircraft.hub_move_reserved === 1;
    const isBusy = Boolean(aircraft.transit_to_icao) || aircraft.status === '정비중';
    if (isBusy || isFlying !== (isForLater && !callsBack)) throw new Error('LOCAL_AIRCRAFT_OPERATION_ACTIVE');
    if (aircraft.ai_status !== expectedState || aircraft.dispatch_countdown_until !== (expectedCountdown ?? null)) {
      throw new Error('LOCAL_AIRCRAFT_INTENT_STALE');
    }
    if (event === 'LIFE_DEPLETED' && (aircraft.remaining_life_hours ?? 1) > 0) throw new Error('LOCAL_AIRCRAFT_LIFE_REMAINS');
    const anchor = Number.isFinite(aiCheckAnchorAt) ? (aiCheckAnchorAt ?? null) : null;
    applyMirrorRow(db, 'owned_aircraft', id, computeAircraftColumnsAfterEvent(aircraft, event, { now, aiCheckAnchorAt: anchor }));
  })();
};

export interface AircraftStateChangeServices extends MovementProjections, Pick<SharedServices, 'save' | 'clock'> {
  /** Returns the account's open requests. */
  readonly accountRequests: () => readonly PendingRequest[];
  readonly hasProjectionFailure: () => boolean;
  readonly crewRosterRequestsInFlight: () => number;
  readonly authorityStatus: () => { readonly phase: AuthorityPhase };
  readonly ownsCanonicalSave: () => boolean;
}

export const createAircraftStateChangeHandler = (services: AircraftStateChangeServices) => {
  const { save, accountRequests, clock } = services;

  const decide = (intent: AircraftChangeInSave): void => {
    if (services.hasProjectionFailure()) throw new Error('LOCAL_PROJECTION_PENDING');
    const db = save.getGameStateDb();
    const aircraft = findAircraft(db, intent.id);
    if (aircraft) guardHubReturn(db, intent.event, aircraft);

    const countdown = aircraft?.ai_status === 'IDLE' ? aircraft.dispatch_countdown_until : null;
    if (aircraft && countdown !== null) {
      const isAskedFor =
        intent.event === 'RETURN_TO_IDLE' && intent.expectedState === 'IDLE' && intent.expectedCountdown === countdown;
      const isStarting = hasPendingAiStart(accountRequests(), aircraft.server_instance_id);
      if (!isAskedFor || !releaseAiDispatchIntent(db, aircraft.id, countdown, isStarting)) throw new Error('AI_DISPATCH_PENDING');
      return;
    }
    if (intent.event === 'USER_APPROVE_DISPATCH') {
      const isCrewOpen = accountRequests().some(({ endpoint }) => isCrewRosterMutationPath(endpoint));
      if (isCrewOpen || services.crewRosterRequestsInFlight() > 0) throw new Error('CREW_SYNC_PENDING');
    }
    commitAircraftLocalIntent(db, intent, clock.now());
  };

  /** Throws when the decision comes too late, because the server may already have sent the aircraft to the hub. */
  const guardHubReturn = (db: Database, event: AircraftEvent, aircraft: OwnedAircraftRow): void => {
    if (!localEvents[event] || event === 'RESERVE_HUB_MOVE') return;
    const isKnown = services.authorityStatus().phase === 'READY' && services.ownsCanonicalSave();
    const { server_instance_id: instanceId } = aircraft;
    const refusal = instanceId ? guardAircraftHubReturnConflict(db, accountRequests(), [instanceId]) : null;
    if (refusal || (aircraft.ai_status === 'AWAITING_APPROVAL' && !isKnown)) throw new Error('HUB_RETURN_PENDING');
  };

  return (intent: AircraftChangeInSave): AircraftChangeInSaveResult => {
    try {
      decide(intent);
      services.raiseMovementCommitVersion();
      return { ok: true, projection: services.currentMovementProjection() };
    } catch (error) {
      return { ok: false, code: errorText(error), projection: services.currentMovementProjection() };
    }
  };
};
