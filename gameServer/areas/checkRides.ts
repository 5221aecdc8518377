/** Answers the calls about check rides, the flights that earn the player a rating. */
import type { CheckRideCalls } from '../../rules/records/server/checkRideCalls.ts';
import { type Check, fields, text, wholeNumber } from '../checks.ts';
import { type EndpointGroup, mutation, query } from '../endpoint.ts';
import { grantRating, offerCheckRide, payCheckRide } from '../flight/checkRides.ts';

const rating = fields({ rating_index: wholeNumber });

/** Checks a flight time in seconds. Clients send 0 when they don't know it. A negative number counts as 0, too. */
const seconds: Check<number> = (value, name) => Math.max(0, wholeNumber(value, name));

export const checkRides: EndpointGroup<CheckRideCalls> = {
  'POST /v1/operations/check-ride/pay': mutation(rating, payCheckRide),
  'POST /v1/missions/check-ride/offer': query(rating, offerCheckRide),
  'POST /v1/operations/check-ride/grant': mutation(fields({ offer_token: text, flight_seconds: seconds }), grantRating),
};
