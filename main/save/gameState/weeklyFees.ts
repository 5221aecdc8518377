/** Adds up the landing, lighting and parking fees since a given date. */
import type { Database } from 'better-sqlite3';
import type { WeeklyFees } from '../../../bridge/gameState.ts';
import { calcParkingFee } from '../../../rules/fleet/parkingFee.ts';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { AirportType } from '../../../rules/records/airports.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';

const DAY_MS = 24 * 60 * 60 * 1000;

interface Period {
  readonly sinceDate: string;
  readonly now: number;
}

/** `typeOfAirport` returns null for an unknown airport. */
export const calcWeeklyFees = (
  gameState: Database,
  flightLog: Database,
  { sinceDate, now }: Period,
  typeOfAirport: (icao: string) => AirportType | null,
): WeeklyFees => {
  const fees = flightLog
    .prepare<[string], Omit<WeeklyFees, 'parkingFee'>>(
      `SELECT COALESCE(SUM(landing_fee), 0) AS landingFee, COALESCE(SUM(lighting_fee), 0) AS lightingFee
       FROM flight_log WHERE created_at >= ?`,
    )
    .get(sinceDate) ?? { landingFee: 0, lightingFee: 0 };
  // If `sinceDate` can't be read, one day is charged.
  const days = Math.max(1, Math.round((now - parseServerTimeMs(sinceDate)) / DAY_MS) || 0);
  const parkingFee = gameState
    .prepare<[], Pick<OwnedAircraftRow, 'size' | 'parked_icao'>>('SELECT size, parked_icao FROM owned_aircraft')
    .all()
    .map(({ size, parked_icao }) => calcParkingFee(size, (parked_icao && typeOfAirport(parked_icao)) || null, days))
    .reduce((sum, fee) => sum + fee, 0);
  return { ...fees, parkingFee };
};
