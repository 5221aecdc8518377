/** Compares an aircraft before and after a change, for the audit log of the company's aircraft. */
import type { AircraftEvent } from './aircraftStateAndDispatchChecks.ts';

const LIFECYCLE_FIELDS = [
  'status',
  'ai_status',
  'parked_icao',
  'dealer_icao',
  'ferry_eta',
  'transit_from_icao',
  'transit_to_icao',
  'transit_started_at',
  'transit_eta',
  'hub_move_eta',
  'hub_move_reserved',
  'wait_after_mission',
  'dispatch_countdown_until',
  'hub_visited',
  'player_assigned',
  'captain_hired_id',
  'copilot_hired_id',
] as const;

export type AircraftLifecycleSnapshot = { readonly [Field in (typeof LIFECYCLE_FIELDS)[number]]?: unknown };

/** A state change made by the page. The page changes the state only of aircraft that the game server doesn't know. */
interface AircraftStateTransition {
  readonly event: 'AIRCRAFT_STATE_TRANSITION';
  readonly aircraft_instance_id: null;
  /** The id of the aircraft type in the catalogue. */
  readonly aircraft_id: string;
  readonly registration: string | null;
  readonly state_event: AircraftEvent;
  readonly reason: string;
  readonly source: string;
  readonly before: AircraftLifecycleSnapshot;
  readonly after: AircraftLifecycleSnapshot;
  readonly changed_fields: ReturnType<typeof lifecycleChangedFields>;
}

/** A record that the page adds to the audit log. */
export type AuditRecordFromPage =
  | AircraftStateTransition
  | {
      readonly event: 'PLAYER_AIRCRAFT_ASSIGNMENT_CONFIRMED';
      readonly aircraft_instance_id: string | null;
      readonly player_assigned: boolean;
      readonly parked_icao: string | null;
    };

/** Returns the lifecycle fields that are set, in a fixed order. Null counts as set. */
export const lifecycleSnapshot = (input: AircraftLifecycleSnapshot): AircraftLifecycleSnapshot =>
  Object.fromEntries(LIFECYCLE_FIELDS.filter((field) => input[field] !== undefined).map((field) => [field, input[field]]));

/** Returns the fields that differ. A change from undefined to null counts. */
export const lifecycleChangedFields = (before: AircraftLifecycleSnapshot | null, after: AircraftLifecycleSnapshot | null) =>
  Object.fromEntries(
    LIFECYCLE_FIELDS.filter((field) => before?.[field] !== after?.[field]).map((field) => [
      field,
      { before: before?.[field] ?? null, after: after?.[field] ?? null },
    ]),
  );
