/** Keeps one report of a failed synchronisation for each account until the game server has acknowledged it. */
import { randomUUID } from 'node:crypto';
import { diagnosticCodeShape } from '../../rules/records/diagnosticEvents.ts';
import { fits } from '../../rules/valueShapes.ts';
import type { Clock } from '../clock.ts';
import type { DiagnosticErrorContext } from './failedServerCalls.ts';
import type { DiagnosticEvent, LocalDiagnostics } from './localDiagnostics.ts';

export interface SyncFailureReporter {
  /** Keeps a report of the failure, unless nobody is signed in, or the account already has a report. */
  record(account: number | undefined, code: string, stage: string, detail?: Partial<DiagnosticErrorContext>): void;
  /** Returns the headers that carry the failure report in each of the account's requests, or `{}` if there is no report. */
  headers(account: number | undefined): Readonly<Record<string, string>>;
  acknowledge(account: number | undefined, id: unknown): void;
}

interface SyncFailureReport extends Partial<Pick<DiagnosticErrorContext, 'cause_code' | 'error_site'>> {
  readonly id: string;
  readonly code: string;
  readonly stage: string;
  /** Milliseconds since the epoch. */
  readonly at: number;
}

/** `journal` is the diagnostic log. After a restart, it still contains the reports that the server hasn't acknowledged. */
export const createSyncFailureReporter = (
  journal: Pick<LocalDiagnostics, 'events' | 'record'>,
  clock: Pick<Clock, 'now'>,
): SyncFailureReporter => {
  let loaded: Map<number, SyncFailureReport> | null = null;
  const reports = (): Map<number, SyncFailureReport> => {
    loaded ??= readReports(journal.events());
    return loaded;
  };

  return {
    record: (account, failure, stage, detail = {}) => {
      // The code is sent in a header. An invalid character in it would make every request of the account fail.
      const code = fits(diagnosticCodeShape, failure) ? failure : 'UNKNOWN';
      if (account === undefined || !Number.isSafeInteger(account) || reports().has(account)) return;
      const { cause_code, error_site } = detail;
      const report = { id: randomUUID(), code, stage, at: clock.now(), ...pickSet({ cause_code, error_site }) };
      reports().set(account, report);
      journal.record({
        event: 'AUTHORITY_SYNC_FAILURE_REPORT',
        correlation_id: report.id,
        context: { account_id: account, error_code: code, stage, ...detail },
      });
    },
    headers: (account) => {
      const report = account === undefined ? undefined : reports().get(account);
      const headers: Readonly<Record<string, string>> = report ? { 'X-WL-Sync-Failure': JSON.stringify(report) } : {};
      return headers;
    },
    acknowledge: (account, id) => {
      if (account === undefined || typeof id !== 'string' || reports().get(account)?.id !== id) return;
      reports().delete(account);
      journal.record({ event: 'AUTHORITY_SYNC_FAILURE_REPORTED', correlation_id: id, context: { account_id: account } });
    },
  };
};

const pickSet = (fields: { readonly cause_code: unknown; readonly error_site: unknown }) => ({
  ...(typeof fields.cause_code === 'string' && { cause_code: fields.cause_code }),
  ...(typeof fields.error_site === 'string' && { error_site: fields.error_site }),
});

const readReports = (events: readonly DiagnosticEvent[]): Map<number, SyncFailureReport> => {
  const reports = new Map<number, SyncFailureReport>();
  for (const { event, correlation_id: id, context, timestamp } of events) {
    const { account_id: account, error_code: code, stage, cause_code, error_site } = context;
    if (typeof account !== 'number' || id === undefined) continue;
    if (event === 'AUTHORITY_SYNC_FAILURE_REPORTED' && reports.get(account)?.id === id) reports.delete(account);
    if (event !== 'AUTHORITY_SYNC_FAILURE_REPORT' || reports.has(account)) continue;
    if (typeof code !== 'string' || typeof stage !== 'string') continue;
    reports.set(account, { id, code, stage, at: Date.parse(timestamp), ...pickSet({ cause_code, error_site }) });
  }
  return reports;
};
