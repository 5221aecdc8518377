/** Starts a company with a light aircraft and an HR employee. Both keep the local ids that the client has given them. */
import type { ServerCalls } from '../rules/records/server/calls.ts';
import type { AccountEndpointContext } from './endpointDefinition.ts';
import { createAircraft } from './fleet/createAircraft.ts';
import { type Aircraft, createEmptyGameState } from './playerGameState.ts';
import { refuseIfMissing } from './refusals.ts';
import { createFirstHrEmployee } from './staff/employeeRecords.ts';

type NewGame = ServerCalls['POST /v1/account/new-game'];

export const startGame = (context: AccountEndpointContext, wish: NewGame['request']): NewGame['reply'] => {
  const { reference, now, time } = context;
  const { registration, reg_country } = wish;
  const { icao, type: hubType } = refuseIfMissing(reference.airports.getByIcao(wish.hub_icao), 'AIRPORT_NOT_FOUND');
  const aircraft: Aircraft = {
    ...createAircraft(refuseIfMissing(reference.aircraft.getById('SP002'), 'UNKNOWN_TYPE'), {
      at: icao,
      registration,
      reg_country,
    }),
    local_id: wish.aircraft_local_id,
    hub_visited_ever: 1,
  };
  const employee = { ...createFirstHrEmployee(reference, time, icao), local_id: wish.employee_local_id };

  const game = createEmptyGameState(now);
  context.game = game;
  game.economy.special_currency = 10;
  game.company.hub = { icao };
  game.company.current_airport_icao = icao;
  game.visitedAirports.push(icao);
  game.aircraft.push(aircraft);
  game.employees.push(employee);
  context.book(hubType === 'small_airport' ? 110_000 : 100_000, 'NEW_GAME');
  return { economy: game.economy, aircraft_instance_id: aircraft.instance_id, employee_instance_id: employee.instance_id };
};
