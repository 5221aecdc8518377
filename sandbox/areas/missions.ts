/** The missions that the player flies. */

import type { MissionCalls, OfferProposal } from '../../rules/records/server/missionCalls.ts';
import { fields, intact, list, nullable, number, oneOf, optional, text, whole } from '../checks.ts';
import { type Area, mutation, notBuilt } from '../endpoint.ts';
import { growByFlight } from '../flights/flightGrowth.ts';
import { priceFlight } from '../flights/flightPrice.ts';
import { offersOf, readOffer } from '../flights/offers.ts';
import { completeFlight } from '../flights/settling.ts';
import { checkDeparture, signProposal } from '../flights/signing.ts';
import { conflict, Refusal } from '../refusals.ts';

/** An unknown type of mission is no fault of the request: the proposal comes back as rejected. */
const proposal = intact<OfferProposal>(
  fields({
    arr_icao: text,
    load_factor: number,
    variation: number,
    duration_sec: number,
    route: intact(fields({ distance_nm: number })),
  }),
);

const landing = fields({
  offer_token: text,
  aircraft_instance_id: text,
  captain_instance_id: nullable(text),
  copilot_instance_id: nullable(text),
  airborne_sec: optional(whole),
  block_sec: optional(whole),
  xp_elapsed_sec: optional(whole),
  time_policy: optional(text),
  landing_grade: optional(oneOf('Excellent', 'Good', 'Firm', 'Hard', 'Severe', 'Structural', 'Crash')),
});

export const missions: Area<MissionCalls> = {
  'POST /v1/missions/sign-offers': mutation(
    fields({ dep_icao: text, assigned_aircraft_instance_id: nullable(text), offers: list(proposal) }),
    (turn, { dep_icao, assigned_aircraft_instance_id, offers }) => {
      const missionTypes = offers.map(({ mission_type }) => mission_type);
      checkDeparture(turn, dep_icao, assigned_aircraft_instance_id, missionTypes);
      const answers = offers.map((one) => ({ proposal: one, signed: signProposal(turn, dep_icao, one) }));
      return {
        dep: { icao: dep_icao },
        generated_at: turn.time,
        offers: answers.flatMap(({ signed }) => signed ?? []),
        rejected: answers.flatMap((answer) => (answer.signed ? [] : [answer.proposal])),
      };
    },
    // The client names this request without load and variation: a replay would pay another offer's reward.
    'applied anew',
  ),

  'POST /v1/missions/consume-items': notBuilt,
  'POST /v1/missions/lease-bind': notBuilt,
  'POST /v1/missions/lease-abandon': notBuilt,

  'POST /v1/missions/prepare-complete': mutation(landing, (turn, request) => {
    const offer = readOffer(turn, request.offer_token);
    if (offer.status === 'CANCELLED') throw conflict('INVALID_OFFER');
    if (offer.outcome) return { offer_id: offer.offer_id, status: 'COLLECTED', settlement: offer.outcome.settlement };
    offer.price ??= priceFlight(turn, offer, request);
    offer.status = 'READY';
    offersOf(turn).put(offer.offer_id, offer);
    const { settlement } = growByFlight(turn, offer, offer.price, offer.price.elapsed_sec);
    return { offer_id: offer.offer_id, status: 'READY', settlement };
  }),

  'POST /v1/missions/complete': mutation(fields({ offer_token: text, elapsed_sec: optional(whole) }), (turn, request) => {
    const offer = readOffer(turn, request.offer_token);
    if (!offer.price) throw new Refusal(409, 'NO_SESSION');
    return completeFlight(turn, offer, offer.price, request.elapsed_sec);
  }),

  'POST /v1/missions/maintenance-complete': notBuilt,
  'POST /v1/missions/fail': notBuilt,
};
