/** Gives every aircraft that the server names its row in the save. */
import type { Database } from 'better-sqlite3';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { calcNewDeliveryDurationMs } from '../../rules/market/newDelivery.ts';
import { calcUsedDeliveryDurationMs } from '../../rules/market/usedDelivery.ts';
import type { AircraftCategory, CatalogueAircraft, OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import type { ServerMs } from '../../rules/times.ts';
import type { Ground } from '../ground/ground.ts';
import { authoritativeAircraftProjectionFields } from './aircraftFields.ts';
import { insertMirrorRow, type MirrorFields } from './mirrorRows.ts';

/** How a bought aircraft is shown on its way. */
type PurchaseTransitKind = 'new' | 'used';

type AircraftIds = Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>;

interface AircraftMirrorPlan {
  readonly insert: readonly { readonly server: ServerAircraft; readonly fields: MirrorFields<'owned_aircraft'> }[];
  /** The save held them before the server did. */
  readonly relinkDeferred: readonly { readonly localId: number; readonly instanceId: string }[];
  /** Types that the catalogue lacks. */
  readonly unknownTemplate: readonly string[];
  /** Aircraft of which nobody knows where they are. */
  readonly missingLocation: readonly string[];
}

const planAircraftMirror = (
  servers: readonly ServerAircraft[],
  local: readonly AircraftIds[],
  template: (typeId: string) => CatalogueAircraft | null,
): AircraftMirrorPlan => {
  const seen = new Set(local.map(({ server_instance_id }) => server_instance_id));
  const unlinked = new Set(local.flatMap(({ id, server_instance_id }) => (server_instance_id ? [] : [id])));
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
    if (localId !== null && unlinked.has(localId)) plan.relinkDeferred.push({ localId, instanceId });
    else if (!server.location_icao) plan.missingLocation.push(instanceId);
    else if (!type) plan.unknownTemplate.push(typeId);
    else plan.insert.push({ server, fields: newRow(server, type) });
  }
  return plan;
};

const newRow = (server: ServerAircraft, type: CatalogueAircraft): MirrorFields<'owned_aircraft'> => ({
  ...authoritativeAircraftProjectionFields(server),
  server_instance_id: server.instance_id,
  aircraft_id: server.aircraft_type_id,
  reg: server.registration ?? '',
  reg_country: server.reg_country,
  name: type.display_name || server.aircraft_type_id,
  type: type.category,
  // Nobody sells those of other categories.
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
  // Its life comes from the server: no later start may convert it.
  life_hours_rebalanced_2026: 1,
  life_hours_rebalanced_2026_v2: 1,
});

interface AircraftMirrorServices extends Pick<Ground, 'reference'> {
  /** Milliseconds since the epoch. */
  readonly now: ServerMs;
}

/**
 * Within the caller's transaction. What the server says of aircraft that are known is written elsewhere. `bought`: just now,
 * so that their way is counted from here. All others are on it already, and arrive when the server says.
 */
export const applyAircraftMirror = (
  db: Database,
  services: AircraftMirrorServices,
  servers: readonly ServerAircraft[],
  bought: PurchaseTransitKind | null = null,
): { readonly inserted: number } => {
  const { aircraft } = services.reference;
  const local = db.prepare<[], AircraftIds>('SELECT id, server_instance_id FROM owned_aircraft').all();
  const plan = planAircraftMirror(servers, local, aircraft.getById);

  const link = db.prepare(
    "UPDATE owned_aircraft SET server_instance_id = ? WHERE id = ? AND COALESCE(server_instance_id, '') = ''",
  );
  for (const { localId, instanceId } of plan.relinkDeferred) {
    if (link.run(instanceId, localId).changes !== 1) throw new Error(`AIRCRAFT_PROJECTION_MAPPING_CONFLICT:${localId}`);
  }
  // The save takes each registration once, the server doesn't. `reg` shows it all the same.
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

/** Nothing unless it is on its way between two airports that are open. */
const purchaseTransitDisplayFields = (
  { reference: { aircraft, airports }, now }: AircraftMirrorServices,
  { aircraft_type_id, location_icao, transit_to_icao }: ServerAircraft,
  kind: PurchaseTransitKind,
): MirrorFields<'owned_aircraft'> => {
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
