import { useEffect } from 'react';
import { loadAirports, useAirports } from '../state/referenceData.ts';

/** Null until it is known, and when there is none. */
export const useAirport = (icao: string | null | undefined) => {
  useEffect(() => {
    if (icao) void loadAirports([icao]);
  }, [icao]);
  return useAirports((airports) => (icao ? (airports[icao] ?? null) : null));
};
