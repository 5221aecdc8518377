/** Lets the page add to the diagnostic records, and export them to a file. */
import type { PageAuditRecord } from '../rules/fleet/lifecycle.ts';
import type { DiagnosticRecord, PageDiagnosticEvent } from '../rules/records/diagnosticEvents.ts';
import { anything, text } from './checks.ts';
import { answersWith, noArguments, oneWay, request, takesArguments, type Unchecked } from './table.ts';

export type FlightDiagnosticRecord = DiagnosticRecord<PageDiagnosticEvent>;

export const diagnosticsAPI = {
  recordFlight: oneWay('diagnostics:record-flight', takesArguments<[record: Unchecked<FlightDiagnosticRecord>]>(anything)),
  /** To be called when a part of the page couldn't be drawn. */
  recordFailure: oneWay('diagnostics:record-failure', takesArguments<[part: string, error: Unchecked<unknown>]>(text, anything)),
  exportFile: request('diagnostics:export', noArguments, answersWith<{ ok: boolean; canceled: boolean }>()),
} as const;

export const aircraftAuditAPI = {
  record: oneWay('aircraft-audit:record', takesArguments<[event: Unchecked<PageAuditRecord>]>(anything)),
} as const;
