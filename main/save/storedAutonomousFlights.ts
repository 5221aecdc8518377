/** Stores and reads the flights that aircraft made without the player. */
import type { Database } from 'better-sqlite3';
import { getAiSearchFerry } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiFlightRow } from '../../rules/records/autonomousMissions.ts';
import type { PartialServerAircraft } from '../../rules/records/server/company.ts';
import type { ServerMs } from '../../rules/times.ts';

/**
 * Returns the current day in the player's time zone, from midnight to midnight. It is an hour longer or shorter when the clocks
 * change.
 */
const localCalendarDay = (now: ServerMs): { readonly start: string; readonly end: string; readonly key: string } => {
  const day = new Date(now);
  const midnight = (daysLater: number): string =>
    new Date(day.getFullYear(), day.getMonth(), day.getDate() + daysLater).toISOString();
  const [start, end] = [midnight(0), midnight(1)];
  return { start, end, key: `${start}/${end}` };
};

/** Returns an empty list when `localId` is no valid id. */
export const readAircraftFlightsToday = (db: Database, localId: unknown, now: ServerMs): AiFlightRow[] => {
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

/** Stores all these flights, or none if one is invalid. Flights that the save already has aren't changed. */
export const projectAiFlightHistory = (db: Database, flights: readonly AiFlightRow[]): void => {
  const insert = db.prepare(
    `INSERT OR IGNORE INTO ai_flight_history (session_id, aircraft_instance_id, dep_icao, arr_icao, completed_at)
     VALUES (@session_id, @aircraft_instance_id, @dep_icao, @arr_icao, @completed_at)`,
  );
  db.transaction(() => {
    for (const { session_id, aircraft_instance_id, dep_icao, arr_icao, completed_at } of flights) {
      const completedAt = parseUtc(completed_at);
      const isWhole = [session_id, aircraft_instance_id, dep_icao, arr_icao, completed_at].every(
        (text) => typeof text === 'string' && text,
      );
      if (!isWhole || !Number.isFinite(completedAt)) throw new Error('INVALID_AI_FLIGHT_HISTORY');
      const time = new Date(completedAt).toISOString();
      insert.run({ session_id, aircraft_instance_id, dep_icao, arr_icao, completed_at: time });
    }
  })();
};

/** Reads a time without a zone as UTC. */
const parseUtc = (time: unknown): number => {
  const text = String(time).replace(' ', 'T');
  return Date.parse(/(Z|[+-]\d\d:\d\d)$/i.test(text) ? text : `${text}Z`);
};

/** Stores a crew's flight to the airport where its next mission begins. `local` is the aircraft's row from before the arrival. */
export const recordFerryToNextMission = (
  db: Database,
  { instance_id, transit_to_icao, location_icao }: PartialServerAircraft,
  local: OwnedAircraftRow,
  now: ServerMs,
): void => {
  const plan = getAiSearchFerry(local);
  if (!plan || transit_to_icao !== null || !location_icao || location_icao !== plan.candidate?.departure) return;
  const flight = {
    session_id: `ai-search-ferry:${plan.id}`,
    aircraft_instance_id: instance_id,
    dep_icao: plan.origin,
    arr_icao: location_icao,
    completed_at: new Date(now).toISOString(),
  };
  projectAiFlightHistory(db, [flight]);
};
