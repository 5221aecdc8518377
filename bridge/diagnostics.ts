/** What the page adds to the diagnostic records, and their export. */
import { anything } from './checks.ts';
import { answers, none, oneWay, request, takes } from './table.ts';

export const diagnosticsAPI = {
  recordFlight: oneWay('diagnostics:record-flight', takes<[record: unknown]>(anything)),
  exportFile: request('diagnostics:export', none, answers<{ ok: boolean; canceled?: boolean }>()),
} as const;

export const aircraftAuditAPI = {
  record: oneWay('aircraft-audit:record', takes<[event: unknown]>(anything)),
} as const;
