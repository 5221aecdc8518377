/** Lets the page add to the diagnostic records, and export them to a file. */
import type { PageAircraftRecord } from '../rules/fleet/lifecycle.ts';
import type { DiagnosticRecord, PageDiagnosticEvent } from '../rules/records/diagnosticEvents.ts';
import { anything, text } from './checks.ts';
import { answers, none, oneWay, request, takes, type Unjudged } from './table.ts';

export type FlightDiagnosticRecord = DiagnosticRecord<PageDiagnosticEvent>;

export const diagnosticsAPI = {
  recordFlight: oneWay('diagnostics:record-flight', takes<[record: Unjudged<FlightDiagnosticRecord>]>(anything)),
  /** To be called when a part of the page couldn't be drawn. */
  recordFailure: oneWay('diagnostics:record-failure', takes<[part: string, error: Unjudged<unknown>]>(text, anything)),
  exportFile: request('diagnostics:export', none, answers<{ ok: boolean; canceled: boolean }>()),
} as const;

export const aircraftAuditAPI = {
  record: oneWay('aircraft-audit:record', takes<[event: Unjudged<PageAircraftRecord>]>(anything)),
} as const;
