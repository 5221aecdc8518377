/**
 * Sells new and used aircraft to the company, and leases new ones to it. An aircraft from another airport flies to the hub by
 * itself.
 */
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { canPlayerAcquireAircraft, isSoldNew } from '../../rules/market/aircraftForSale.ts';
import { getBuyPrice, usedListingPrice, usedPurchasePrice } from '../../rules/market/aircraftPrices.ts';
import { calcMechInspectionXp, getUsedAircraftDiscount } from '../../rules/market/hubMechanics.ts';
import { calculateLeaseWeeklyFee } from '../../rules/market/leaseFee.ts';
import { calcNewDeliveryDurationMs } from '../../rules/market/newAircraftDelivery.ts';
import { calcUsedDeliveryCost, calcUsedDeliveryDurationMs } from '../../rules/market/usedAircraftDelivery.ts';
import { canListUsedAircraft } from '../../rules/market/usedAircraftSupply.ts';
import { canOperateAtAirport } from '../../rules/missions/missionClass.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { pilotRatings } from '../../rules/records/staff.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/hrSkills.ts';
import { categoryToRequiredRating } from '../../rules/staff/ratings.ts';
import type { RequestTurn } from '../endpoint.ts';
import { createAircraft } from '../fleet/createAircraft.ts';
import { placeAircraft } from '../fleet/fleet.ts';
import { checkHangarSpace } from '../fleet/hangarSpace.ts';
import { createLease } from '../fleet/leases.ts';
import { startTransit } from '../fleet/transit.ts';
import type { Aircraft } from '../game.ts';
import { spendCoupon } from '../inventory.ts';
import { conflict, found } from '../refusals.ts';
import { addMechanicXp, hubMechanics } from '../staff/mechanics.ts';
import { staffOf } from '../staff/staffMembers.ts';

interface Deal {
  readonly type: CatalogueAircraft;
  readonly pickup: Airport;
  readonly hub: Airport;
  /** From the seller to the hub, in nautical miles. */
  readonly distance: number;
}

type Wish = Pick<ServerRequest<'POST /v1/aircraft/lease'>, 'aircraft_type_id' | 'pickup_icao'>;

/**
 * Checks whether the company can acquire the aircraft. Throws when the player's rating, the hub or the hangar doesn't allow it.
 */
const openDeal = (turn: RequestTurn, wish: Wish, isSold: (type: CatalogueAircraft) => boolean): Deal => {
  const { game, reference } = turn;
  const { hub: home, pilot_rating_index } = game.company;
  const type = reference.aircraft.getById(wish.aircraft_type_id);
  if (!type || !isSold(type)) throw conflict('UNKNOWN_TYPE');
  const pickup = found(reference.airports.getByIcao(wish.pickup_icao), 'AIRPORT_NOT_FOUND');
  const hub = found(home && reference.airports.getByIcao(home.icao), 'INVALID_DESTINATION');
  if (!canPlayerAcquireAircraft(pilot_rating_index, type)) {
    const required_rating = categoryToRequiredRating(type.category, type.engine_count, type.size);
    throw conflict('PLAYER_RATING_REQUIRED', { required_rating, current_rating: pilotRatings[pilot_rating_index] });
  }
  if (!canOperateAtAirport(type.allowed_airport_types, hub.type)) throw conflict('HUB_AIRPORT_INCOMPATIBLE');
  checkHangarSpace(turn);
  return { type, pickup, hub, distance: distanceNm(pickup, hub) };
};

const takeOver = (turn: RequestTurn, aircraft: Aircraft, { pickup, hub }: Deal, durationMs: number): void => {
  turn.game.aircraft.push(aircraft);
  if (pickup.icao === hub.icao) placeAircraft(turn, aircraft, hub.icao);
  else startTransit(turn, aircraft, { to: hub.icao, cause: 'DELIVERY_COMPLETE', durationMs });
};

