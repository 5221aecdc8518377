/** Takes the player to another airport at once, for a fare and without a mission. */
import { journeyNm, priceJourney } from '../../rules/airports/travel.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { crewOf, findReadyAircraft, isFlownByHiredCrew, putAircraftAtAirport } from '../fleet/fleet.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';

type Travel = 'POST /v1/operations/travel';

/**
 * The journey begins at the airport that the server has stored for the player. If it has stored none, the journey begins at
 * `from_icao`.
 */
export const movePlayerToAirport = (context: EndpointContext, wish: ServerRequest<Travel>): ServerReplyData<Travel> => {
  const { game, reference } = context;
  const to = refuseIfMissing(reference.airports.getByIcao(wish.to_icao), 'AIRPORT_NOT_FOUND');
  const from = refuseIfMissing(
    reference.airports.getByIcao(game.company.current_airport_icao ?? wish.from_icao ?? ''),
    'LOCATION_UNKNOWN',
  );
  const aircraft = wish.aircraft_instance_id === null ? null : findReadyAircraft(context, wish.aircraft_instance_id);
  if (aircraft && aircraft.location_icao !== from.icao) throw conflict('AIRCRAFT_NOT_AVAILABLE');

  const { cost, isAffordable } = priceJourney({
    distanceNm: journeyNm(from, to),
    category: aircraft && refuseIfMissing(reference.aircraft.getById(aircraft.aircraft_type_id), 'UNKNOWN_TYPE').category,
    isWayBack: game.aircraft.some(
      ({ instance_id, location_icao, transit_to_icao }) =>
        location_icao === to.icao && transit_to_icao === null && !isFlownByHiredCrew(game, instance_id),
    ),
    balance: game.economy.balance,
  });
  if (!isAffordable) throw conflict('INSUFFICIENT_FUNDS');
  context.book(-cost, 'TRAVEL');
  game.company.current_airport_icao = to.icao;
  if (aircraft) putAircraftAtAirport(context, aircraft, to.icao);

  const place = ({ instance_id }: { instance_id: string }) => ({ instance_id, location_icao: to.icao });
  return {
    economy: game.economy,
    travel: { to_icao: to.icao, with_aircraft: aircraft !== null, cost },
    movement: {
      cause: 'TRAVEL',
      destination_icao: to.icao,
      user: { current_airport_icao: to.icao },
      aircraft: aircraft ? [place(aircraft)] : [],
      employees: aircraft ? crewOf(game, aircraft.instance_id).map(place) : [],
    },
    current_airport_icao: to.icao,
  };
};
