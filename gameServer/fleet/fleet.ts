/** Finds the company's aircraft, checks whether they are free, and moves or removes them. */
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { findUnpaidFlight } from '../flight/offers.ts';
import type { Aircraft, Employee, PlayerGameState } from '../playerGameState.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';
import { unassign } from '../staff/staffMembers.ts';

export const findAircraft = ({ game }: EndpointContext, instanceId: string, code = 'NOT_FOUND'): Aircraft =>
  refuseIfMissing(
    game.aircraft.find(({ instance_id }) => instance_id === instanceId),
    code,
  );

/** Whether a hired crew is flying the aircraft. */
export const isFlownByHiredCrew = ({ aiSessions }: PlayerGameState, instanceId: string): boolean =>
  aiSessions.some(({ status, aircraft_instance_id }) => status === 'ACTIVE' && aircraft_instance_id === instanceId);

/** Whether the aircraft is in transit, in the workshop, or flown by a hired crew. */
export const isAircraftInUse = (game: PlayerGameState, { instance_id, transit_to_icao, maintenance_status }: Aircraft): boolean =>
  transit_to_icao !== null || maintenance_status !== 'NONE' || isFlownByHiredCrew(game, instance_id);

/** Returns the aircraft, even if its lease has run out. Throws "AIRCRAFT_NOT_AVAILABLE" when it is busy. */
export const findIdleAircraft = (context: EndpointContext, instanceId: string): Aircraft => {
  const aircraft = findAircraft(context, instanceId, 'AIRCRAFT_NOT_AVAILABLE');
  if (isAircraftInUse(context.game, aircraft)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

/**
 * Returns the aircraft if it can be sold, returned or repaired. Throws "AIRCRAFT_NOT_AVAILABLE" when it is busy or its last
 * flight is unpaid.
 */
export const findAircraftWithoutUnpaidFlight = (context: EndpointContext, instanceId: string): Aircraft => {
  const aircraft = findIdleAircraft(context, instanceId);
  if (findUnpaidFlight(context, instanceId)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

/** Returns the aircraft if it can take off. Throws "AIRCRAFT_NOT_AVAILABLE" when it is busy or its lease has run out. */
export const findReadyAircraft = (context: EndpointContext, instanceId: string): Aircraft => {
  const aircraft = findIdleAircraft(context, instanceId);
  const { lease } = aircraft;
  const terms = lease && ({ lease_due_at: lease.lease_due_at, lease_renewal_pending: lease.renewal_pending ? 1 : 0 } as const);
  if (terms && isLeaseExpired(terms, context.now)) throw conflict('AIRCRAFT_NOT_AVAILABLE');
  return aircraft;
};

export const crewOf = ({ employees }: PlayerGameState, instanceId: string): Employee[] =>
  employees.filter(({ assigned_aircraft_instance_id }) => assigned_aircraft_instance_id === instanceId);

/** Puts the aircraft and its crew at an airport. */
export const putAircraftAtAirport = ({ game }: EndpointContext, aircraft: Aircraft, icao: string): void => {
  aircraft.location_icao = icao;
  if (game.company.hub?.icao === icao) aircraft.hub_visited_ever = 1;
  for (const employee of crewOf(game, aircraft.instance_id)) employee.location_icao = icao;
};

/** Takes the aircraft out of the company. Returns its crew, who has no work now. */
export const removeAircraft = ({ game }: EndpointContext, { instance_id }: Aircraft): Employee[] => {
  const crew = crewOf(game, instance_id);
  crew.forEach(unassign);
  game.aircraft = game.aircraft.filter((aircraft) => aircraft.instance_id !== instance_id);
  delete game.leaseBindings[instance_id];
  return crew;
};
