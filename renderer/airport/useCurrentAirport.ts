import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { useAnswer } from '../widgets/useAnswer.ts';

/** Null until it is known, and for an airport that the database doesn't have. */
export const useCurrentAirport = (icao: string): AirportWithRunways | null =>
  useAnswer(() => window.airportsAPI.getByIcao(icao), [icao], null, `[airport] ${icao} is not known:`);
