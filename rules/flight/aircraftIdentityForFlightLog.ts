/** Decides which aircraft type and registration the flight log gets for a flight. */
import type { AircraftMatch, OwnedAircraftRow } from '../records/aircraft.ts';

/**
 * Returns the type and the registration of the flown aircraft. Throws when the aircraft of a check ride wasn't recognised: this
 * aircraft doesn't belong to the company, so its type can't be taken from the fleet.
 */
export const flightLogAircraftIdentity = (
  isCheckRide: boolean,
  recognised: Pick<AircraftMatch, 'matched' | 'aircraft_id'> | null,
  owned: Pick<OwnedAircraftRow, 'aircraft_id' | 'registration'> | null,
): { readonly aircraft_id: string; readonly registration: string | null } => {
  const flownId = recognised?.matched ? recognised.aircraft_id : '';
  if (isCheckRide) {
    if (!flownId) throw new Error('CHECK_RIDE_AIRCRAFT_MATCH_REQUIRED');
    return { aircraft_id: flownId, registration: null };
  }
  const isOwned = !flownId || owned?.aircraft_id === flownId;
  return {
    aircraft_id: flownId || owned?.aircraft_id || 'unknown',
    registration: isOwned ? (owned?.registration ?? null) : null,
  };
};
