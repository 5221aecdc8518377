/** Spends the player's coupons on a mission and reserves its leased aircraft. Also ends a mission that the player gives up. */
import { reputationAfterChange } from '../../rules/company/reputation.ts';
import type { LeasedAircraftMissionAcceptance } from '../../rules/records/mission.ts';
import { buildSpentCoupons, missionCoupons, type SpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { giveBackContract } from '../contracts/claimedContract.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { isFlownByHiredCrew } from '../fleet/fleet.ts';
import { spendCoupon } from '../inventory.ts';
import { conflict } from '../refusals.ts';
import { findUnpaidFlight, type Offer, offerFieldNameByCoupon, offerStoreOf, readOffer } from './offers.ts';

/** Spends coupons only once for each offer. Later calls return the ones that were spent first. */
const spendCoupons = (context: EndpointContext, offer: Offer, wish: Partial<SpentCoupons>): SpentCoupons => {
  offer.coupons ??= buildSpentCoupons((coupon) => {
    const itemId = wish[`${coupon}_item_id`] ?? null;
    if (itemId !== null) offer[offerFieldNameByCoupon[coupon]] = spendCoupon(context, itemId, missionCoupons[coupon].effect);
    return itemId;
  });
  return offer.coupons;
};

type Consume = 'POST /v1/missions/consume-items';

export const spendMissionCoupons = (context: EndpointContext, wish: ServerRequest<Consume>): ServerReplyData<Consume> => {
  const offer = readOffer(context, wish.offer_token);
  if (offer.status === 'CANCELLED') throw conflict('INVALID_OFFER');
  const coupons = spendCoupons(context, offer, wish);
  offerStoreOf(context).put(offer.offer_id, offer);
  return { offer_id: offer.offer_id, inventory: context.game.inventory, ...coupons };
};

/** Frees the aircraft that is reserved for the mission. Returns false when no aircraft was reserved. */
export const releaseReservedAircraft = ({ game }: EndpointContext, { offer_id }: Pick<Offer, 'offer_id'>): boolean => {
  const held = Object.entries(game.leaseBindings).find(([, holder]) => holder === offer_id);
  if (held) delete game.leaseBindings[held[0]];
  return held !== undefined;
};

const checkLease = (context: EndpointContext, offer: Offer, aircraftId: string): string | null => {
  const { game, now } = context;
  const blocked = (reason: string) => conflict('LEASE_START_BLOCKED', { reason });
  const aircraft = game.aircraft.find(({ instance_id }) => instance_id === aircraftId);
  if (!aircraft) throw blocked('LEASE_RETURNED');
  if (isFlownByHiredCrew(game, aircraftId)) throw blocked('MISSION_IN_PROGRESS');
  const unpaid = findUnpaidFlight(context, aircraftId);
  if (unpaid && unpaid.offer_id !== offer.offer_id) throw blocked('MISSION_IN_PROGRESS');
  const due = aircraft.lease?.lease_due_at ?? null;
  if (due !== null && Date.parse(due) <= now) throw blocked('LEASE_EXPIRED');
  return due;
};

type Bind = 'POST /v1/missions/lease-bind';

export const reserveLeasedAircraft = (context: EndpointContext, wish: ServerRequest<Bind>): ServerReplyData<Bind> => {
  const { game, requestId, time } = context;
  const { aircraft_instance_id } = wish;
  const offer = readOffer(context, wish.offer_token);
  const { offer_id, status } = offer;
  if (status === 'CANCELLED' || status === 'COLLECTED') return { bound: false, lease_due_at: null, terminal: status };

  // An aircraft that is reserved for this mission stays reserved, even if its lease runs out during the flight.
  const isHeld = game.leaseBindings[aircraft_instance_id] === offer_id;
  const lease = game.aircraft.find(({ instance_id }) => instance_id === aircraft_instance_id)?.lease;
  const lease_due_at = isHeld ? (lease?.lease_due_at ?? null) : checkLease(context, offer, aircraft_instance_id);
  releaseReservedAircraft(context, offer);
  game.leaseBindings[aircraft_instance_id] = offer_id;
  if (status === 'SIGNED') offer.status = 'BOUND';
  if (wish.acceptance && offer.acceptance?.aircraft_instance_id !== aircraft_instance_id) {
    const coupons = spendCoupons(context, offer, wish);
    offer.acceptance = { offer_id, aircraft_instance_id, request_id: requestId, accepted_at: time, ...coupons };
  }
  offerStoreOf(context).put(offer_id, offer);
  return {
    bound: true,
    lease_due_at,
    ...(wish.acceptance && { acceptance: offer.acceptance as LeasedAircraftMissionAcceptance, inventory: game.inventory }),
  };
};

type Abandon = 'POST /v1/missions/lease-abandon';

/** Ends a mission that the player gives up, whether its aircraft is leased or not. This costs reputation. */
export const abandonMission = (context: EndpointContext, { offer_token }: ServerRequest<Abandon>): ServerReplyData<Abandon> => {
  const { economy } = context.game;
  const offer = readOffer(context, offer_token);
  const { status } = offer;
  if (status === 'READY' || status === 'COLLECTED') throw conflict('OFFER_ALREADY_SETTLED');
  if (status !== 'CANCELLED') economy.reputation = reputationAfterChange(economy.reputation, -1);
  offerStoreOf(context).put(offer.offer_id, { ...offer, status: 'CANCELLED' });
  if (offer.contract) giveBackContract(context, offer.contract.contract_id);
  return { returned: releaseReservedAircraft(context, offer), economy };
};
