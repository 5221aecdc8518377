/** Computes what an airport charges for a parked aircraft, in dollars. */
import type { AircraftSize } from '../records/aircraft.ts';
import type { AirportType } from '../records/airports.ts';

const PARKING_PER_DAY: Readonly<Record<AircraftSize, number>> = { small: 20, medium: 60, large: 150, heavy: 400 };
const PARKING_AIRPORT_MULT: Readonly<Record<AirportType, number>> = {
  small_airport: 1,
  medium_airport: 1.5,
  large_airport: 3,
};

/** Returns the fee for the whole stay. An aircraft or an airport of unknown size counts as small. */
export const calcParkingFee = (size: AircraftSize, airportType: AirportType | null, days: number): number => {
  const perDay = PARKING_PER_DAY[Object.hasOwn(PARKING_PER_DAY, size) ? size : 'small'];
  return Math.round(perDay * PARKING_AIRPORT_MULT[airportType ?? 'small_airport'] * days);
};
