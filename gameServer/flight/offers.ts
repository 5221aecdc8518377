/** Signs the offers of missions, and keeps them for good, because each offer can be flown and paid only once. */
import { randomUUID } from 'node:crypto';
import type { CashRewardRatesVersion } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import type { DispatcherSnapshot, LeasedAircraftMissionAcceptance, MissionType } from '../../rules/records/mission.ts';
import type { MissionCoupon, SpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { ServerAircraft, ServerMovement } from '../../rules/records/server/company.ts';
import type { LeaseReturnFields, PaidSettlement } from '../../rules/records/server/missionCalls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { conflict } from '../refusals.ts';
import type { FlightPrice } from './flightPrice.ts';

/** The fields of an offer that coupons change, with their values when no coupon is spent. */
const withoutCoupons = { fuel_discount: 0, xp_boost: 1 };
export const offerFieldNameByCoupon: Readonly<Record<MissionCoupon, keyof typeof withoutCoupons>> = {
  fuel: 'fuel_discount',
  xp: 'xp_boost',
};

type OfferEffects = typeof withoutCoupons;
export interface Offer extends OfferEffects {
  readonly offer_id: string;
  readonly scope: 'general' | 'competitive' | 'check_ride';
  status: 'SIGNED' | 'BOUND' | 'READY' | 'COLLECTED' | 'CANCELLED';
  readonly dep_icao: string;
  readonly arr_icao: string;
  readonly distance_nm: number;
  readonly mission_type: MissionType;
  readonly load_factor: number;
  readonly variation: number;
  readonly cash_policy_version: CashRewardRatesVersion;
  readonly dispatcher: DispatcherSnapshot | null;
  /** The factors by which reward events raise the pay and the experience. They are fixed when the offer is signed. */
  readonly event: { readonly cash: number; readonly xp: number };
  /** The coupons that the player has spent on this mission. */
  coupons?: SpentCoupons;
  /** Only for a leased aircraft: when the player accepted this mission, and with which coupons. */
  acceptance?: LeasedAircraftMissionAcceptance;
  /** The competitive contract that this flight is for, if there is one. */
  readonly contract?: { readonly contract_id: string; readonly created_at: string; readonly base_reward: number };
  /** What the flight earns. Absent until the flight has landed and the server has priced it. */
  price?: FlightPrice;
  /** The results of the flight, such as the money that was paid. Absent until the flight is paid. */
  outcome?: FlightOutcome;
}

export interface FlightOutcome extends LeaseReturnFields {
  readonly settlement: PaidSettlement;
  readonly aircraft: ServerAircraft;
  /** The ids of all employees who have gained experience from the flight. */
  readonly crew: readonly string[];
  readonly movement: ServerMovement | null;
}

export const offerStoreOf = (context: EndpointContext) => context.recordStore<Offer>('offers');

type NewOffer = Omit<Offer, 'offer_id' | 'status' | keyof OfferEffects | 'coupons' | 'acceptance' | 'price' | 'outcome'>;

/**
 * Signs an offer. `offer_id` comes first in the token, because the client identifies each operation by the token's first 64
 * characters. Without the id, these could be the same for two similar offers.
 */
export const issueSignedOffer = (
  context: EndpointContext,
  terms: NewOffer,
  status: Offer['status'] = 'SIGNED',
): { readonly offer_id: string; readonly token: string } => {
  const offer_id = randomUUID();
  const { dep_icao, arr_icao, mission_type, distance_nm, scope } = terms;
  const payload = { dep: { icao: dep_icao }, arr: { icao: arr_icao }, mission_type, distance_nm, scope };
  offerStoreOf(context).put(offer_id, { offer_id, status, ...withoutCoupons, ...terms });
  return { offer_id, token: context.tokens.seal({ offer_id, payload }) };
};

/** Returns the flight on this aircraft that has landed, but isn't paid yet. */
export const findUnpaidFlight = (context: EndpointContext, aircraftId: string): Offer | null => {
  const offer = offerStoreOf(context).get(context.game.leaseBindings[aircraftId] ?? '');
  return offer?.status === 'READY' ? offer : null;
};

/** Returns the offer that belongs to the token. Throws when the token is forged or another player's. */
export const readOffer = (context: EndpointContext, token: string): Offer => {
  const claims = context.tokens.open(token) as { readonly offer_id?: string } | null;
  const offer = claims?.offer_id ? offerStoreOf(context).get(claims.offer_id) : null;
  if (!offer) throw conflict('INVALID_OFFER');
  // An offer from an earlier version lacks the fields for kinds of coupons that were added since.
  return { ...withoutCoupons, ...offer };
};
