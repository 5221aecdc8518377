/** Adds the server's aircraft to the save, except for those that the save already has. */
import type { Database } from 'better-sqlite3';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { calcNewDeliveryDurationMs } from '../../rules/market/newAircraftDelivery.ts';
import { calcUsedDeliveryDurationMs } from '../../rules/market/usedAircraftDelivery.ts';
import type { AircraftCategory, CatalogueAircraft, OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import type { ServerMs } from '../../rules/times.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { authoritativeAircraftProjectionFields } from './aircraftFields.ts';
import { type ColumnsToWrite, insertMirrorRow } from './mirrorRows.ts';

/** How the aircraft was bought, which decides how long its delivery takes. */
type PurchaseTransitKind = 'new' | 'used';

type AircraftIds = Pick<OwnedAircraftRow, 'id' | 'aircraft_id' | 'server_instance_id'>;

interface AircraftMirrorPlan {
  readonly insert: readonly { readonly server: ServerAircraft; readonly fields: ColumnsToWrite<'owned_aircraft'> }[];
  /** Aircraft that the save already holds, but without the server's id. */
  readonly relinkDeferred: readonly { readonly localId: number; readonly instanceId: string }[];
  /** The ids of aircraft types that the catalogue lacks. */
  readonly unknownTemplate: readonly string[];
  /** The server's ids of aircraft without a location. */
  readonly missingLocation: readonly string[];
}

const planAircraftMirror = (
  servers: readonly ServerAircraft[],
  local: readonly AircraftIds[],
  template: (typeId: string) => CatalogueAircraft | null,
): AircraftMirrorPlan => {
  const seen = new Set(local.map(({ server_instance_id }) => server_instance_id));
  const unlinked = new Map(local.filter((row) => !row.server_instance_id).map((row) => [row.id, row.aircraft_id]));
  const plan = {
    insert: [] as AircraftMirrorPlan['insert'][number][],
    relinkDeferred: [] as AircraftMirrorPlan['relinkDeferred'][number][],
    unknownTemplate: [] as string[],
    missingLocation: [] as string[],
  };
  for (const server of servers) {
    const { instance_id: instanceId, local_id: localId, aircraft_type_id: typeId } = server;
    if (!instanceId || seen.has(instanceId)) continue;
    seen.add(instanceId);
    const type = template(typeId);
    // In a new save, the local id can belong to a different aircraft than on the server. So the aircraft types must match, too.
    if (localId !== null && unlinked.get(localId) === typeId) plan.relinkDeferred.push({ localId, instanceId });
    else if (!server.location_icao) plan.missingLocation.push(instanceId);
    else if (!type) plan.unknownTemplate.push(typeId);
    else plan.insert.push({ server, fields: newRow(server, type) });
  }
  return plan;
};

const newRow = (server: ServerAircraft, type: CatalogueAircraft): ColumnsToWrite<'owned_aircraft'> => ({
  ...authoritativeAircraftProjectionFields(server),
  server_instance_id: server.instance_id,
  aircraft_id: server.aircraft_type_id,
  reg: server.registration ?? '',
  reg_country: server.reg_country,
  name: type.display_name || server.aircraft_type_id,
  type: type.category,
  // The catalogue's other categories, `Military` and `Drone`, can't occur here, because their aircraft are never sold.
  category: type.category as AircraftCategory,
  size: type.size,
  range_nm: type.range_nm ?? 0,
  image_key: type.image_key,
  short_name: type.short_name,
  max_pax: type.max_pax ?? 0,
  cargo_capacity_kg: type.cargo_capacity_kg ?? 0,
  base_life_weeks: type.base_life_weeks,
  maintenance_cost: type.maintenance_cost,
  crew_required: type.crew_required ?? 1,
  ai_status_backfilled: 1,
  // The lifetime that the server sends already follows the current rules. These marks keep the program from converting it at its
  // next start.
  life_hours_rebalanced_2026: 1,
  life_hours_rebalanced_2026_v2: 1,
});

interface AircraftMirrorServices extends Pick<SharedServices, 'reference'> {
  /** Milliseconds since the epoch. */
  readonly now: ServerMs;
}

/**
 * To be called inside a transaction. Adds new aircraft, and leaves known ones as they are. With `bought`, the page shows each new
 * aircraft's delivery as beginning now. Without it, the page shows the server's arrival time.
 */
export const applyAircraftMirror = (
  db: Database,
  services: AircraftMirrorServices,
  servers: readonly ServerAircraft[],
  bought: PurchaseTransitKind | null = null,
): { readonly inserted: number } => {
  const { aircraft } = services.reference;
  const local = db.prepare<[], AircraftIds>('SELECT id, aircraft_id, server_instance_id FROM owned_aircraft').all();
  const plan = planAircraftMirror(servers, local, aircraft.getById);

  const link = db.prepare(
    "UPDATE owned_aircraft SET server_instance_id = ? WHERE id = ? AND COALESCE(server_instance_id, '') = ''",
  );
  for (const { localId, instanceId } of plan.relinkDeferred) {
    if (link.run(instanceId, localId).changes !== 1) throw new Error(`AIRCRAFT_PROJECTION_MAPPING_CONFLICT:${localId}`);
  }
  // `registration` must be unique in the save, but two aircraft on the server can have the same one. In that case, the second
  // aircraft has its registration only in `reg`.
  const isTaken = db.prepare('SELECT 1 FROM owned_aircraft WHERE registration = ?');
  for (const { server, fields } of plan.insert) {
    insertMirrorRow(db, 'owned_aircraft', {
      ...fields,
      registration: isTaken.get(server.registration) ? null : server.registration,
      ...(bought && purchaseTransitDisplayFields(services, server, bought)),
    });
  }
  if (plan.unknownTemplate.length > 0) console.warn('[aircraft:mirror] The catalogue lacks', plan.unknownTemplate.join(', '));
  if (plan.missingLocation.length > 0) console.error('[aircraft:mirror] Nowhere to be found:', plan.missingLocation.join(', '));
  return { inserted: plan.insert.length };
};

/**
 * Returns the times that the page shows for the beginning and the end of the delivery. Returns `{}` if the aircraft isn't on its
 * way, or if one of the airports is unknown or closed.
 */
const purchaseTransitDisplayFields = (
  { reference: { aircraft, airports }, now }: AircraftMirrorServices,
  { aircraft_type_id, location_icao, transit_to_icao }: ServerAircraft,
  kind: PurchaseTransitKind,
): ColumnsToWrite<'owned_aircraft'> => {
  const from = location_icao && transit_to_icao ? airports.getByIcao(location_icao) : null;
  const to = from && transit_to_icao ? airports.getByIcao(transit_to_icao) : null;
  if (!from || !to) return {};
  const distanceNm = haversineNm(from.lat, from.lon, to.lat, to.lon);
  return buildPurchaseTransitDisplay(kind, distanceNm, aircraft.getById(aircraft_type_id)?.cruise_speed_kts, now);
};

export const buildPurchaseTransitDisplay = (
  kind: PurchaseTransitKind,
  distanceNm: number,
  cruiseSpeedKts: number | null | undefined,
  now: ServerMs,
) => {
  const durationMs = (kind === 'new' ? calcNewDeliveryDurationMs : calcUsedDeliveryDurationMs)(distanceNm, cruiseSpeedKts);
  const eta = new Date(now + durationMs).toISOString();
  return { transit_started_at: new Date(now).toISOString(), transit_eta: eta, ferry_eta: eta };
};
