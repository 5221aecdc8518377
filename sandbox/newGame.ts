/** A fresh company: a hub, an aircraft, somebody for the staff; the same that the client has just founded. */
import { randomUUID } from 'node:crypto';
import type { ServerCalls } from '../rules/records/server/calls.ts';
import type { AccountTurn } from './endpoint.ts';
import { type Aircraft, type Employee, emptyGame } from './game.ts';
import { found } from './refusals.ts';

type NewGame = ServerCalls['POST /v1/account/new-game'];

/**
 * The three lookups come first, so an unknown airport or type is refused before the turn gets a
 * new game. The ids in the reply are those under which the aircraft and the employee are stored.
 */
export const startGame = (turn: AccountTurn, wish: NewGame['request']): NewGame['reply'] => {
  const { reference, now, time } = turn;
  const hub = found(reference.airports.getByIcao(wish.hub_icao), 'AIRPORT_NOT_FOUND');
  const type = found(reference.aircraft.getById('SP002'), 'UNKNOWN_TYPE');
  const person = found(reference.employees.getById('HRM005'), 'UNKNOWN_TYPE');
  // Types without a total life get 175 hours; the aircraft starts with all of it remaining.
  const life = type.total_life_hours ?? 175;

  // It stands at the hub from the start, so hub_visited_ever is 1 already, as placeAircraft would
  // set it.
  const aircraft: Aircraft = {
    instance_id: randomUUID(),
    local_id: wish.aircraft_local_id,
    aircraft_type_id: type.aircraft_id,
    registration: wish.registration,
    reg_country: wish.reg_country,
    status: 'OWNED',
    maintenance_status: 'NONE',
    location_icao: hub.icao,
    transit_to_icao: null,
    transit_arrives_at: null,
    transit_cause: null,
    hobbs_hours: 0,
    remaining_life_hours: life,
    max_life_hours: life,
    last_maintenance_hobbs: 0,
    craft_grade: null,
    hub_visited_ever: 1,
    lease: null,
  };
  // Assigned to the hub's airport but to no aircraft, so crewOf doesn't list this employee, and
  // placeAircraft doesn't move them.
  const employee: Employee = {
    instance_id: randomUUID(),
    local_id: wish.employee_local_id,
    employee_type_id: person.id,
    role: person.role,
    contract_status: 'CONTRACTED',
    status: 'ASSIGNED',
    grade: person.grade,
    current_level: 1,
    current_xp: 0,
    current_rating: null,
    dup_cards: 0,
    enhancement_tier: 0,
    bonus_skill_id: null,
    skill_reroll_count: 0,
    swap_slot_skill_id: null,
    swap_slot_original_skill_id: null,
    location_icao: hub.icao,
    assigned_icao: hub.icao,
    assigned_aircraft_instance_id: null,
    pilot_slot: null,
    total_flight_hours: 0,
    mission_count: 0,
    loyalty: 80,
    acquired_at: time,
  };

  const game = emptyGame(now);
  // Attached before the booking below, because turn.book isn't handed a game. What is filled in
  // afterwards still reaches the turn, as it is the same object.
  turn.game = game;
  game.economy.special_currency = 10;
  game.company.hub = { icao: hub.icao };
  game.company.current_airport_icao = hub.icao;
  game.visitedAirports.push(hub.icao);
  game.aircraft.push(aircraft);
  game.employees.push(employee);
  // A small airport brings 10,000 more: 110,000 in place of 100,000. The money is booked with a
  // reason, while the special currency is set directly.
  turn.book(hub.type === 'small_airport' ? 110_000 : 100_000, 'NEW_GAME');
  return { economy: game.economy, aircraft_instance_id: aircraft.instance_id, employee_instance_id: employee.instance_id };
};
