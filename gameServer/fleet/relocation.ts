/**
 * Sends an aircraft to another airport without a mission. A "FERRY" goes to any airport for a fee, a "HUB_MOVE" goes to the hub
 * for free.
 */
import { calcFerryDurationMs, calculateRelocationCost, ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { distanceBetween } from '../airportDistance.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { findIdleAircraft } from './fleet.ts';
import { startTransit } from './transit.ts';

type Relocate = 'POST /v1/operations/relocate';

export const relocate = (context: EndpointContext, wish: ServerRequest<Relocate>): ServerReplyData<Relocate> => {
  const { game, reference } = context;
  const aircraft = findIdleAircraft(context, wish.aircraft_instance_id);
  const { icao } = refuseIfMissing(reference.airports.getByIcao(wish.to_icao), 'AIRPORT_NOT_FOUND');
  const type = refuseIfMissing(reference.aircraft.getById(aircraft.aircraft_type_id), 'UNKNOWN_TYPE');
  const isHome = wish.kind === 'HUB_MOVE';
  if (icao === aircraft.location_icao || (isHome && icao !== game.company.hub?.icao)) throw conflict('INVALID_DESTINATION');

  const distance = distanceBetween(reference, aircraft.location_icao, icao);
  const cost = isHome ? 0 : calculateRelocationCost(distance);
  if (cost > 0) context.pay(cost, 'FERRY');
  const arrives_at = startTransit(context, aircraft, {
    to: icao,
    cause: isHome ? 'HUB_TRANSFER' : 'FERRY_COMPLETE',
    durationMs: calcFerryDurationMs(distance, ferrySpeedKts(type.cruise_speed_kts, type.category)),
  });
  return {
    economy: game.economy,
    aircraft,
    relocation: { instance_id: aircraft.instance_id, to_icao: icao, arrives_at, cost },
  };
};
