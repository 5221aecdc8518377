/** The flights that earn the player a rating. */
import type { CheckRideCalls } from '../../rules/records/server/checkRideCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const checkRides: Area<CheckRideCalls> = {
  'POST /v1/operations/check-ride/pay': notBuilt,
  'POST /v1/missions/check-ride/offer': notBuilt,
  'POST /v1/operations/check-ride/grant': notBuilt,
};
