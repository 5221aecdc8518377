/** Pays a flight that a shutdown of the server ends, for the share of the way that was flown. */
import { journeyNm } from '../../rules/airports/travel.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { addItems } from '../inventory.ts';
import { Refusal } from '../refusals.ts';
import { isShutdownAnnounced } from '../shutdownNotice.ts';
import { type FlightPrice, findAirportByCode, hasArrived, priceFlight } from './flightPrice.ts';
import { completeFlight } from './flightSettlement.ts';
import { type Offer, readOffer } from './offers.ts';

type Call = 'POST /v1/missions/maintenance-complete';

/** Returns the share of the way that was flown, from 0 to 1. A missing position means that the player hasn't taken off. */
const flownShare = (context: EndpointContext, { arr_icao, distance_nm }: Offer, { position }: ServerRequest<Call>): number => {
  if (!position || distance_nm <= 0) return 0;
  return Math.min(1, Math.max(0, 1 - journeyNm(position, findAirportByCode(context, arr_icao)) / distance_nm));
};

const payShare = (price: FlightPrice, flown: number): FlightPrice => {
  const { money } = price;
  const part = (amount: number): number => Math.round(amount * flown);
  const [reward, fuel_cost] = [part(money.reward_after_premium), part(money.fuel_cost)];
  const arrived = { ...price, flown };
  return {
    ...arrived,
    money: {
      ...money,
      base_reward: part(money.base_reward),
      region_bonus: part(money.region_bonus),
      continent_bonus: part(money.continent_bonus),
      weather_bonus: part(money.weather_bonus),
      airport_bonus: part(money.airport_bonus),
      airport_bonus_after_premium: part(money.airport_bonus_after_premium),
      reward_after_premium: reward,
      fuel_cost,
      landing_fee: part(money.landing_fee),
      lighting_fee: part(money.lighting_fee),
      net_earned: reward * (money.is_critical ? 2 : 1) - fuel_cost,
      smuggling_busted: money.smuggling_busted && hasArrived(arrived),
      drops: hasArrived(arrived) ? money.drops : [],
      maintenance: { progress_ratio: flown },
    },
  };
};

/** Returns the flight's pilots, without those who have left the company meanwhile. */
const presentCrew = ({ game }: EndpointContext, { captain_instance_id, copilot_instance_id }: ServerRequest<Call>) => {
  const findId = (id: string | null) => game.employees.find(({ instance_id }) => instance_id === id)?.instance_id ?? null;
  return { captain_instance_id: findId(captain_instance_id), copilot_instance_id: findId(copilot_instance_id) };
};

const priceWay = (context: EndpointContext, offer: Offer, request: ServerRequest<Call>): FlightPrice => {
  // A flight that has already landed is paid in full.
  if (offer.price) return payShare(offer.price, 1);
  const price = priceFlight(context, offer, { ...request, ...presentCrew(context, request), landing_grade: 'Firm' });
  return payShare(price, offer.status === 'CANCELLED' ? 0 : flownShare(context, offer, request));
};

/**
 * Settles the flight that the server's shutdown has ended. Even a flight that ended before the shutdown gets a settlement,
 * because the client repeats this request until it gets an answer, and blocks the game meanwhile.
 */
export const settleForShutdown = (context: EndpointContext, request: ServerRequest<Call>): ServerReplyData<Call> => {
  if (!isShutdownAnnounced(context, request.revision))
    throw new Refusal(400, 'INVALID_REQUEST', 'MAINTENANCE_SETTLEMENT_NOT_OPEN');
  const offer = readOffer(context, request.offer_token);
  const price = offer.outcome ? undefined : priceWay(context, offer, request);
  const coupons = Object.values(offer.coupons ?? {}).flatMap((id) => id ?? []);
  // Coupons have no effect on a flight that came no nearer to its destination. Giving up a mission still costs them.
  if (price?.flown === 0 && offer.status !== 'CANCELLED') addItems(context, coupons);
  return { ...completeFlight(context, offer, price, request.xp_elapsed_sec), inventory: context.game.inventory };
};
