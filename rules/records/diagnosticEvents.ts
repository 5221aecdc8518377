/**
 * Lists what the diagnostic log can contain: the events, their fields, and the form of each field's values. There is no field for
 * secrets, or for texts that the player wrote.
 */
import { fits, number, type Shape, type ShapeValue, text, trueOrFalse, unfitValueMarker } from '../valueShapes.ts';

const traceNumbers = [
  'backend_seq',
  'backend_received_at',
  'backend_monotonic_ms',
  'main_received_at',
  'main_monotonic_ms',
  'renderer_received_at',
  'renderer_monotonic_ms',
  'renderer_observed_monotonic_ms',
  'main_latest_backend_seq',
  'main_latest_received_at',
  'main_latest_monotonic_ms',
  'backend_latest_seq',
  'backend_latest_received_at',
  'backend_latest_monotonic_ms',
  'trace_observed_at',
  'trace_observed_monotonic_ms',
  'power_last_suspend_at',
  'power_last_resume_at',
  'clock_last_discontinuity_at',
  'previous_wall_at',
  'previous_monotonic_ms',
  'wall_delta_ms',
  'monotonic_delta_ms',
  'clock_delta_ms',
] as const;
const traceTexts = ['backend_stream_id', 'main_latest_backend_stream_id', 'backend_latest_stream_id', 'pipeline_status'] as const;
/** When a telemetry sample reached each part of the program, and when the computer slept or its clock jumped. */
export const simulatorSampleTimingFields = [...traceNumbers, ...traceTexts] as const;

const like =
  (pattern: RegExp): Shape<string> =>
  (value) =>
    fits(text, value) && pattern.test(value) ? value : unfitValueMarker;

export const diagnosticIdShape = like(/^[A-Za-z0-9_-]{1,96}$/);
/** A short code such as "NETWORK_ERROR", never free text. */
export const diagnosticCodeShape = like(/^[A-Za-z0-9_./:-]{1,96}$/);
const airport = like(/^[A-Za-z0-9]{1,8}$/);

const each = <Key extends string, Value>(keys: readonly Key[], form: Shape<Value>) =>
  Object.fromEntries(keys.map((key) => [key, form])) as Record<Key, Shape<Value>>;

/** The form that the values of each field must have, whatever event the field belongs to. */
export const diagnosticFieldShapes = {
  ...each(traceNumbers, number),
  ...each(
    [
      'previous_lat',
      'previous_lon',
      'current_lat',
      'current_lon',
      'movement_nm',
      'elapsed_sample_ms',
      'accumulated_flown_nm',
      'direct_distance_nm',
      'required_flown_nm',
      'remaining_to_arr_nm',
      'status',
      'attempts',
      'exit_code',
      'account_id',
      'elapsed_ms',
      'response_bytes',
      'deadline_ms',
      'g_force',
      'touchdown_fpm',
      'exception_code',
      'telemetry_received_at',
      'last_conn_at',
      'observed_at',
      'gap_ms',
      'pause_flags',
      'sim_state',
    ],
    number,
  ),
  ...each(['slew_active', 'bridge_connected', 'sim_connected', 'session_active', 'retryable', 'failed'], trueOrFalse),
  ...each(['dep', 'arr'], airport),
  ...each(['operation_id'], diagnosticIdShape),
  ...each(traceTexts, diagnosticCodeShape),
  ...each(
    [
      'mission_id',
      'registry_id',
      'index_ids',
      'source',
      'mission_type',
      'phase',
      'from_phase',
      'to_phase',
      'operation',
      'operation_type',
      'method',
      'error_code',
      'signal',
      'error_name',
      'cause_code',
      'error_site',
      'previous_status',
      'status_name',
      'authority_event',
      'previous_phase',
      'step',
      'stage',
      'transport_phase',
      'timeout_source',
      'marker_reason',
    ],
    diagnosticCodeShape,
  ),
};
type ContextKey = keyof typeof diagnosticFieldShapes;

const missionKeys = ['source', 'mission_id', 'mission_type', 'dep', 'arr', 'phase'] as const;
const flightKeys = [
  ...missionKeys,
  'from_phase',
  'to_phase',
  'previous_lat',
  'previous_lon',
  'current_lat',
  'current_lon',
  'movement_nm',
  'elapsed_sample_ms',
  'accumulated_flown_nm',
  'direct_distance_nm',
  'required_flown_nm',
  'remaining_to_arr_nm',
  'slew_active',
  'g_force',
  'touchdown_fpm',
  'bridge_connected',
  'sim_connected',
  'telemetry_received_at',
  'last_conn_at',
  'observed_at',
  'gap_ms',
  'pause_flags',
  'sim_state',
  'session_active',
  'marker_reason',
  'status',
  ...simulatorSampleTimingFields,
] as const;
const queueKeys = ['operation_type', 'operation_id', 'attempts'] as const;
const errorKeys = ['error_name', 'cause_code', 'error_site'] as const;