const deliverNew = (turn: RequestTurn, deal: Deal, registration: string, lease: Aircraft['lease']): Aircraft => {
  const { type, pickup, distance } = deal;
  const papers = { at: pickup.icao, registration, reg_country: pickup.iso_country };
  const aircraft: Aircraft = { ...createAircraft(type, papers), lease };
  takeOver(turn, aircraft, deal, calcNewDeliveryDurationMs(distance, type.cruise_speed_kts));
  return aircraft;
};

/** Gives the mechanics at the hub experience for inspecting the aircraft. */
const inspect = (turn: RequestTurn, price: number) => addMechanicXp(turn, hubMechanics(turn), calcMechInspectionXp(price));

type Purchase = 'POST /v1/aircraft/purchase';

export const purchaseNewAircraft = (turn: RequestTurn, wish: ServerRequest<Purchase>): ServerReplyData<Purchase> => {
  const { aircraft_type_id, discount_item_id } = wish;
  const deal = openDeal(turn, wish, isSoldNew);
  // A coupon is valid for one category of aircraft, which its id names: "ITM_DISC_SINGLE_PISTON_C".
  const prefix = `ITM_DISC_${deal.type.category.toUpperCase().replaceAll(' ', '_')}_`;
  if (discount_item_id?.startsWith(prefix) === false) throw conflict('ITEM_NOT_USABLE');
  const price = getBuyPrice(deal.type, spendCoupon(turn, discount_item_id, 'DISCOUNT_AIRCRAFT'));
  turn.pay(price, 'AIRCRAFT');
  return {
    economy: turn.game.economy,
    aircraft: deliverNew(turn, deal, wish.registration, null),
    purchase: { price, aircraft_type_id, breakdown: {} },
    mechanics: inspect(turn, price),
    ...(discount_item_id !== null && { inventory: turn.game.inventory }),
  };
};

type Lease = 'POST /v1/aircraft/lease';

export const lease = (turn: RequestTurn, wish: ServerRequest<Lease>): ServerReplyData<Lease> => {
  const { game, reference, now } = turn;
  const deal = openDeal(turn, wish, isSoldNew);
  const discount = getAssignedHrSkillValue(staffOf(game, reference), 'H11');
  const weekly_fee = calculateLeaseWeeklyFee(deal.type.price_new, discount, deal.type.aircraft_id, { now });
  turn.pay(weekly_fee, 'LEASE');
  const terms = createLease(now, weekly_fee);
  return {
    economy: game.economy,
    aircraft: deliverNew(turn, deal, wish.registration, terms),
    lease: { weekly_fee, lease_due_at: terms.lease_due_at },
  };
};

type Used = 'POST /v1/market/used/purchase';

/**
 * Sells a used aircraft. The server doesn't know the client's listings. It only checks whether such an aircraft could be listed
 * at all.
 */
export const buyUsed = (turn: RequestTurn, wish: ServerRequest<Used>): ServerReplyData<Used> => {
  const { game, reference } = turn;
  const { life_ratio, registration, reg_country } = wish;
  const deal = openDeal(turn, wish, ({ market_region }) => market_region !== null);
  const { type, pickup, hub, distance } = deal;
  if (wish.destination_icao !== hub.icao) throw conflict('INVALID_DESTINATION');
  if (!canListUsedAircraft(life_ratio, pickup.iso_country)) throw conflict('LISTING_NOT_FOUND');

  const { discount } = getUsedAircraftDiscount(staffOf(game, reference), hub.icao);
  const aircraft_price = usedPurchasePrice(usedListingPrice(type.price_new, life_ratio), discount);
  const total = aircraft_price + calcUsedDeliveryCost(distance, type);
  turn.pay(total, 'AIRCRAFT');
  const aircraft = createAircraft(type, { at: pickup.icao, registration, reg_country, lifeRatio: life_ratio });
  takeOver(turn, aircraft, deal, calcUsedDeliveryDurationMs(distance, type.cruise_speed_kts));
  return { economy: game.economy, aircraft, breakdown: { aircraft_price, total }, mechanics: inspect(turn, total) };
};
