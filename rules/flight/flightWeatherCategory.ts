import type { FlightCategory } from '../records/mission.ts';

/**
 * Returns the flight category for the weather, such as IFR. The ceiling is in feet, the visibility in statute miles. Null counts
 * as unlimited.
 */
export const toFlightWeatherCategory = (ceilingFt: number | null, visibilitySm: number | null): FlightCategory => {
  const ceiling = ceilingFt ?? Number.POSITIVE_INFINITY;
  const miles = visibilitySm ?? Number.POSITIVE_INFINITY;
  if (ceiling < 500 || miles < 1) return 'LIFR';
  if (ceiling < 1000 || miles < 3) return 'IFR';
  return ceiling < 3000 || miles < 5 ? 'MVFR' : 'VFR';
};
