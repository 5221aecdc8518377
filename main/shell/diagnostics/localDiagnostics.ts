/** The log of diagnostic events, from which the player can save a file for the makers of the game. */

export const EVENT_NAMES = [
  'DIRECT_FLIGHT_FAILED',
  'MISSION_PHASE_CHANGED',
  'DIRECT_FLIGHT_STARTED',
  'DIRECT_FLIGHT_COMPLETED',
  'WORKER_FAILURE',
  'PENDING_RETRY_FAILED',
  'PENDING_PERMANENT_REJECTION',
  'PENDING_RETRY_SUCCEEDED',
  'BACKEND_START_FAILED',
  'BACKEND_UNEXPECTED_EXIT',
  'BRIDGE_CONNECTED',
  'BRIDGE_DISCONNECTED',
  'SYSTEM_SUSPEND',
  'SYSTEM_RESUME',
  'CLOCK_DISCONTINUITY',
  'SIM_CONNECTED',
  'SIM_DISCONNECTED',
  'SIM_RECOVERY',
  'CONNECTION_HEALTH_CHANGED',
  'MAP_MARKER_REMOVED',
  'MISSION_FAILURE_NOTICE',
  'MISSION_FAILURE_ACKNOWLEDGED',
  'WORKER_TRANSPORT_FAILURE',
  'SERVER_AVAILABILITY_CHANGED',
  'AUTHORITY_STATE_CHANGED',
  'AUTHORITY_SYNC_STAGE',
  'AUTHORITY_SYNC_FAILURE_REPORT',
  'AUTHORITY_SYNC_FAILURE_REPORTED',
  'REQUEST_FAILURE_REPORT',
  'REQUEST_FAILURE_REPORTED',
  'AIRCRAFT_INDEX_CONFLICT',
] as const;

export const REASONS = [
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

export type DiagnosticEventName = (typeof EVENT_NAMES)[number];
export type DiagnosticReason = (typeof REASONS)[number];
export type DiagnosticContext = Readonly<Record<string, unknown>>;

export interface DiagnosticInput {
  readonly event: DiagnosticEventName;
  readonly context?: DiagnosticContext;
  readonly reason?: DiagnosticReason;
  readonly correlation_id?: string;
}

export interface DiagnosticEvent extends DiagnosticInput {
  /** ISO time in UTC. */
  readonly timestamp: string;
  /** One for each run of the program. */
  readonly session_id: string;
  readonly context: DiagnosticContext;
}

export interface LocalDiagnostics {
  /** Never fails its caller. */
  record(input: DiagnosticInput): void;
  /** Everything that is still kept, the oldest first. */
  events(): readonly DiagnosticEvent[];
  /** Deletes what is too old to keep. */
  cleanup(): void;
}

/** Keeps nothing yet. */
export const createLocalDiagnostics = (_directory: string): LocalDiagnostics => ({
  record: () => undefined,
  events: () => [],
  cleanup: () => undefined,
});
