/** Converts the server's data about an aircraft into columns of the save. */
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { PartialServerAircraft, ServerAircraft } from '../../rules/records/server/company.ts';
import type { ColumnsToWrite } from './mirrorRows.ts';

/**
 * Translates one server report on an aircraft into column values, without touching the database.
 * Movement, lease and condition are worked out separately and spread in that order, so a later
 * group overrides an earlier one: maintenance that the server reports wins over the status set for
 * a trip. What the save already holds also matters, since the same report can mean an arrival, a
 * trip already known or a new one.
 */
type AircraftFields = ColumnsToWrite<'owned_aircraft'>;

export type StoredAircraft = OwnedAircraftRow & {
  /** Whether the player has chosen this aircraft for their own flights. */
  readonly user_assigned: boolean;
};

/** Returns the columns that the server's report changes. `local` is null for an aircraft that is new to the save. */
export const aircraftMovementFields = (server: PartialServerAircraft, local: StoredAircraft | null): AircraftFields => ({
  hobbs_hours: server.hobbs_hours ?? undefined,
  remaining_life_hours: server.remaining_life_hours ?? undefined,
  max_life_hours: server.max_life_hours ?? undefined,
  craft_grade: server.craft_grade,
  parked_icao: server.location_icao ?? undefined,
  hub_visited: server.hub_visited_ever,
  last_maintenance_at: server.last_maintenance_hobbs?.toFixed(2),
  ...transitFields(server, local),
  ...leaseFields(server),
  ...conditionFields(server, local),
});

/** Returns all columns that the server decides, for an aircraft that is new to the save. */
export const authoritativeAircraftProjectionFields = (server: ServerAircraft): AircraftFields => ({
  status: '대기중',
  ai_status: 'AWAITING_APPROVAL',
  ...aircraftMovementFields(server, null),
});

/**
 * Empties the trip's columns together, so that nothing of a finished trip remains.
 * `transit_server_arrives_at` isn't among them, because `transitFields` sets it separately.
 */
const parked = {
  transit_to_icao: null,
  transit_from_icao: null,
  transit_eta: null,
  transit_started_at: null,
  transit_from_lat: null,
  transit_from_lon: null,
  dealer_icao: null,
  ferry_eta: null,
  hub_move_eta: null,
} as const satisfies AircraftFields;

const free = { status: '대기중', ai_status: 'AWAITING_APPROVAL', dispatch_countdown_until: null } as const;

const transitFields = (server: PartialServerAircraft, local: StoredAircraft | null): AircraftFields => {
  const { transit_to_icao: destination, transit_cause: cause, location_icao: origin = null } = server;
  // An absent destination means that the report says nothing about travel. Null, by contrast,
  // means that the aircraft is parked.
  if (destination === undefined) return {};
  const arrivesAt = server.transit_arrives_at ?? null;
  if (!destination) {
    // Only an aircraft that the save still shows as travelling is set free. Otherwise, a report
    // without a destination would also reset one that is on a mission.
    const hasArrived = local?.ai_status === 'TRANSIT' || local?.status === 'DELIVERY' || local?.status === 'FERRY';
    return { ...parked, transit_server_arrives_at: arrivesAt, ...(hasArrived && { ...free, hub_move_reserved: 0 }) };
  }

  // The stored times count only for the same trip. Say the save holds a server arrival of 10:00
  // and shows 12:00: another report of 10:00 keeps 12:00, but a report of 11:00 counts as a
  // different trip, and 11:00 is shown.
  const known =
    local?.transit_to_icao === destination && [null, arrivesAt].includes(local.transit_server_arrives_at) ? local : null;
  // An arrival time that the player has already seen is kept. `arrivesAt` is only the earliest time at which the server accepts
  // the arrival.
  const eta = known?.transit_eta ?? known?.ferry_eta ?? arrivesAt;
  const isDelivery = cause === 'DELIVERY_COMPLETE';
  const isFerry = cause === 'FERRY_COMPLETE';
  return {
    transit_to_icao: destination,
    transit_server_arrives_at: arrivesAt,
    transit_from_icao: origin ?? local?.parked_icao ?? null,
    transit_eta: eta,
    transit_started_at: known?.transit_started_at ?? null,
    transit_from_lat: known?.transit_from_lat ?? null,
    transit_from_lon: known?.transit_from_lon ?? null,
    dealer_icao: isDelivery || isFerry ? origin : null,
    ferry_eta: isDelivery || isFerry ? eta : null,
    hub_move_eta: cause === 'HUB_TRANSFER' ? eta : null,
    status: isDelivery ? 'DELIVERY' : isFerry ? 'FERRY' : '대기중',
    ai_status: 'TRANSIT',
    hub_move_reserved: 0,
    dispatch_countdown_until: null,
    wait_after_mission: local?.wait_after_mission ? 0 : undefined,
  };
};

/**
 * A missing lease changes nothing, while null empties the columns of a lease that has ended.
 */
const leaseFields = ({ lease }: PartialServerAircraft): AircraftFields =>
  lease === undefined
    ? {}
    : {
        lease_due_at: lease?.lease_due_at ?? null,
        lease_weekly_fee: lease?.weekly_fee ?? null,
        lease_renewal_pending: lease?.renewal_pending ? 1 : 0,
      };

const conditionFields = (server: PartialServerAircraft, local: StoredAircraft | null): AircraftFields => {
  const { maintenance_status: maintenance, remaining_life_hours: life } = server;
  if (maintenance === 'IN_MAINTENANCE') {
    return { status: '정비중', ai_status: 'MAINTENANCE', dispatch_countdown_until: null };
  }
  // During a trip, the statuses from `transitFields` must stand, so neither finished maintenance
  // nor wear is applied here.
  if (server.transit_to_icao) return {};
  const wasMaintained = local?.ai_status === 'MAINTENANCE' || local?.status === '정비중';
  // A life of 0 grounds the aircraft, but an unreported one doesn't. This is spread last below, so
  // GROUNDED replaces the IDLE or AWAITING_APPROVAL that follows maintenance.
  const isWornOut = life != null && life <= 0 && local?.ai_status !== 'ON_MISSION_AI';
  return {
    ...(maintenance != null && wasMaintained && { ...free, ...(local.user_assigned && { ai_status: 'IDLE' }) }),
    ...(isWornOut && { ai_status: 'GROUNDED', hub_move_reserved: 0, dispatch_countdown_until: null }),
  };
};
