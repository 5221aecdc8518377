/** The shapes by which the parts of a server's reply are checked, before anything in the reply is used. */
import { listOf, nonEmptyText, nullOr, number, shapeWithFields } from '../../valueShapes.ts';

const textOrNull = nullOr(nonEmptyText);

export const aircraft = shapeWithFields({
  instance_id: nonEmptyText,
  aircraft_type_id: nonEmptyText,
  status: nonEmptyText,
  maintenance_status: nonEmptyText,
  location_icao: textOrNull,
  transit_to_icao: textOrNull,
  transit_arrives_at: textOrNull,
  transit_cause: textOrNull,
  hobbs_hours: number,
  remaining_life_hours: number,
  max_life_hours: number,
});

export const employee = shapeWithFields({
  instance_id: nonEmptyText,
  employee_type_id: nonEmptyText,
  status: nonEmptyText,
  role: nonEmptyText,
  location_icao: textOrNull,
  assigned_icao: textOrNull,
  assigned_aircraft_instance_id: textOrNull,
  pilot_slot: textOrNull,
});

export const roster = listOf(employee);

export const economy = shapeWithFields({
  balance: number,
  special_currency: number,
  version: number,
  loan_amount: number,
  xp: number,
  level: number,
  reputation: number,
  flight_seconds_acc: number,
  cycle_started_at: nonEmptyText,
  next_settlement_at: nonEmptyText,
  last_settled_at: textOrNull,
});

const place = shapeWithFields({ instance_id: nonEmptyText, location_icao: nonEmptyText });

export const movement = shapeWithFields({
  cause: nonEmptyText,
  destination_icao: nonEmptyText,
  user: nullOr(shapeWithFields({ current_airport_icao: nonEmptyText })),
  aircraft: listOf(place),
  employees: listOf(place),
});

export const crewMission = shapeWithFields({
  session_id: nonEmptyText,
  aircraft_instance_id: nonEmptyText,
  status: nonEmptyText,
});

export const company = shapeWithFields({
  office_level: number,
  training_manual: number,
  pilot_rating_index: number,
  hub: nullOr(shapeWithFields({ icao: nonEmptyText })),
});

export const inventory = listOf(shapeWithFields({ item_id: nonEmptyText, quantity: number }));
