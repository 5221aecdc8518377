/** Lets the page add to the diagnostic records, and export them to a file. */
import type { AuditRecordFromPage } from '../rules/fleet/aircraftChanges.ts';
import type { DiagnosticRecord, PageDiagnosticEvent } from '../rules/records/diagnosticEvents.ts';
import { anything, text } from './checks.ts';
import { answersWith, noArguments, oneWayMessage, request, takesArguments, type UncheckedArgument } from './table.ts';

export type FlightDiagnosticRecord = DiagnosticRecord<PageDiagnosticEvent>;

export const diagnosticsAPI = {
  recordFlight: oneWayMessage(
    'diagnostics:record-flight',
    takesArguments<[record: UncheckedArgument<FlightDiagnosticRecord>]>(anything),
  ),
  /** To be called when a part of the page couldn't be drawn. */
  recordFailure: oneWayMessage(
    'diagnostics:record-failure',
    takesArguments<[part: string, error: UncheckedArgument<unknown>]>(text, anything),
  ),
  exportFile: request('diagnostics:export', noArguments, answersWith<{ ok: boolean; canceled: boolean }>()),
} as const;

export const aircraftAuditAPI = {
  record: oneWayMessage('aircraft-audit:record', takesArguments<[event: UncheckedArgument<AuditRecordFromPage>]>(anything)),
} as const;
