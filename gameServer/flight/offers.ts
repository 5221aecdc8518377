/** Offers that the server has signed. Each is kept for good: it may be flown, and paid, once. */
import { randomUUID } from 'node:crypto';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { CashPolicyVersion } from '../../rules/missions/reward.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { DispatcherSnapshot, LeaseAcceptance, MissionType } from '../../rules/records/mission.ts';
import type { ServerAircraft, ServerMovement } from '../../rules/records/server/company.ts';
import type { LeaseEnd, PaidSettlement } from '../../rules/records/server/missionCalls.ts';
import type { Turn } from '../endpoint.ts';
import { conflict } from '../refusals.ts';
import type { FlightPrice } from './flightPrice.ts';

export interface Offer {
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
  /** Fractions and factors of the coupons that were spent on it. */
  fuel_discount: number;
  xp_boost: number;
  coupons?: Pick<LeaseAcceptance, 'fuel_item_id' | 'xp_item_id'>;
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

type NewOffer = Omit<
  Offer,
  'offer_id' | 'status' | 'fuel_discount' | 'xp_boost' | 'coupons' | 'acceptance' | 'price' | 'outcome'
>;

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
  offersOf(turn).put(offer_id, { offer_id, status, fuel_discount: 0, xp_boost: 1, ...terms });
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
  return offer;
};

type Place = Pick<Airport, 'lat' | 'lon'>;

/** As the screens show it. */
export const routeNm = (from: Place, to: Place): number => Math.round(haversineNm(from.lat, from.lon, to.lat, to.lon));
