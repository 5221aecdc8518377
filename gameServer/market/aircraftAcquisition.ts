/**
 * Sells new and used aircraft to the company, and leases new ones to it. An aircraft from another airport flies to the hub by
 * itself.
 */
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { canPlayerAcquireAircraft, isSoldNew } from '../../rules/market/aircraftForSale.ts';
import { getBuyPrice, usedListingPrice, usedPurchasePrice } from '../../rules/market/aircraftPrices.ts';
import { calculateLeaseWeeklyFee } from '../../rules/market/leaseFee.ts';
import { calcMechInspectionXp, getUsedAircraftDiscount } from '../../rules/market/mechanicHelpWithAircraftPurchase.ts';
import { calcNewDeliveryDurationMs } from '../../rules/market/newAircraftDelivery.ts';
import { calcUsedDeliveryCost, calcUsedDeliveryDurationMs } from '../../rules/market/usedAircraftDelivery.ts';
import { canMarketOfferUsedAircraft } from '../../rules/market/usedAircraftSupply.ts';
import { canOperateAtAirport } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { pilotLicenceRatings } from '../../rules/records/staff.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { categoryToRequiredRating } from '../../rules/staff/licenceRatings.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { createAircraft } from '../fleet/createAircraft.ts';
import { putAircraftAtAirport } from '../fleet/fleet.ts';
import { checkHangarSpace } from '../fleet/hangarSpace.ts';
import { createLease } from '../fleet/leases.ts';
import { startTransit } from '../fleet/transit.ts';
import { spendCoupon } from '../inventory.ts';
import type { Aircraft } from '../playerGameState.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { addMechanicXp, hubMechanics } from '../staff/mechanics.ts';
import { staffOf } from '../staff/staffMembers.ts';

/**
 * What openDeal has found and checked. The later steps take the airports and the distance from
 * here instead of looking them up again.
 */
interface Deal {
  readonly type: CatalogueAircraft;
  readonly pickup: Airport;
  readonly hub: Airport;
  /** From the seller to the hub, in nautical miles. */
  readonly distance: number;
}

/**
 * The fields that openDeal needs. They are picked from the lease request, but both kinds of
 * purchase pass their requests too.
 */
type Wish = Pick<ServerRequest<'POST /v1/aircraft/lease'>, 'aircraft_type_id' | 'pickup_icao'>;

/**
 * Checks whether the company can acquire the aircraft. Throws when the player's rating, the hub or the hangar doesn't allow it.
 */
const openDeal = (context: EndpointContext, wish: Wish, isSold: (type: CatalogueAircraft) => boolean): Deal => {
  // All three endpoints call this before they take money or add an aircraft, so a refusal here
  // comes before any of that. The caller's isSold decides which types count as sold.
  const { game, reference } = context;
  const { hub: home, pilot_rating_index } = game.company;
  const type = reference.aircraft.getById(wish.aircraft_type_id);
  // A type that doesn't exist and one that isn't sold this way get the same refusal.
  if (!type || !isSold(type)) throw conflict('UNKNOWN_TYPE');
  const pickup = refuseIfMissing(reference.airports.getByIcao(wish.pickup_icao), 'AIRPORT_NOT_FOUND');
  // A company without a hub and a hub that the reference data doesn't know both end in
  // INVALID_DESTINATION.
  const hub = refuseIfMissing(home && reference.airports.getByIcao(home.icao), 'INVALID_DESTINATION');
  if (!canPlayerAcquireAircraft(pilot_rating_index, type)) {
    // The required rating is worked out just for the refusal, so that the client can show it
    // beside the current one. The decision itself was made by canPlayerAcquireAircraft.
    const required_rating = categoryToRequiredRating(type.category, type.engine_count, type.size);
    throw conflict('PLAYER_RATING_REQUIRED', { required_rating, current_rating: pilotLicenceRatings[pilot_rating_index] });
  }
  // The type must suit the hub, where the aircraft will end up. The pickup airport is not tested
  // for this.
  if (!canOperateAtAirport(type.allowed_airport_types, hub.type)) throw conflict('HUB_AIRPORT_INCOMPATIBLE');
  checkHangarSpace(context);
  return { type, pickup, hub, distance: distanceNm(pickup, hub) };
};

/**
 * Adds the aircraft to the company's fleet and brings it to the hub. When the seller is at the
 * hub, the aircraft is put there at once and durationMs goes unused; otherwise it sets off on a
 * transit of that length.
 */
const takeOver = (context: EndpointContext, aircraft: Aircraft, { pickup, hub }: Deal, durationMs: number): void => {
  context.game.aircraft.push(aircraft);
  if (pickup.icao === hub.icao) putAircraftAtAirport(context, aircraft, hub.icao);
  else startTransit(context, aircraft, { to: hub.icao, cause: 'DELIVERY_COMPLETE', durationMs });
};

/**
 * Shared by purchase and lease. The aircraft starts at the pickup airport and is registered in
 * that airport's country. A bought aircraft gets null as its lease, a leased one its terms.
 */
