/** Answers the calls about check rides, the flights that earn the player a rating. */
import type { CheckRideCalls } from '../../rules/records/server/checkRideCalls.ts';
import { fits, nonEmptyText, type Shape, unfitValueMarker, wholeNumber } from '../../rules/valueShapes.ts';
import { defineMutation, defineQuery, type EndpointGroup } from '../endpointDefinition.ts';
import { grantRating, offerCheckRide, payCheckRideFee } from '../flight/checkRides.ts';

const rating = { rating_index: wholeNumber };

/** Checks a flight time in seconds. Clients send 0 when they don't know it. A negative number counts as 0, too. */
const seconds: Shape<number> = (value) => (fits(wholeNumber, value) ? Math.max(0, value) : unfitValueMarker);

export const checkRides: EndpointGroup<CheckRideCalls> = {
  'POST /v1/operations/check-ride/pay': defineMutation(rating, payCheckRideFee),
  'POST /v1/missions/check-ride/offer': defineQuery(rating, offerCheckRide),
  'POST /v1/operations/check-ride/grant': defineMutation({ offer_token: nonEmptyText, flight_seconds: seconds }, grantRating),
};
