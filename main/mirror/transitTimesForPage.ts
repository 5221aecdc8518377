/**
 * Decides which times the page shows for a flight without a mission. The flight is shown as beginning when the server's answer
 * arrives.
 */
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { calcFerryDurationMs, ferrySpeedKts, MIN_DURATION_MS } from '../../rules/fleet/ferry.ts';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import type { ServerMs } from '../../rules/times.ts';
import type { ColumnsToWrite } from './mirrorRows.ts';
import type { TrustedReply } from './trustedReply.ts';

interface AircraftPatch {
  readonly id: number;
  readonly fields: ColumnsToWrite<'owned_aircraft'>;
}

type Catalogue = Pick<ReferenceQueries, 'aircraft' | 'airports'>;

/**
 * Returns the columns that show the new flight. Returns none if the flight has already ended, or if the save already contains it.
 * `fleet` holds all aircraft in the reply.
 */
export const computeShownTransitTimes = (
  db: Database,
  catalogue: Catalogue,
  { transit, relocation }: TrustedReply,
  fleet: readonly ServerAircraft[],
  now: ServerMs,
): AircraftPatch[] => {
  const started = transit ?? relocation;
  if (!started?.instance_id) return [];
  const server = fleet.find(({ instance_id }) => instance_id === started.instance_id);
  if (!server) throw new Error('MOVEMENT_AIRCRAFT_SNAPSHOT_REQUIRED');
  const isUnderWay = server.transit_to_icao !== null && server.transit_arrives_at === started.arrives_at;
  const stored = db
    .prepare<[string], Pick<OwnedAircraftRow, 'id' | 'transit_server_arrives_at'>>(
      'SELECT id, transit_server_arrives_at FROM owned_aircraft WHERE server_instance_id = ?',
    )
    .get(server.instance_id);
  if (!isUnderWay || !stored || stored.transit_server_arrives_at === started.arrives_at) return [];

  const transit_started_at = new Date(now).toISOString();
  if (transit) {
    const { origin_lat, origin_lon } = transit;
    return [{ id: stored.id, fields: { transit_started_at, transit_from_lat: origin_lat, transit_from_lon: origin_lon } }];
  }
  const eta = new Date(now + ferryDurationMs(catalogue, server)).toISOString();
  const shownAs = server.transit_cause === 'HUB_TRANSFER' ? 'hub_move_eta' : 'ferry_eta';
  return [{ id: stored.id, fields: { transit_started_at, transit_eta: eta, [shownAs]: eta } }];
};

const ferryDurationMs = ({ aircraft, airports }: Catalogue, server: ServerAircraft): number => {
  const from = airports.getByIcao(server.location_icao ?? '');
  const to = airports.getByIcao(server.transit_to_icao ?? '');
  if (!from || !to) return MIN_DURATION_MS;
  const type = aircraft.getById(server.aircraft_type_id);
  const speed = ferrySpeedKts(type?.cruise_speed_kts, type?.category ?? '');
  return calcFerryDurationMs(distanceNm(from, to), speed);
};
