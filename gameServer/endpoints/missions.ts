/** Answers the calls about the missions that the player flies. */
import { landingGrades } from '../../rules/records/mission.ts';
import { buildSpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { MissionCalls, OfferProposal } from '../../rules/records/server/missionCalls.ts';
import {
  absentIfNull,
  listOf,
  nonEmptyText,
  nullIfAbsent,
  number,
  oneOf,
  partlyCheckedObject,
  shapeWithOnlyFields,
  trueOrFalse,
  wholeNumber,
} from '../../rules/valueShapes.ts';
import { defineMutation, type EndpointGroup, unusedField } from '../endpointDefinition.ts';
import { abandonMission, reserveLeasedAircraft, spendMissionCoupons } from '../flight/acceptOrAbandonMission.ts';
import { failFlight } from '../flight/crash.ts';
import { calculateExperienceAndReputation } from '../flight/flightExperienceAndReputation.ts';
import { priceFlight } from '../flight/flightPrice.ts';
import { completeFlight } from '../flight/flightSettlement.ts';
import { checkReadyForDeparture, issueOfferProposedByClient } from '../flight/issueOfferProposedByClient.ts';
import { offerStoreOf, readOffer } from '../flight/offers.ts';
import { settleForShutdown } from '../flight/serverShutdownSettlement.ts';
import { conflict } from '../refusals.ts';

/**
 * Checks a proposed offer, but not its `mission_type`. Otherwise a single proposal with an unknown type would make the server
 * refuse the whole request, instead of only this proposal.
 */
const proposal = partlyCheckedObject<OfferProposal>({
  arr_icao: nonEmptyText,
  load_factor: number,
  variation: number,
  duration_sec: number,
  route: partlyCheckedObject({ distance_nm: number }),
});

const coupons = buildSpentCoupons(() => absentIfNull(nonEmptyText));
const flight = { offer_token: nonEmptyText, aircraft_instance_id: nonEmptyText };
const landing = {
  ...flight,
  captain_instance_id: nullIfAbsent(nonEmptyText),
  copilot_instance_id: nullIfAbsent(nonEmptyText),
  airborne_sec: absentIfNull(wholeNumber),
  block_sec: absentIfNull(wholeNumber),
  xp_elapsed_sec: absentIfNull(wholeNumber),
  time_policy: absentIfNull(nonEmptyText),
  landing_grade: absentIfNull(oneOf(...landingGrades)),
  fuel_aircraft_type_id: unusedField,
};

export const missions: EndpointGroup<MissionCalls> = {
  'POST /v1/missions/sign-offers': defineMutation(
    { dep_icao: nonEmptyText, assigned_aircraft_instance_id: nullIfAbsent(nonEmptyText), offers: listOf(proposal) },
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

  'POST /v1/missions/consume-items': defineMutation({ offer_token: nonEmptyText, ...coupons }, spendMissionCoupons),
  'POST /v1/missions/lease-bind': defineMutation(
    { ...flight, acceptance: absentIfNull(trueOrFalse), legacy_recovery: unusedField, ...coupons },
    reserveLeasedAircraft,
  ),
  'POST /v1/missions/lease-abandon': defineMutation(flight, abandonMission),

  'POST /v1/missions/prepare-complete': defineMutation(landing, (context, request) => {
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
    { offer_token: nonEmptyText, elapsed_sec: absentIfNull(wholeNumber) },
    (context, request) => {
      const offer = readOffer(context, request.offer_token);
      return completeFlight(context, offer, offer.price, request.elapsed_sec);
    },
  ),

  'POST /v1/missions/maintenance-complete': defineMutation(
    { ...landing, revision: wholeNumber, position: nullIfAbsent(shapeWithOnlyFields({ lat: number, lon: number })) },
    settleForShutdown,
  ),
  'POST /v1/missions/fail': defineMutation(flight, (context, { offer_token }) => failFlight(context, offer_token)),
};
