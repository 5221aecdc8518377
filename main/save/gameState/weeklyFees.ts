/** What the airports charge between two settlements. */
import type { Database } from 'better-sqlite3';
import type { WeeklyFees } from '../../../bridge/gameState.ts';
import type { AircraftSize, OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { AirportType } from '../../../rules/records/airports.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';

/** Dollars. */
const PARKING_PER_DAY: Readonly<Record<AircraftSize, number>> = { small: 20, medium: 60, large: 150, heavy: 400 };
const AIRPORT_MULT: Readonly<Record<AirportType, number>> = { small_airport: 1, medium_airport: 1.5, large_airport: 3 };
const DAY_MS = 24 * 60 * 60 * 1000;

interface Period {
  readonly sinceDate: string;
  readonly now: number;
}

/** `typeOfAirport` gives null where it doesn't know. */
export const calcWeeklyFees = (
  gameState: Database,
  flightLog: Database,
  { sinceDate, now }: Period,
  typeOfAirport: (icao: string) => string | null,
): WeeklyFees => {
  const fees = flightLog
    .prepare<[string], Omit<WeeklyFees, 'parkingFee'>>(
      `SELECT COALESCE(SUM(landing_fee), 0) AS landingFee, COALESCE(SUM(lighting_fee), 0) AS lightingFee
       FROM flight_log WHERE created_at >= ?`,
    )
    .get(sinceDate) ?? { landingFee: 0, lightingFee: 0 };
  // A start that can't be read counts as today.
  const days = Math.max(1, Math.round((now - parseServerTimeMs(sinceDate)) / DAY_MS) || 0);
  const parkingOf = ({ size, parked_icao }: Pick<OwnedAircraftRow, 'size' | 'parked_icao'>): number =>
    Math.round(
      lookUp(PARKING_PER_DAY, size, PARKING_PER_DAY.small) *
        lookUp(AIRPORT_MULT, parked_icao && typeOfAirport(parked_icao), 1) *
        days,
    );
  const parkingFee = gameState
    .prepare<[], Pick<OwnedAircraftRow, 'size' | 'parked_icao'>>('SELECT size, parked_icao FROM owned_aircraft')
    .all()
    .reduce((sum, aircraft) => sum + parkingOf(aircraft), 0);
  return { ...fees, parkingFee };
};

const lookUp = (table: Readonly<Record<string, number>>, key: string | null, otherwise: number): number =>
  (key !== null && Object.hasOwn(table, key) && table[key]) || otherwise;
