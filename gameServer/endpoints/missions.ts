/** Answers the calls about the missions that the player flies. */
import { landingGrades } from '../../rules/records/mission.ts';
import { buildSpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { MissionCalls, OfferProposal } from '../../rules/records/server/missionCalls.ts';
import { defineMutation, type EndpointGroup } from '../endpointDefinition.ts';
import { abandonMission, reserveLeasedAircraft, spendMissionCoupons } from '../flight/acceptOrAbandonMission.ts';
import { failFlight } from '../flight/crash.ts';
import { calculateExperienceAndReputation } from '../flight/flightExperienceAndReputation.ts';
import { priceFlight } from '../flight/flightPrice.ts';
import { completeFlight } from '../flight/flightSettlement.ts';
import { checkReadyForDeparture, issueOfferProposedByClient } from '../flight/issueOfferProposedByClient.ts';
import { offerStoreOf, readOffer } from '../flight/offers.ts';
import { settleForShutdown } from '../flight/serverShutdownSettlement.ts';
import { conflict } from '../refusals.ts';
import {
  arrayOf,
  keepUncheckedFieldsToo,
  nullable,
  number,
  objectWithFields,
  oneOf,
  optional,
  text,
  trueOrFalse,
  wholeNumber,
} from '../requestValueChecks.ts';

/**
 * Checks a proposed offer, but not its `mission_type`. Otherwise a single proposal with an unknown type would make the server
 * refuse the whole request, instead of only this proposal.
 */
const proposal = keepUncheckedFieldsToo<OfferProposal>(
  objectWithFields({
    arr_icao: text,
    load_factor: number,
    variation: number,
    duration_sec: number,
    route: keepUncheckedFieldsToo(objectWithFields({ distance_nm: number })),
  }),
);

const coupons = buildSpentCoupons(() => optional(nullable(text)));
const flight = { offer_token: text, aircraft_instance_id: text };
const landing = {
  ...flight,
  captain_instance_id: nullable(text),
  copilot_instance_id: nullable(text),
  airborne_sec: optional(wholeNumber),
  block_sec: optional(wholeNumber),
  xp_elapsed_sec: optional(wholeNumber),
  time_policy: optional(text),
  landing_grade: optional(oneOf(...landingGrades)),
};

export const missions: EndpointGroup<MissionCalls> = {
  'POST /v1/missions/sign-offers': defineMutation(
    objectWithFields({ dep_icao: text, assigned_aircraft_instance_id: nullable(text), offers: arrayOf(proposal) }),
    (context, { dep_icao, assigned_aircraft_instance_id, offers }) => {
      const missionTypes = offers.map(({ mission_type }) => mission_type);
      checkReadyForDeparture(context, dep_icao, assigned_aircraft_instance_id, missionTypes);
      const answers = offers.map((one) => ({ proposal: one, signed: issueOfferProposedByClient(context, dep_icao, one) }));
      return {
        dep: { icao: dep_icao },
        generated_at: context.time,
        offers: answers.flatMap(({ signed }) => signed ?? []),
        rejected: answers.flatMap((answer) => (answer.signed ? [] : [answer.proposal])),
      };
    },
    // If a client repeats a request id with other offers, the server signs the new offers. The first answer wouldn't fit them,
    // because the pay depends on the load of each offer.
    'applied anew',
  ),

  'POST /v1/missions/consume-items': defineMutation(objectWithFields({ offer_token: text, ...coupons }), spendMissionCoupons),
  'POST /v1/missions/lease-bind': defineMutation(
    objectWithFields({ ...flight, acceptance: optional(trueOrFalse), ...coupons }),
    reserveLeasedAircraft,
  ),
  'POST /v1/missions/lease-abandon': defineMutation(objectWithFields(flight), abandonMission),

  'POST /v1/missions/prepare-complete': defineMutation(objectWithFields(landing), (context, request) => {
    const offer = readOffer(context, request.offer_token);
    if (offer.status === 'CANCELLED') throw conflict('INVALID_OFFER');
    if (offer.outcome) return { offer_id: offer.offer_id, status: 'COLLECTED', settlement: offer.outcome.settlement };
    offer.price ??= priceFlight(context, offer, request);
    offer.status = 'READY';
    context.game.leaseBindings[offer.price.aircraft_instance_id] = offer.offer_id;
    offerStoreOf(context).put(offer.offer_id, offer);
    const { settlement } = calculateExperienceAndReputation(context, offer, offer.price, offer.price.elapsed_sec);
    return { offer_id: offer.offer_id, status: 'READY', settlement };
  }),

  'POST /v1/missions/complete': defineMutation(
    objectWithFields({ offer_token: text, elapsed_sec: optional(wholeNumber) }),
    (context, request) => {
      const offer = readOffer(context, request.offer_token);
      return completeFlight(context, offer, offer.price, request.elapsed_sec);
    },
  ),

  'POST /v1/missions/maintenance-complete': defineMutation(
    objectWithFields({ ...landing, revision: wholeNumber, position: nullable(objectWithFields({ lat: number, lon: number })) }),
    settleForShutdown,
  ),
  'POST /v1/missions/fail': defineMutation(objectWithFields(flight), (context, { offer_token }) =>
    failFlight(context, offer_token),
  ),
};
