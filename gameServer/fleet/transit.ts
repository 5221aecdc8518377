/**
 * Starts and ends flights without a mission, such as deliveries. An aircraft arrives when the client reports it, but not before
 * the flight time has passed.
 */
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { AircraftTransitCause } from '../../rules/records/server/company.ts';
import { isDue } from '../dueTimes.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Aircraft } from '../playerGameState.ts';
import { conflict, tooEarlyRequest } from '../refusals.ts';
import { crewOf, findAircraft, putAircraftAtAirport } from './fleet.ts';

/**
 * The server expects an aircraft this much earlier than the client does, so that the client never reports an arrival too early.
 */
const HEAD_START_MS = 5000;

export const startTransit = (
  { now }: EndpointContext,
  aircraft: Aircraft,
  { to, cause, durationMs }: { readonly to: string; readonly cause: AircraftTransitCause; readonly durationMs: number },
): string => {
  const arrivesAt = new Date(now + Math.max(0, durationMs - HEAD_START_MS)).toISOString();
  aircraft.transit_to_icao = to;
  aircraft.transit_arrives_at = arrivesAt;
  aircraft.transit_cause = cause;
  return arrivesAt;
};

type Arrive = 'POST /v1/operations/transit/arrive';

export const arrive = (context: EndpointContext, wish: ServerRequest<Arrive>): ServerReplyData<Arrive> => {
  const { aircraft_instance_id: instance_id, to_icao, expected_arrives_at } = wish;
  const aircraft = findAircraft(context, instance_id);
  const { transit_to_icao, transit_arrives_at, transit_cause: cause } = aircraft;
  const arrival = { instance_id, to_icao };
  if (transit_to_icao === null && aircraft.location_icao === to_icao) {
    return { aircraft, arrival, employees: [], movement: null };
  }
  const isOther = expected_arrives_at !== null && expected_arrives_at !== transit_arrives_at;
  if (transit_to_icao !== to_icao || isOther || !cause || !transit_arrives_at) throw conflict('STALE_TRANSIT_EVENT');
  if (!isDue(transit_arrives_at, context.now)) throw tooEarlyRequest();

  aircraft.transit_to_icao = null;
  aircraft.transit_arrives_at = null;
  aircraft.transit_cause = null;
  putAircraftAtAirport(context, aircraft, to_icao);
  const crew = crewOf(context.game, instance_id);
  const placed = (one: { readonly instance_id: string }) => ({ instance_id: one.instance_id, location_icao: to_icao });
  return {
    aircraft,
    arrival,
    employees: crew,
    movement: {
      cause,
      destination_icao: to_icao,
      user: null,
      aircraft: [placed(aircraft)],
      employees: crew.map(placed),
    },
  };
};
