/** Where the aircraft flew without the player. */
import type { Database } from 'better-sqlite3';
import type { AiFlightRow } from '../../rules/records/autonomous.ts';

/** From the player's own midnight to the next one, which a change of the clocks can move by an hour. */
export const localCalendarDay = (now: number): { readonly start: string; readonly end: string; readonly key: string } => {
  const day = new Date(now);
  const midnight = (daysLater: number): string =>
    new Date(day.getFullYear(), day.getMonth(), day.getDate() + daysLater).toISOString();
  const [start, end] = [midnight(0), midnight(1)];
  return { start, end, key: `${start}/${end}` };
};

/** Takes anything for the aircraft's local id. */
export const readAircraftFlightsToday = (db: Database, localId: unknown, now: number): AiFlightRow[] => {
  if (!Number.isSafeInteger(localId) || Number(localId) <= 0) return [];
  const { start, end } = localCalendarDay(now);
  return db
    .prepare<[unknown, string, string], AiFlightRow>(
      `SELECT flight.* FROM ai_flight_history flight JOIN owned_aircraft ON server_instance_id = aircraft_instance_id
       WHERE owned_aircraft.id = ? AND flight.completed_at >= ? AND flight.completed_at < ?
       ORDER BY flight.completed_at, session_id`,
    )
    .all(localId, start, end);
};
