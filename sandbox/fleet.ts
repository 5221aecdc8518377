/** What every area asks about the company's aircraft. */
import type { Turn } from './endpoint.ts';
import type { Aircraft, Employee, Game } from './game.ts';
import { conflict, found } from './refusals.ts';

export const findAircraft = ({ game }: Turn, instanceId: string, code = 'NOT_FOUND'): Aircraft =>
  found(
    game.aircraft.find(({ instance_id }) => instance_id === instanceId),
    code,
  );

/** A hired crew flies it. */
export const fliesAlone = ({ aiSessions }: Game, instanceId: string): boolean =>
  aiSessions.some(({ status, aircraft_instance_id }) => status === 'ACTIVE' && aircraft_instance_id === instanceId);

/** Parked and free, or the refusal "AIRCRAFT_NOT_AVAILABLE". */
export const freeAircraft = (turn: Turn, instanceId: string): Aircraft => {
  // A missing aircraft gets the same code as a busy one, in place of the default NOT_FOUND.
  const aircraft = findAircraft(turn, instanceId, 'AIRCRAFT_NOT_AVAILABLE');
  // One of the three is enough: on its way, in maintenance, or flown by an active session. A lease
  // blocks only while its renewal is pending; an aircraft without a lease passes that check.
  const isBusy = aircraft.transit_to_icao !== null || aircraft.maintenance_status !== 'NONE' || fliesAlone(turn.game, instanceId);
  if (isBusy || aircraft.lease?.renewal_pending) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

/**
 * Goes by the assignment alone, whatever the employee's status; empty if nobody is assigned.
 */
export const crewOf = ({ employees }: Game, instanceId: string): Employee[] =>
  employees.filter(({ assigned_aircraft_instance_id }) => assigned_aircraft_instance_id === instanceId);

/** With its crew. */
export const placeAircraft = ({ game }: Turn, aircraft: Aircraft, icao: string): void => {
  aircraft.location_icao = icao;
  // Set on arrival at the hub and not taken back when the aircraft leaves. Without a hub the
  // comparison fails, and the flag stays as it is.
  if (game.company.hub?.icao === icao) aircraft.hub_visited_ever = 1;
  for (const employee of crewOf(game, aircraft.instance_id)) employee.location_icao = icao;
};
