/** What an aircraft goes through, field by field, as the trail of the company's aircraft compares it. */
import type { AircraftEvent } from './aircraftState.ts';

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
  'dispatch_countdown_until',
  'hub_visited',
  'player_assigned',
  'captain_hired_id',
  'copilot_hired_id',
] as const;

export type AircraftLifecycleSnapshot = { readonly [Field in (typeof LIFECYCLE_FIELDS)[number]]?: unknown };

/** A change that the page made itself, to an aircraft that the server doesn't know. */
interface AircraftStateTransition {
  readonly event: 'AIRCRAFT_STATE_TRANSITION';
  readonly aircraft_instance_id: null;
  /** Of the type. */
  readonly aircraft_id: string;
  readonly registration: string | null;
  readonly state_event: AircraftEvent;
  readonly reason: string;
  readonly source: string;
  readonly before: AircraftLifecycleSnapshot;
  readonly after: AircraftLifecycleSnapshot;
  readonly changed_fields: ReturnType<typeof lifecycleChangedFields>;
}

/** What the page adds to the trail. */
export type PageAircraftRecord =
  | AircraftStateTransition
  | {
      readonly event: 'PLAYER_AIRCRAFT_ASSIGNMENT_CONFIRMED';
      readonly aircraft_instance_id: string | null;
      readonly player_assigned: boolean;
      readonly parked_icao: string | null;
    };

/** The fields that are set, in their order; null counts as set. */
export const lifecycleSnapshot = (input: AircraftLifecycleSnapshot): AircraftLifecycleSnapshot =>
  Object.fromEntries(LIFECYCLE_FIELDS.filter((field) => input[field] !== undefined).map((field) => [field, input[field]]));

/** Unset and null are two things. */
export const lifecycleChangedFields = (before: AircraftLifecycleSnapshot | null, after: AircraftLifecycleSnapshot | null) =>
  Object.fromEntries(
    LIFECYCLE_FIELDS.filter((field) => before?.[field] !== after?.[field]).map((field) => [
      field,
      { before: before?.[field] ?? null, after: after?.[field] ?? null },
    ]),
  );
