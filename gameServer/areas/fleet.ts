/** Answers the calls about the company's aircraft: leases, sales, moves, and building from blueprints. */
import { calcAircraftSellPrice } from '../../rules/fleet/airframe.ts';
import { craftedAircraftGrades } from '../../rules/records/aircraft.ts';
import type { FleetCalls } from '../../rules/records/server/fleetCalls.ts';
import { fields, nullable, oneOf, text } from '../checks.ts';
import { type EndpointGroup, mutation } from '../endpoint.ts';
import { craft, storeAircraftGrade } from '../fleet/crafting.ts';
import { findSettledAircraft, removeAircraft } from '../fleet/fleet.ts';
import { renewLease, returnLease } from '../fleet/leases.ts';
import { relocate } from '../fleet/relocation.ts';
import { arrive } from '../fleet/transit.ts';
import { conflict, found } from '../refusals.ts';

const one = fields({ instance_id: text });

export const fleet: EndpointGroup<FleetCalls> = {
  'POST /v1/aircraft/renew-lease': mutation(fields({ instance_id: text, expected_due_at: text }), renewLease),
  'POST /v1/aircraft/return-lease': mutation(one, (turn, { instance_id }) => {
    returnLease(turn, instance_id);
    return { instance_id };
  }),

  'POST /v1/aircraft/sell': mutation(one, (turn, { instance_id }) => {
    const { game, reference } = turn;
    const aircraft = findSettledAircraft(turn, instance_id);
    if (aircraft.lease) throw conflict('AIRCRAFT_NOT_AVAILABLE');
    const { remaining_life_hours, max_life_hours } = aircraft;
    const { price_new, total_life_hours } = found(reference.aircraft.getById(aircraft.aircraft_type_id), 'UNKNOWN_TYPE');
    const price = calcAircraftSellPrice(price_new, remaining_life_hours, max_life_hours, total_life_hours ?? max_life_hours);
    const txn_id = turn.book(price, 'AIRCRAFT_SALE');
    return { economy: game.economy, sale: { price, instance_id, txn_id }, employees: removeAircraft(turn, aircraft) };
  }),

  'POST /v1/operations/relocate': mutation(
    fields({ aircraft_instance_id: text, to_icao: text, kind: oneOf('FERRY', 'HUB_MOVE') }),
    relocate,
  ),
  'POST /v1/operations/transit/arrive': mutation(
    fields({ aircraft_instance_id: text, to_icao: text, expected_arrives_at: nullable(text) }),
    arrive,
  ),

  'POST /v1/operations/craft': mutation(fields({ craft_type: text }), craft),
  'POST /v1/operations/craft/grade': mutation(
    fields({ instance_id: text, grade: oneOf(...craftedAircraftGrades) }),
    storeAircraftGrade,
  ),
};
