/** Answers the calls about check rides, the flights that earn the player a rating. */
import type { CheckRideCalls } from '../../rules/records/server/checkRideCalls.ts';
import { defineMutation, defineQuery, type EndpointGroup } from '../endpointDefinition.ts';
import { grantRating, offerCheckRide, payCheckRideFee } from '../flight/checkRides.ts';
import { objectWithFields, type RequestValueCheck, text, wholeNumber } from '../requestValueChecks.ts';

const rating = objectWithFields({ rating_index: wholeNumber });

/** Checks a flight time in seconds. Clients send 0 when they don't know it. A negative number counts as 0, too. */
const seconds: RequestValueCheck<number> = (value, name) => Math.max(0, wholeNumber(value, name));

export const checkRides: EndpointGroup<CheckRideCalls> = {
  'POST /v1/operations/check-ride/pay': defineMutation(rating, payCheckRideFee),
  'POST /v1/missions/check-ride/offer': defineQuery(rating, offerCheckRide),
  'POST /v1/operations/check-ride/grant': defineMutation(
    objectWithFields({ offer_token: text, flight_seconds: seconds }),
    grantRating,
  ),
};
