/** Calls about the flights that earn the player a rating. */
import type { ServerEconomy, ServerMovement } from './company.ts';

export interface CheckRideCalls {
  'POST /v1/operations/check-ride/pay': {
    request: { rating_index: number };
    reply: { economy: ServerEconomy; check_ride: { rating_index: number; fee: number; already_paid: boolean } };
  };
  'POST /v1/missions/check-ride/offer': {
    request: { rating_index: number };
    reply: {
      offer: { dep: { icao: string }; arr: { icao: string }; token: string; offer_id: string; expires_at: string };
    };
  };
  'POST /v1/operations/check-ride/grant': {
    request: { offer_token: string; flight_seconds: number };
    reply: {
      economy: ServerEconomy;
      rating: { rating_index: number };
      pilot_rating_index: number;
      special_granted: number;
      movement: ServerMovement | null;
    };
  };
}
