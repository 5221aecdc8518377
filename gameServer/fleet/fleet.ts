/** What every area asks about the company's aircraft. */
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import type { Turn } from '../endpoint.ts';
import { unpaidFlight } from '../flight/offers.ts';
import type { Aircraft, Employee, Game } from '../game.ts';
import { conflict, found } from '../refusals.ts';
import { unassign } from '../staff/staffMembers.ts';

export const findAircraft = ({ game }: Turn, instanceId: string, code = 'NOT_FOUND'): Aircraft =>
  found(
    game.aircraft.find(({ instance_id }) => instance_id === instanceId),
    code,
  );

/** A hired crew flies it. */
export const fliesAlone = ({ aiSessions }: Game, instanceId: string): boolean =>
  aiSessions.some(({ status, aircraft_instance_id }) => status === 'ACTIVE' && aircraft_instance_id === instanceId);

/** On its way, in the workshop, or flown by a hired crew. */
export const isBusy = (game: Game, { instance_id, transit_to_icao, maintenance_status }: Aircraft): boolean =>
  transit_to_icao !== null || maintenance_status !== 'NONE' || fliesAlone(game, instance_id);

/** It may be moved and mended, also when its lease is over. Else the refusal "AIRCRAFT_NOT_AVAILABLE". */
export const parkedAircraft = (turn: Turn, instanceId: string): Aircraft => {
  const aircraft = findAircraft(turn, instanceId, 'AIRCRAFT_NOT_AVAILABLE');
  if (isBusy(turn.game, aircraft)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

/** One that the company can do without, or the refusal "AIRCRAFT_NOT_AVAILABLE". */
export const spareAircraft = (turn: Turn, instanceId: string): Aircraft => {
  const aircraft = parkedAircraft(turn, instanceId);
  if (unpaidFlight(turn, instanceId)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

/** The player or a hired crew may take off with it, or the refusal "AIRCRAFT_NOT_AVAILABLE". */
export const freeAircraft = (turn: Turn, instanceId: string): Aircraft => {
  const aircraft = parkedAircraft(turn, instanceId);
  const { lease } = aircraft;
  const terms = lease && ({ lease_due_at: lease.lease_due_at, lease_renewal_pending: lease.renewal_pending ? 1 : 0 } as const);
  if (terms && isLeaseExpired(terms, turn.now)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

export const crewOf = ({ employees }: Game, instanceId: string): Employee[] =>
  employees.filter(({ assigned_aircraft_instance_id }) => assigned_aircraft_instance_id === instanceId);

/** With its crew. */
export const placeAircraft = ({ game }: Turn, aircraft: Aircraft, icao: string): void => {
  aircraft.location_icao = icao;
  if (game.company.hub?.icao === icao) aircraft.hub_visited_ever = 1;
  for (const employee of crewOf(game, aircraft.instance_id)) employee.location_icao = icao;
};

/** It leaves the company. Gives its crew, who has nothing to do now. */
export const removeAircraft = ({ game }: Turn, { instance_id }: Aircraft): Employee[] => {
  const crew = crewOf(game, instance_id);
  crew.forEach(unassign);
  game.aircraft = game.aircraft.filter((aircraft) => aircraft.instance_id !== instance_id);
  delete game.leaseBindings[instance_id];
  return crew;
};
