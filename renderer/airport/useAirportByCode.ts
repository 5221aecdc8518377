import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { useAsyncResult } from '../widgets/useAsyncResult.ts';

/** Returns the airport. Returns null while it is being looked up, and when the database doesn't have it. */
export const useAirportByCode = (icao: string): AirportWithRunways | null =>
  useAsyncResult(() => window.airportsAPI.getByIcao(icao), [icao], null, `[airport] ${icao} is not known:`);
