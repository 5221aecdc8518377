import { useEffect, useState } from 'react';
import type { AirportWithRunways } from '../../rules/records/airports.ts';

/** Null until it is known, and for an airport that the database doesn't have. */
export const useCurrentAirport = (icao: string): AirportWithRunways | null => {
  const [airport, setAirport] = useState<AirportWithRunways | null>(null);
  useEffect(() => {
    let hasLeft = false;
    // A name that belongs to another airport is worse than none.
    window.airportsAPI.getByIcao(icao).then(
      (found) => hasLeft || setAirport(found),
      (error) => {
        console.warn(`[home] no airport ${icao}:`, error);
        if (!hasLeft) setAirport(null);
      },
    );
    return () => {
      hasLeft = true;
    };
  }, [icao]);
  return airport;
};
