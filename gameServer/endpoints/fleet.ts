/** Answers the calls about the company's aircraft: leases, sales, moves, and building from blueprints. */
import { calcAircraftSellPrice } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { gradesOfAircraftFromBlueprints } from '../../rules/records/aircraft.ts';
import type { FleetCalls } from '../../rules/records/server/fleetCalls.ts';
import { nonEmptyText, nullIfAbsent, oneOf } from '../../rules/valueShapes.ts';
import { defineMutation, type EndpointGroup } from '../endpointDefinition.ts';
import { buildAircraftFromBlueprints, storeAircraftGrade } from '../fleet/aircraftCrafting.ts';
import { findAircraftWithoutUnpaidFlight, removeAircraft } from '../fleet/fleet.ts';
import { renewLease, returnLease } from '../fleet/leases.ts';
import { relocate } from '../fleet/relocation.ts';
import { arrive } from '../fleet/transit.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';

const one = { instance_id: nonEmptyText };

export const fleet: EndpointGroup<FleetCalls> = {
  'POST /v1/aircraft/renew-lease': defineMutation({ instance_id: nonEmptyText, expected_due_at: nonEmptyText }, renewLease),
  'POST /v1/aircraft/return-lease': defineMutation(one, (context, { instance_id }) => {
    returnLease(context, instance_id);
    return { instance_id };
  }),

  'POST /v1/aircraft/sell': defineMutation(one, (context, { instance_id }) => {
    const { game, reference } = context;
    const aircraft = findAircraftWithoutUnpaidFlight(context, instance_id);
    if (aircraft.lease) throw conflict('AIRCRAFT_NOT_AVAILABLE');
    const { remaining_life_hours, max_life_hours } = aircraft;
    const { price_new, total_life_hours } = refuseIfMissing(
      reference.aircraft.getById(aircraft.aircraft_type_id),
      'UNKNOWN_TYPE',
    );
    const price = calcAircraftSellPrice(price_new, remaining_life_hours, max_life_hours, total_life_hours ?? max_life_hours);
    const txn_id = context.book(price, 'AIRCRAFT_SALE');
    return { economy: game.economy, sale: { price, instance_id, txn_id }, employees: removeAircraft(context, aircraft) };
  }),

  'POST /v1/operations/relocate': defineMutation(
    { aircraft_instance_id: nonEmptyText, to_icao: nonEmptyText, kind: oneOf('FERRY', 'HUB_MOVE') },
    relocate,
  ),
  'POST /v1/operations/transit/arrive': defineMutation(
    { aircraft_instance_id: nonEmptyText, to_icao: nonEmptyText, expected_arrives_at: nullIfAbsent(nonEmptyText) },
    arrive,
  ),

  'POST /v1/operations/craft': defineMutation({ craft_type: nonEmptyText }, buildAircraftFromBlueprints),
  'POST /v1/operations/craft/grade': defineMutation(
    { instance_id: nonEmptyText, grade: oneOf(...gradesOfAircraftFromBlueprints) },
    storeAircraftGrade,
  ),
};
