import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { useAnswer } from '../widgets/useAnswer.ts';

/** Returns the airport. Returns null while it is being looked up, and when the database doesn't have it. */
export const useCurrentAirport = (icao: string): AirportWithRunways | null =>
  useAnswer(() => window.airportsAPI.getByIcao(icao), [icao], null, `[airport] ${icao} is not known:`);
