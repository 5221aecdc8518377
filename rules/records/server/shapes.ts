/** The shapes by which the parts of a server's reply are checked, before anything in the reply is used. */
import { fields, listOf, nullOr, number, word } from '../../shapes.ts';

/**
 * Describes the parts of a reply as values that can be tested while the program runs, which the
 * types of the calls can't do. Small shapes are built into larger ones as the module loads, so a
 * shape must stand above those that use it.
 */
const textOrNull = nullOr(word);

export const aircraft = fields({
  instance_id: word,
  aircraft_type_id: word,
  status: word,
  maintenance_status: word,
  location_icao: textOrNull,
  transit_to_icao: textOrNull,
  transit_arrives_at: textOrNull,
  transit_cause: textOrNull,
  hobbs_hours: number,
  remaining_life_hours: number,
  max_life_hours: number,
});

/**
 * `status`, `role` and `pilot_slot` are only checked to be text. An employee that fits may still
 * have a value that this program doesn't know.
 */
export const employee = fields({
  instance_id: word,
  employee_type_id: word,
  status: word,
  role: word,
  location_icao: textOrNull,
  assigned_icao: textOrNull,
  assigned_aircraft_instance_id: textOrNull,
  pilot_slot: textOrNull,
});

export const roster = listOf(employee);

export const economy = fields({
  balance: number,
  special_currency: number,
  version: number,
  loan_amount: number,
  xp: number,
  level: number,
  reputation: number,
  flight_seconds_acc: number,
  cycle_started_at: word,
  next_settlement_at: word,
  last_settled_at: textOrNull,
});

/**
 * Stricter than `aircraft` and `employee`, where the location may be null: whatever a movement
 * lists must have an airport.
 */
const place = fields({ instance_id: word, location_icao: word });

export const movement = fields({
  cause: word,
  destination_icao: word,
  user: nullOr(fields({ current_airport_icao: word })),
  aircraft: listOf(place),
  employees: listOf(place),
});

export const session = fields({ session_id: word, aircraft_instance_id: word, status: word });

export const company = fields({
  office_level: number,
  training_manual: number,
  pilot_rating_index: number,
  hub: nullOr(fields({ icao: word })),
});

export const inventory = listOf(fields({ item_id: word, quantity: number }));
