/** As what the flown aircraft is written into the flight log. */
import type { AircraftMatch, OwnedAircraftRow } from '../records/aircraft.ts';

/** A check ride is flown in an aircraft that isn't the company's: without a recognised one it can't be logged. */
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
