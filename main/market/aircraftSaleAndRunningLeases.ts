/** Sells the company's aircraft, returns leased ones, and renews their leases. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import type { PendingRequest } from '../../rules/records/server/callResult.ts';
import { releaseAiDispatchIntent } from '../autonomous/cancelPlannedTakeOff.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { findAircraftByInstanceId } from '../save/gameState/fleet.ts';
import { hasPendingAiStart } from '../save/openRequestsForAircraft.ts';
import { guardAircraftHubReturnConflict } from '../save/refuseChangesUntilAircraftArrives.ts';
import type { CheckBeforeSending, V1Caller } from '../serverLink/v1Caller.ts';
import { impossibleNowFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { type AircraftDealLogServices, runAndLogAircraftDeal } from './aircraftDealAuditLog.ts';

interface OwnedAircraftServices
  extends AircraftDealLogServices,
    Pick<EconomyMirror, 'applyEconomyMirror'>,
    Pick<MovementProjections, 'raiseMovementCommitVersion' | 'publishMovementProjection'>,
    Pick<SharedServices, 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  /** Returns the account's open requests. */
  readonly accountRequests: () => readonly PendingRequest[];
}

export const createOwnedAircraftHandlers = (services: OwnedAircraftServices) => {
  const { v1Caller, accountRequests, save } = services;

  /**
   * Returns a check that runs just before the request is sent: the aircraft might have begun to move while the request waited.
   */
  const mayLeave =
    (instanceId: string): CheckBeforeSending =>
    () =>
      guardAircraftHubReturnConflict(save.getGameStateDb(), accountRequests(), [instanceId], true) ?? undefined;

  const handlers = {
    'v1:aircraft-sell': async (instance_id) =>
      runAndLogAircraftDeal(services, {
        name: 'AIRCRAFT_SALE',
        about: { aircraft_instance_id: instance_id },
        send: async () =>
          isFlyingAlone(save.getGameStateDb(), instance_id)
            ? localFailure('ACTIVE_AI_MISSION', false)
            : v1Caller.mutate('sellAircraft', { instance_id }, `sell:${instance_id}`, { preflight: mayLeave(instance_id) }),
        onSuccess: ({ economy, sale }) => {
          services.applyEconomyMirror(economy);
          return { amount: { sale_price: sale.price, transaction_id: sale.txn_id } };
        },
      }),

    'v1:aircraft-return-lease': (instance_id) =>
      runAndLogAircraftDeal(services, {
        name: 'LEASE_RETURN',
        about: { aircraft_instance_id: instance_id, acquisition_type: 'LEASE' },
        send: () =>
          v1Caller.mutate('returnLeasedAircraft', { instance_id }, `lease-return:${instance_id}`, {
            preflight: mayLeave(instance_id),
          }),
        onSuccess: () => ({}),
      }),

    'v1:aircraft-renew-lease': async (instance_id, expected_due_at, next?) => {
      const released = callBackTakeOff(services, instance_id);
      if (released === 'BUSY') return impossibleNowFailure('AI_DISPATCH_PENDING', true);
      if (released === 'RELEASED') {
        services.raiseMovementCommitVersion();
        services.publishMovementProjection();
      }
      const fingerprint = `lease-renew:${instance_id}:${expected_due_at}`;
      const body = { instance_id, expected_due_at };
      return v1Caller.mutate('renewLeasedAircraft', body, fingerprint, { preflight: mayLeave(instance_id), next });
    },
  } satisfies Partial<PageCallHandlers>;
  return handlers;
};

const isFlyingAlone = (db: Database, instanceId: string): boolean => {
  try {
    const flight = db.prepare(
      `SELECT 1 FROM ai_missions JOIN owned_aircraft ON aircraft_own_id = owned_aircraft.id
       WHERE server_instance_id = ? AND ai_missions.status = 'ACTIVE'`,
    );
    return flight.get(instanceId) !== undefined;
  } catch (error) {
    // If the save can't be read, the sale goes on, because the server also refuses to sell an aircraft that is flying.
    console.error('[v1:aircraft-sell]', error);
    return false;
  }
};

/** Cancels the take-off of an aircraft whose lease has expired. Otherwise the countdown to take-off would prevent the renewal. */
const callBackTakeOff = (
  { save, accountRequests, clock }: OwnedAircraftServices,
  instanceId: string,
): 'READY' | 'RELEASED' | 'BUSY' => {
  const db = save.getGameStateDb();
  const aircraft = findAircraftByInstanceId(db, instanceId);
  const countdown = aircraft?.ai_status === 'IDLE' ? aircraft.dispatch_countdown_until : null;
  if (!aircraft || !countdown || !isLeaseExpired(aircraft, clock.serverNow())) return 'READY';
  const isStarting = hasPendingAiStart(accountRequests(), instanceId);
  return releaseAiDispatchIntent(db, aircraft.id, countdown, isStarting) ? 'RELEASED' : 'BUSY';
};
