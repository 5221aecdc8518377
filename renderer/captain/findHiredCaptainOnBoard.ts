import type { HiredEmployee } from '../../rules/records/staff.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import type { PlayerState } from '../state/playerStoreTypes.ts';

type Whereabouts = Pick<PlayerState, 'assignedAircraftId' | 'currentAirportIcao'> & {
  readonly aircraft: readonly Pick<OwnedAircraft, 'id' | 'parked_icao'>[];
};

/**
 * Returns the captain of the player's aircraft, or else another of its pilots. Returns undefined when the aircraft is parked at
 * another airport than the player's.
 */
export const findHiredCaptainOnBoard = <Employee extends Pick<HiredEmployee, 'role' | 'assigned_aircraft_id' | 'pilot_slot'>>(
  { assignedAircraftId, currentAirportIcao, aircraft }: Whereabouts,
  employees: readonly Employee[],
): Employee | undefined => {
  const boarded = aircraft.find(({ id }) => id === assignedAircraftId);
  if (boarded?.parked_icao !== currentAirportIcao) return undefined;
  const crew = employees.filter(({ role, assigned_aircraft_id }) => role === 'PILOT' && assigned_aircraft_id === boarded.id);
  return crew.find(({ pilot_slot }) => pilot_slot === 'CAPTAIN') ?? crew[0];
};
