/**
 * Renews and ends leases, which run for a week. After that the aircraft can't be used for missions until its lease is renewed.
 */
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import type { AircraftLeaseEndedByServer, AircraftLeaseRenewalPayment } from '../../rules/records/server/accountCalls.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { LeaseReturnFields } from '../../rules/records/server/missionCalls.ts';
import { isDue } from '../dueTimes.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Aircraft } from '../playerGameState.ts';
import { conflict, tooEarlyRequest } from '../refusals.ts';
import { findAircraftWithoutUnpaidFlight, findIdleAircraft, isAircraftInUse, removeAircraft } from './fleet.ts';

const DAY_MS = 86_400_000;
const TERM_MS = 7 * DAY_MS;
/** After a lease has run out, the player has this long to renew it or to return the aircraft. */
const PATIENCE_MS = 3 * DAY_MS;
/** How long the server keeps the records of renewed and returned leases, so that clients can still learn of them. */
const NEWS_MS = 30 * DAY_MS;

export const createLease = (now: number, weekly_fee: number): NonNullable<Aircraft['lease']> => ({
  lease_due_at: new Date(now + TERM_MS).toISOString(),
  weekly_fee,
  renewal_pending: false,
});

type Renew = 'POST /v1/aircraft/renew-lease';

const renew = (context: EndpointContext, aircraft: Aircraft, fee: number): ServerReplyData<Renew>['lease'] => {
  const { game, now, time } = context;
  const txn_id = context.pay(fee, 'LEASE');
  const lease = createLease(now, fee);
  aircraft.lease = lease;
  const renewal: AircraftLeaseRenewalPayment = {
    txn_id,
    aircraft_instance_id: aircraft.instance_id,
    created_at: time,
    delta: -fee,
    balance_after: game.economy.balance,
  };
  game.leaseRenewals = [...game.leaseRenewals.filter(({ created_at }) => Date.parse(created_at) > now - NEWS_MS), renewal];
  return { txn_id, lease_due_at: lease.lease_due_at, weekly_fee: fee };
};

export const renewLease = (
  context: EndpointContext,
  { instance_id, expected_due_at }: ServerRequest<Renew>,
): ServerReplyData<Renew> => {
  const aircraft = findIdleAircraft(context, instance_id);
  const { lease } = aircraft;
  if (lease?.lease_due_at !== expected_due_at) throw conflict('LEASE_CHANGED');
  if (isWornOut(aircraft)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  if (!isDue(expected_due_at, context.now)) throw tooEarlyRequest();
  return { lease: renew(context, aircraft, lease.weekly_fee), economy: context.game.economy, aircraft };
};

/** Returns the aircraft to its owner. No part of the fee is refunded. */
export const returnLease = (context: EndpointContext, instanceId: string): void => {
  const aircraft = findAircraftWithoutUnpaidFlight(context, instanceId);
  if (!aircraft.lease) throw conflict('AIRCRAFT_NOT_LEASED');
  removeAircraft(context, aircraft);
};

/**
 * Decides for a player who hasn't renewed the lease or returned the aircraft in time: renews the lease, or returns the aircraft
 * if it is worn out or the company can't pay.
 */
const settleTerm = (context: EndpointContext, aircraft: Aircraft, weeklyFee: number): void => {
  const { game, reference, now } = context;
  const fee = isWornOut(aircraft) ? 0 : weeklyFee;
  if (fee > 0 && game.economy.balance >= fee) {
    renew(context, aircraft, fee);
    return;
  }
  removeAircraft(context, aircraft);
  const event: AircraftLeaseEndedByServer = {
    // Clients tell the player only about returns with a new id. So no id may be used twice, not even after a new game has begun.
    id: Math.max(now, (game.leaseReturns.at(-1)?.id ?? 0) + 1),
    aircraft_instance_id: aircraft.instance_id,
    aircraft_name: reference.aircraft.getById(aircraft.aircraft_type_id)?.display_name ?? aircraft.aircraft_type_id,
    registration: aircraft.registration ?? '',
    required_fee: fee,
  };
  game.leaseReturns = [...game.leaseReturns.filter(({ id }) => id > now - NEWS_MS), event];
};

/**
 * Renews or ends each lease that has run out, if the player hasn't decided about it in time. An aircraft on a mission stays until
 * the mission is paid, however late that is.
 */
export const renewOrEndLeases = (context: EndpointContext): void => {
  const { game, now } = context;
  for (const aircraft of game.aircraft) {
    const { lease } = aircraft;
    const overdueMs = lease ? now - Date.parse(lease.lease_due_at) : -1;
    if (!lease || overdueMs < 0) continue;
    lease.renewal_pending = true;
    const patienceMs = isWornOut(aircraft) ? 0 : PATIENCE_MS;
    const isLeft = overdueMs >= patienceMs && !isAircraftInUse(game, aircraft) && !game.leaseBindings[aircraft.instance_id];
    if (isLeft) settleTerm(context, aircraft, lease.weekly_fee);
  }
};

/**
 * To be called after a flight, because the lease might have run out meanwhile. Returns whether the aircraft had to be returned.
 */
export const endLeaseAfterFlight = (context: EndpointContext, aircraftId: string): LeaseReturnFields => {
  renewOrEndLeases(context);
  const event = context.game.leaseReturns.find(({ aircraft_instance_id }) => aircraft_instance_id === aircraftId);
  if (!event) return { lease_returned: false };
  return {
    lease_returned: true,
    lease_returned_instance_id: aircraftId,
    lease_return_event_id: event.id,
    lease_return_required_fee: event.required_fee,
  };
};
