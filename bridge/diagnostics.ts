/** What the page adds to the diagnostic records, and their export. */
import type { MissionPhase } from '../rules/records/mission.ts';
import { anything, text } from './checks.ts';
import { answers, none, oneWay, request, takes, type Unjudged } from './table.ts';

type FlightDiagnosticEvent =
  | 'DIRECT_FLIGHT_STARTED'
  | 'DIRECT_FLIGHT_COMPLETED'
  | 'DIRECT_FLIGHT_FAILED'
  | 'MISSION_PHASE_CHANGED'
  | 'CONNECTION_HEALTH_CHANGED'
  | 'MAP_MARKER_REMOVED'
  | 'MISSION_FAILURE_NOTICE'
  | 'MISSION_FAILURE_ACKNOWLEDGED';

export type FlightFailureReason =
  | 'DISTANCE_INSUFFICIENT'
  | 'TELEPORT'
  | 'SLEW'
  | 'RESUME_ANCHOR_MISSING'
  | 'RESUME_NOT_GROUNDED'
  | 'OFFLINE_ARRIVAL_LANDING'
  | 'CRASH'
  | 'SIM_DISCONNECT'
  | 'CHECK_RIDE_G_FORCE';

export interface FlightDiagnosticRecord {
  readonly event: FlightDiagnosticEvent;
  readonly context: {
    readonly source?: 'MISSION' | 'GLOBAL' | 'CHECK_RIDE';
    readonly mission_id?: string;
    readonly phase?: MissionPhase;
    /** The log keeps the fields that it knows for this event, and only plain values. */
    readonly [field: string]: string | number | boolean | null | undefined;
  };
  /** A failed flight needs one. */
  readonly reason?: FlightFailureReason;
  readonly correlation_id?: string;
}

export const diagnosticsAPI = {
  recordFlight: oneWay('diagnostics:record-flight', takes<[record: Unjudged<FlightDiagnosticRecord>]>(anything)),
  /** A part of the page couldn't be drawn. */
  recordFailure: oneWay('diagnostics:record-failure', takes<[part: string, error: Unjudged<unknown>]>(text, anything)),
  exportFile: request('diagnostics:export', none, answers<{ ok: boolean; canceled: boolean }>()),
} as const;

interface AircraftAuditRecord {
  /** 1 to 96 characters. */
  readonly event: string;
  readonly [field: string]: unknown;
}

export const aircraftAuditAPI = {
  record: oneWay('aircraft-audit:record', takes<[event: Unjudged<AircraftAuditRecord>]>(anything)),
} as const;
