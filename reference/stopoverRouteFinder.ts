/** Finds a route with stops for an aircraft that can't reach its goal in one flight. */
import type { Database } from 'better-sqlite3';
import { distanceNm } from '../rules/flight/greatCircle.ts';
import type { Airport } from '../rules/records/airports.ts';
import { decodeSqlText } from './databaseTextDecoding.ts';

type Stop = Omit<Airport, 'iso_region' | 'continent' | 'elevation_ft'>;
type RouteStop = Stop & { readonly distFromPrev: number };

const MAX_HOPS = 30;
const shortestHopNm = 50;

export const createStopoverRouteFinder = (db: Database) => {
  const columns = 'icao, name, municipality, iso_country, type, lat, lon';
  const byIcao = db.prepare<[string], Stop>(`SELECT ${columns} FROM airports WHERE closed = 0 AND icao = ?`);
  const between = db.prepare<[minLat: number, maxLat: number], Stop>(`
    SELECT ${columns} FROM airports
    WHERE closed = 0 AND runway_rank = 1 AND type IN ('large_airport', 'medium_airport') AND lat BETWEEN ? AND ?`);

  /** Returns null when there is no route. After 30 flights the route ends, even if it hasn't reached the goal. */
  return ({ fromIcao, toIcao, rangeNm }: { fromIcao: string; toIcao: string; rangeNm: number }): RouteStop[] | null => {
    const start = byIcao.get(fromIcao);
    const goal = byIcao.get(toIcao);
    if (!start || !goal) return null;
    const longestHopNm = rangeNm * 0.85;
    // The longest possible flight, in degrees of latitude. Airports farther north or south are out of reach at any longitude.
    const reach = longestHopNm / 60;
    const route = [toStop(start, 0)];

    let here = start;
    for (let hop = 0; hop < MAX_HOPS; hop += 1) {
      const leftNm = distanceNm(here, goal);
      if (leftNm <= longestHopNm) return [...route, toStop(goal, leftNm)];
      let next: { stop: Stop; hopNm: number; leftNm: number } | undefined;
      for (const stop of between.all(here.lat - reach, here.lat + reach)) {
        const hopNm = distanceNm(here, stop);
        const leftFromThere = distanceNm(stop, goal);
        // Each hop ends nearer to the goal, so that no airport is visited twice.
        if (hopNm < shortestHopNm || hopNm > longestHopNm || leftFromThere >= (next?.leftNm ?? leftNm)) continue;
        next = { stop, hopNm, leftNm: leftFromThere };
      }
      if (!next) return null;
      route.push(toStop(next.stop, next.hopNm));
      here = next.stop;
    }
    return route;
  };
};

const toStop = (stop: Stop, distanceNm: number): RouteStop => ({
  ...stop,
  name: decodeSqlText(stop.name),
  municipality: decodeSqlText(stop.municipality),
  distFromPrev: Math.round(distanceNm),
});
