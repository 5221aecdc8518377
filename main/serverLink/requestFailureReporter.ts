/**
 * Tells the game server which requests have failed, because it might never have received them. The first failure of an account is
 * sent along with every later request, until the server has acknowledged it.
 */
import { randomUUID } from 'node:crypto';
import type { Clock } from '../clock.ts';
import type { DiagnosticEvent, LocalDiagnostics } from '../diagnostics/localDiagnostics.ts';
import type { Headers } from './v1RequestHeadersAndResponse.ts';

interface RequestFailure {
  readonly code: string;
  /** A path of the server, without ids. */
  readonly operation: string;
  readonly method: 'GET' | 'POST';
  /** 0 when no reply began. */
  readonly status: number;
  /** The code of the network error, such as "ECONNRESET". */
  readonly cause_code?: string;
}

interface RequestFailureReport extends RequestFailure {
  readonly id: string;
  /** Milliseconds since the epoch. */
  readonly at: number;
}

export interface RequestFailureReporter {
  /** Keeps the failure for a later report, unless nobody is signed in, or the server wouldn't understand it. */
  record(account: number | undefined, failure: RequestFailure): void;
  headers(account: number | undefined): Headers;
  acknowledge(account: number | undefined, id: unknown): void;
}

const CODE = /^[A-Z][A-Z0-9_]{1,63}$/;
const OPERATION = /^\/v1\/[a-z0-9/_-]{1,80}$/;
const MAX_REPORTS = 16;
const KEPT_MS = 24 * 3_600_000;

/** The reports of earlier runs are read from the log, `localDiagnostics`. */
export const createRequestFailureReporter = (
  localDiagnostics: Pick<LocalDiagnostics, 'events' | 'record'>,
  clock: Pick<Clock, 'now'>,
): RequestFailureReporter => {
  let loaded: Map<number, RequestFailureReport> | null = null;
  const currentReports = (): Map<number, RequestFailureReport> => {
    loaded ??= readReports(localDiagnostics.events());
    for (const [account, { at }] of loaded) if (at <= clock.now() - KEPT_MS) loaded.delete(account);
    return loaded;
  };

  return {
    record: (account, { code, operation, method, status, cause_code }) => {
      if (!account || !Number.isSafeInteger(account)) return;
      const reports = currentReports();
      const isKnownForm = CODE.test(code) && OPERATION.test(operation) && Number.isInteger(status) && status >= 0 && status < 600;
      if (reports.has(account) || reports.size >= MAX_REPORTS || !isKnownForm) return;
      const cause = cause_code && CODE.test(cause_code) ? { cause_code } : {};
      const report = { id: randomUUID(), code, operation, method, status, at: clock.now(), ...cause };
      reports.set(account, report);
      localDiagnostics.record({
        event: 'REQUEST_FAILURE_REPORT',
        correlation_id: report.id,
        context: { account_id: account, error_code: code, operation, method, status, observed_at: report.at, ...cause },
      });
    },
    headers: (account) => {
      const report = account === undefined ? undefined : currentReports().get(account);
      const headers: Headers = report ? { 'X-WL-Request-Failure': JSON.stringify(report) } : {};
      return headers;
    },
    acknowledge: (account, id) => {
      if (account === undefined || id === undefined || currentReports().get(account)?.id !== id) return;
      currentReports().delete(account);
      localDiagnostics.record({
        event: 'REQUEST_FAILURE_REPORTED',
        correlation_id: String(id),
        context: { account_id: account },
      });
    },
  };
};

const readReports = (events: readonly DiagnosticEvent[]): Map<number, RequestFailureReport> => {
  const reports = new Map<number, RequestFailureReport>();
  for (const { event, correlation_id: id, context, timestamp } of events) {
    const { account_id: account, error_code: code, operation, method, status, observed_at, cause_code } = context;
    if (typeof account !== 'number' || id === undefined) continue;
    if (event === 'REQUEST_FAILURE_REPORTED' && reports.get(account)?.id === id) reports.delete(account);
    if (event !== 'REQUEST_FAILURE_REPORT' || reports.has(account) || reports.size >= MAX_REPORTS) continue;
    const isReport =
      typeof code === 'string' &&
      typeof operation === 'string' &&
      (method === 'GET' || method === 'POST') &&
      typeof status === 'number';
    if (!isReport) continue;
    const at = typeof observed_at === 'number' ? observed_at : Date.parse(timestamp);
    const cause = typeof cause_code === 'string' ? { cause_code } : {};
    reports.set(account, { id, code, operation, method, status, at, ...cause });
  }
  return reports;
};
