/** Lets the page add to the diagnostic records, and export them to a file. */
import type { AuditRecordFromPage } from '../rules/fleet/aircraftStateBeforeAndAfterChange.ts';
import type { DiagnosticRecord, PageDiagnosticEvent } from '../rules/records/diagnosticEvents.ts';
import { anything, text } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  oneWayChannel,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

export type FlightDiagnosticRecord = DiagnosticRecord<PageDiagnosticEvent>;

export const diagnosticsAPI = {
  recordFlight: oneWayChannel(
    'diagnostics:record-flight',
    declareArguments<[record: UncheckedArgument<FlightDiagnosticRecord>]>(anything),
  ),
  /** To be called when a part of the page couldn't be drawn. */
  recordFailure: oneWayChannel(
    'diagnostics:record-failure',
    declareArguments<[part: string, error: UncheckedArgument<unknown>]>(text, anything),
  ),
  exportFile: requestChannel('diagnostics:export', noArguments, declareAnswerType<{ ok: boolean; canceled: boolean }>()),
} as const;

export const aircraftAuditAPI = {
  record: oneWayChannel('aircraft-audit:record', declareArguments<[event: UncheckedArgument<AuditRecordFromPage>]>(anything)),
} as const;