const deliverNew = (context: EndpointContext, deal: Deal, registration: string, lease: Aircraft['lease']): Aircraft => {
  const { type, pickup, distance } = deal;
  const papers = { at: pickup.icao, registration, reg_country: pickup.iso_country };
  // The spread makes a new object with the lease set. This same object must go both to takeOver
  // and into the reply, or the reply would describe a different aircraft from the one in the
  // fleet.
  const aircraft: Aircraft = { ...createAircraft(type, papers), lease };
  takeOver(context, aircraft, deal, calcNewDeliveryDurationMs(distance, type.cruise_speed_kts));
  return aircraft;
};

/** Gives the mechanics at the hub experience for inspecting the aircraft. */
const inspect = (context: EndpointContext, price: number) =>
  addMechanicXp(context, hubMechanics(context), calcMechInspectionXp(price));

type Purchase = 'POST /v1/aircraft/purchase';

export const purchaseNewAircraft = (context: EndpointContext, wish: ServerRequest<Purchase>): ServerReplyData<Purchase> => {
  const { aircraft_type_id, discount_item_id } = wish;
  const deal = openDeal(context, wish, isSoldNew);
  // A coupon is valid for one category of aircraft, which its id names: "ITM_DISC_SINGLE_PISTON_C".
  const prefix = `ITM_DISC_${deal.type.category.toUpperCase().replaceAll(' ', '_')}_`;
  // Without a coupon the optional call gives undefined, which is not false, so the purchase goes
  // on. A coupon for another category gives false and is refused before it is spent.
  if (discount_item_id?.startsWith(prefix) === false) throw conflict('ITEM_NOT_USABLE');
  // The coupon is spent first because its result goes into the price. The same price is then paid,
  // reported and used for the mechanics' experience.
  const price = getBuyPrice(deal.type, spendCoupon(context, discount_item_id, 'DISCOUNT_AIRCRAFT'));
  context.pay(price, 'AIRCRAFT');
  // Building the reply also does work: deliverNew adds the aircraft and inspect hands out
  // experience, both after the payment. The inventory is sent along when a coupon was named;
  // otherwise the spread of false adds no field.
  return {
    economy: context.game.economy,
    aircraft: deliverNew(context, deal, wish.registration, null),
    purchase: { price, aircraft_type_id, breakdown: {} },
    mechanics: inspect(context, price),
    ...(discount_item_id !== null && { inventory: context.game.inventory }),
  };
};

type Lease = 'POST /v1/aircraft/lease';

/**
 * The first weekly fee is due at once and is paid before the aircraft is delivered. Unlike a
 * purchase, a lease takes no coupon and gives the mechanics no experience.
 */
export const lease = (context: EndpointContext, wish: ServerRequest<Lease>): ServerReplyData<Lease> => {
  const { game, reference, now } = context;
  const deal = openDeal(context, wish, isSoldNew);
  const discount = getAssignedHrSkillValue(staffOf(game, reference), 'H11');
  const weekly_fee = calculateLeaseWeeklyFee(deal.type.price_new, discount, deal.type.aircraft_id, { now });
  context.pay(weekly_fee, 'LEASE');
  // The terms hold the same fee that was just paid. One object serves both the aircraft and the
  // reply, so their due dates agree.
  const terms = createLease(now, weekly_fee);
  return {
    economy: game.economy,
    aircraft: deliverNew(context, deal, wish.registration, terms),
    lease: { weekly_fee, lease_due_at: terms.lease_due_at },
  };
};

type Used = 'POST /v1/market/used/purchase';

/**
 * Sells a used aircraft. The server doesn't know the client's listings. It only checks whether such an aircraft could be listed
 * at all.
 */
export const buyUsed = (context: EndpointContext, wish: ServerRequest<Used>): ServerReplyData<Used> => {
  const { game, reference } = context;
  const { life_ratio, registration, reg_country } = wish;
  // Used aircraft follow another rule than new ones: any type with a market region will do,
  // whether or not isSoldNew accepts it.
  const deal = openDeal(context, wish, ({ market_region }) => market_region !== null);
  const { type, pickup, hub, distance } = deal;
  // The delivery always goes to the hub, so a request that names another destination is refused
  // instead of being silently redirected.
  if (wish.destination_icao !== hub.icao) throw conflict('INVALID_DESTINATION');
  if (!canMarketOfferUsedAircraft(life_ratio, pickup.iso_country)) throw conflict('LISTING_NOT_FOUND');

  const { discount } = getUsedAircraftDiscount(staffOf(game, reference), hub.icao);
  // The price is worked out here from the price of a new aircraft and the life ratio, and the
  // mechanics' discount is taken off that. Delivery is added afterwards at its full cost: 100,000
  // after the discount and 2,000 for delivery make a total of 102,000.
  const aircraft_price = usedPurchasePrice(usedListingPrice(type.price_new, life_ratio), discount);
  const total = aircraft_price + calcUsedDeliveryCost(distance, type);
  context.pay(total, 'AIRCRAFT');
  const aircraft = createAircraft(type, { at: pickup.icao, registration, reg_country, lifeRatio: life_ratio });
  takeOver(context, aircraft, deal, calcUsedDeliveryDurationMs(distance, type.cruise_speed_kts));
  // The experience is based on the total, so the cost of delivery counts towards it here.
  return { economy: game.economy, aircraft, breakdown: { aircraft_price, total }, mechanics: inspect(context, total) };
};