/** All events, each with the fields that it can have. */
export const diagnosticEvents = {
  DIRECT_FLIGHT_FAILED: flightKeys,
  MISSION_PHASE_CHANGED: [...missionKeys, 'from_phase', 'to_phase'],
  DIRECT_FLIGHT_STARTED: missionKeys,
  DIRECT_FLIGHT_COMPLETED: missionKeys,
  WORKER_FAILURE: ['operation', 'status', 'error_code', 'retryable'],
  PENDING_RETRY_FAILED: [...queueKeys, 'error_code'],
  PENDING_PERMANENT_REJECTION: [...queueKeys, 'error_code'],
  PENDING_RETRY_SUCCEEDED: queueKeys,
  BACKEND_START_FAILED: [],
  BACKEND_UNEXPECTED_EXIT: ['exit_code', 'signal'],
  BRIDGE_CONNECTED: [],
  BRIDGE_DISCONNECTED: [],
  SYSTEM_SUSPEND: simulatorSampleTimingFields,
  SYSTEM_RESUME: simulatorSampleTimingFields,
  CLOCK_DISCONTINUITY: simulatorSampleTimingFields,
  SIM_CONNECTED: [],
  SIM_DISCONNECTED: [],
  SIM_RECOVERY: ['cause_code', 'exception_code', ...simulatorSampleTimingFields],
  CONNECTION_HEALTH_CHANGED: flightKeys,
  MAP_MARKER_REMOVED: flightKeys,
  MISSION_FAILURE_NOTICE: flightKeys,
  MISSION_FAILURE_ACKNOWLEDGED: flightKeys,
  WORKER_TRANSPORT_FAILURE: [
    'operation',
    'status',
    ...errorKeys,
    'method',
    'transport_phase',
    'elapsed_ms',
    'response_bytes',
    'timeout_source',
    'deadline_ms',
  ],
  SERVER_AVAILABILITY_CHANGED: ['previous_status', 'status_name', 'error_code'],
  AUTHORITY_STATE_CHANGED: ['authority_event', 'previous_phase', 'phase', 'step', 'error_code', 'retryable'],
  AUTHORITY_SYNC_STAGE: ['stage', 'failed', ...errorKeys],
  AUTHORITY_SYNC_FAILURE_REPORT: ['account_id', 'error_code', 'stage', ...errorKeys],
  AUTHORITY_SYNC_FAILURE_REPORTED: ['account_id'],
  REQUEST_FAILURE_REPORT: ['account_id', 'error_code', 'operation', 'method', 'status', 'observed_at', 'cause_code'],
  REQUEST_FAILURE_REPORTED: ['account_id'],
  AIRCRAFT_INDEX_CONFLICT: ['registry_id', 'index_ids'],
  PAGE_PART_FAILED: ['source', ...errorKeys],
  /** An uncaught error in the main process. */
  ERROR_NOT_CAUGHT: errorKeys,
} as const satisfies Readonly<Record<string, readonly ContextKey[]>>;

/** Why a flight of the player failed. */
export const flightFailureReasons = [
  'DISTANCE_INSUFFICIENT',
  'TELEPORT',
  'SLEW',
  'RESUME_ANCHOR_MISSING',
  'RESUME_NOT_GROUNDED',
  'OFFLINE_ARRIVAL_LANDING',
  'CRASH',
  'SIM_DISCONNECT',
  'CHECK_RIDE_G_FORCE',
] as const;
export type FlightFailureReason = (typeof flightFailureReasons)[number];

export type DiagnosticEventName = keyof typeof diagnosticEvents;

/** The fields that an event can have. The log leaves out those that are null. */
export type DiagnosticContext<Event extends DiagnosticEventName> = {
  readonly [Key in (typeof diagnosticEvents)[Event][number]]?: ShapeValue<(typeof diagnosticFieldShapes)[Key]> | null;
};

/**
 * Makes the compiler refuse fields that `Allowed` doesn't have. Without this type, it would only refuse them in object literals.
 */
export type OnlyAllowedFields<Allowed, Given extends Allowed> = Given & {
  readonly [Name in Exclude<keyof Given, keyof Allowed>]: never;
};

export interface DiagnosticRecord<
  Event extends DiagnosticEventName = DiagnosticEventName,
  Context extends DiagnosticContext<Event> = DiagnosticContext<Event>,
> {
  readonly event: Event;
  readonly context?: OnlyAllowedFields<DiagnosticContext<Event>, Context>;
  /** Why the flight failed. Required for the event "DIRECT_FLIGHT_FAILED". */
  readonly reason?: FlightFailureReason;
  readonly correlation_id?: string;
}

/** The events that the page is allowed to report. */
export const pageDiagnosticEvents = [
  'DIRECT_FLIGHT_FAILED',
  'MISSION_PHASE_CHANGED',
  'DIRECT_FLIGHT_STARTED',
  'DIRECT_FLIGHT_COMPLETED',
  'CONNECTION_HEALTH_CHANGED',
  'MAP_MARKER_REMOVED',
  'MISSION_FAILURE_NOTICE',
  'MISSION_FAILURE_ACKNOWLEDGED',
] as const satisfies readonly DiagnosticEventName[];
export type PageDiagnosticEvent = (typeof pageDiagnosticEvents)[number];
