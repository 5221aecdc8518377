/** Sells the player a check ride, the test flight for the next rating. Then offers the flight, and grants the rating. */
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { getMissionCandidateBounds } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { RATING_DEFS, type RatingDefinition } from '../../rules/staff/playerLicenceRatings.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { addMilesForFlightTime } from '../playerExperienceAndMiles.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { issueSignedOffer, offerStoreOf, readOffer } from './offers.ts';

const NEAREST_NM = 50;
/**
 * How far away the destination can be. Each distance is tried only if no nearer airport is suitable, as on a remote island. The
 * steps are small, so that the aircraft can reach the destination.
 */
const FARTHEST_NM = [150, 200, 300, 400, 600, 800, 1200, 1500, 2000];
const WEEK_MS = 7 * 86_400_000;

/** The shortest runway on which the aircraft of each rating can land easily, in feet. */
const shortestRunways = [0, 2500, 5000, 6500, 8000];
/** The same for the take-off without passengers and cargo. A light aircraft can take off from every hub. */
const shortestTakeoffRunways = [0, 0, 3300, 4300, 5300];

/** Returns the player's next rating. Throws when `index` belongs to any other rating. */
const nextRating = ({ game }: EndpointContext, index: number): RatingDefinition => {
  const rating = refuseIfMissing(RATING_DEFS[index], 'UNKNOWN_RATING');
  if (index !== game.company.pilot_rating_index + 1) throw conflict('RATING_NOT_NEXT');
  return rating;
};

type Pay = 'POST /v1/operations/check-ride/pay';

export const payCheckRideFee = (context: EndpointContext, { rating_index }: ServerRequest<Pay>): ServerReplyData<Pay> => {
  const { economy, paidCheckRides } = context.game;
  const { fee, requiredLevel } = nextRating(context, rating_index);
  if (economy.level < requiredLevel) throw conflict('REQUIREMENT_NOT_MET');
  const already_paid = paidCheckRides.includes(rating_index);
  if (!already_paid) {
    context.pay(fee, 'CHECK_RIDE');
    paidCheckRides.push(rating_index);
  }
  return { economy, check_ride: { rating_index, fee, already_paid } };
};

/** The longest runway comes first. At some small airports, no runway is known. */
const hasRunway = ({ runways: [longest] }: AirportWithRunways, shortest: number): boolean =>
  (longest?.length_ft ?? 0) >= shortest;

/**
 * Draws an airport whose runway is long enough, as near to `from` as these distances allow. Refuses the request if there is none.
 */
const drawAirport = (
  { reference, rng }: EndpointContext,
  from: AirportWithRunways,
  shortest: number,
  nearest: number,
  distances: readonly number[],
): AirportWithRunways => {
  for (const farthest of distances) {
    const near = reference.airports
      .queryBounds({ ...getMissionCandidateBounds(from.lat, from.lon, farthest), zoom: 8 })
      .filter((airport) => distanceNm(from, airport) >= nearest && distanceNm(from, airport) <= farthest);
    while (near.length > 0) {
      const [drawn] = near.splice(Math.floor(rng() * near.length), 1);
      const airport = drawn && reference.airports.getByIcao(drawn.icao);
      if (airport && hasRunway(airport, shortest)) return airport;
    }
  }
  throw conflict('NO_ROUTE');
};

/** Returns the hub, or an airport near it if the aircraft can't take off from the hub's short runways. */
const findDeparture = (context: EndpointContext, hub: AirportWithRunways, shortest: number): AirportWithRunways =>
  hasRunway(hub, shortest) ? hub : drawAirport(context, hub, shortest, 0, [15, 30, 60, 100, ...FARTHEST_NM]);

/**
 * The check rides by the id of their offer. `special_granted` holds the miles that the flight has earned, and is missing until
 * the rating is granted.
 */
const ridesOf = ({ recordStore }: EndpointContext) =>
  recordStore<{ readonly rating_index: number; special_granted?: number }>('check rides');

type Ask = 'POST /v1/missions/check-ride/offer';

export const offerCheckRide = (context: EndpointContext, { rating_index }: ServerRequest<Ask>): ServerReplyData<Ask> => {
  const { game, reference, now } = context;
  nextRating(context, rating_index);
  if (!game.paidCheckRides.includes(rating_index)) throw conflict('FEE_NOT_PAID');
  const hub = refuseIfMissing(game.company.hub && reference.airports.getByIcao(game.company.hub.icao), 'NO_HUB');
  const departure = findDeparture(context, hub, shortestTakeoffRunways[rating_index] ?? 0);
  const arrival = drawAirport(context, departure, shortestRunways[rating_index] ?? 0, NEAREST_NM, FARTHEST_NM);
  const { offer_id, token } = issueSignedOffer(context, {
    scope: 'check_ride',
    dep_icao: departure.icao,
    arr_icao: arrival.icao,
    distance_nm: Math.round(distanceNm(departure, arrival)),
    mission_type: 'Training',
    load_factor: 0,
    variation: 1,
    cash_policy_version: 'legacy',
    dispatcher: null,
    event: { cash: 1, xp: 1 },
  });
  ridesOf(context).put(offer_id, { rating_index });
  const expires_at = new Date(now + WEEK_MS).toISOString();
  return { offer: { dep: { icao: departure.icao }, arr: { icao: arrival.icao }, token, offer_id, expires_at } };
};

type Grant = 'POST /v1/operations/check-ride/grant';

/** Grants the rating once for each offer. A repeated request gets the same answer. */
export const grantRating = (context: EndpointContext, wish: ServerRequest<Grant>): ServerReplyData<Grant> => {
  const { economy, company } = context.game;
  const offer = readOffer(context, wish.offer_token);
  const ride = refuseIfMissing(ridesOf(context).get(offer.offer_id), 'INVALID_OFFER');
  const { rating_index } = ride;
  const isNew = ride.special_granted === undefined;
  if (isNew) {
    nextRating(context, rating_index);
    company.pilot_rating_index = rating_index;
    company.current_airport_icao = offer.arr_icao;
    ride.special_granted = addMilesForFlightTime(context.game, wish.flight_seconds);
    ridesOf(context).put(offer.offer_id, ride);
    offerStoreOf(context).put(offer.offer_id, { ...offer, status: 'COLLECTED' });
  }
  const destination_icao = offer.arr_icao;
  const user = { current_airport_icao: destination_icao };
  return {
    economy,
    rating: { rating_index },
    pilot_rating_index: company.pilot_rating_index,
    special_granted: ride.special_granted ?? 0,
    movement: isNew ? { cause: 'CHECK_RIDE', destination_icao, user, aircraft: [], employees: [] } : null,
  };
};
