/** Offers that the server has signed. Each is kept for good: it may be flown, and paid, once. */
import { randomUUID } from 'node:crypto';
import type { CashPolicyVersion } from '../../rules/missions/reward.ts';
import type { DispatcherSnapshot, LeaseAcceptance, MissionType } from '../../rules/records/mission.ts';
import type { MissionCoupon, SpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { ServerAircraft, ServerMovement } from '../../rules/records/server/company.ts';
import type { LeaseEnd, PaidSettlement } from '../../rules/records/server/missionCalls.ts';
import type { Turn } from '../endpoint.ts';
import { conflict } from '../refusals.ts';
import type { FlightPrice } from './flightPrice.ts';

/** What coupons do to an offer, and how it is without any: fractions and factors. */
const withoutCoupons = { fuel_discount: 0, xp_boost: 1 };
export const couponFields: Readonly<Record<MissionCoupon, keyof typeof withoutCoupons>> = {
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
  readonly cash_policy_version: CashPolicyVersion;
  readonly dispatcher: DispatcherSnapshot | null;
  /** Of the reward events at its signing. */
  readonly event: { readonly cash: number; readonly xp: number };
  /** Those that were spent on it. */
  coupons?: SpentCoupons;
  /** The receipt for a mission on a leased aircraft. */
  acceptance?: LeaseAcceptance;
  /** Only of a contract that was claimed. */
  readonly contract?: { readonly contract_id: string; readonly created_at: string; readonly base_reward: number };
  /** Frozen when the flight has landed. */
  price?: FlightPrice;
  /** Once it is paid. */
  outcome?: FlightOutcome;
}

export interface FlightOutcome extends LeaseEnd {
  readonly settlement: PaidSettlement;
  readonly aircraft: ServerAircraft;
  /** Everybody who has learnt from it. */
  readonly crew: readonly string[];
  readonly movement: ServerMovement | null;
}

export const offersOf = (turn: Turn) => turn.shelf<Offer>('offers');

type NewOffer = Omit<Offer, 'offer_id' | 'status' | keyof OfferEffects | 'coupons' | 'acceptance' | 'price' | 'outcome'>;

/**
 * The client names its operations by the first 64 characters of the token: they hold the id only when that
 * comes first.
 */
export const signOffer = (
  turn: Turn,
  terms: NewOffer,
  status: Offer['status'] = 'SIGNED',
): { readonly offer_id: string; readonly token: string } => {
  const offer_id = randomUUID();
  const { dep_icao, arr_icao, mission_type, distance_nm, scope } = terms;
  const payload = { dep: { icao: dep_icao }, arr: { icao: arr_icao }, mission_type, distance_nm, scope };
  offersOf(turn).put(offer_id, { offer_id, status, ...withoutCoupons, ...terms });
  return { offer_id, token: turn.tokens.seal({ offer_id, payload }) };
};

/** The flight on this aircraft that has landed and waits for the player's click. */
export const unpaidFlight = (turn: Turn, aircraftId: string): Offer | null => {
  const offer = offersOf(turn).get(turn.game.leaseBindings[aircraftId] ?? '');
  return offer?.status === 'READY' ? offer : null;
};

/** Of this player, or the refusal of a token that is forged or another's. */
export const readOffer = (turn: Turn, token: string): Offer => {
  const claims = turn.tokens.open(token) as { readonly offer_id?: string } | null;
  const offer = claims?.offer_id ? offersOf(turn).get(claims.offer_id) : null;
  if (!offer) throw conflict('INVALID_OFFER');
  // One that is older than a kind of coupon says nothing of it.
  return { ...withoutCoupons, ...offer };
};
