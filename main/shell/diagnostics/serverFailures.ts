/** Takes down failed calls of the game server. */
import { createHash } from 'node:crypto';
import type { DiagnosticContext, LocalDiagnostics } from './localDiagnostics.ts';

/** What the diagnostics read of the server caller's result. */
export type ServerResult =
  | { readonly ok: true; readonly requestId?: string }
  | {
      readonly ok: false;
      readonly status?: number;
      readonly code?: string;
      readonly message?: string;
      readonly retryable?: boolean;
      readonly requestId?: string;
    };

export interface ServerRequestInfo {
  readonly method: 'GET' | 'POST(query)' | 'POST(mutate)';
  readonly path: string;
}

export interface DiagnosticErrorContext {
  readonly error_name: string;
  readonly cause_code?: string;
  /** File, line and column where the error was raised. */
  readonly error_site?: string;
}

/** Never fails. Tells nothing of the error yet. */
export const diagnosticErrorContext = (_error: unknown): DiagnosticErrorContext => ({ error_name: 'UnknownError' });

/** For the outcome of every server call. Writes nothing yet. */
export const recordV1Failure = (_diagnostics: LocalDiagnostics, _result: ServerResult, _request: ServerRequestInfo): void =>
  undefined;

/** For a call that never got its answer. Writes nothing yet. */
export const recordWorkerTransportFailure = (
  _diagnostics: LocalDiagnostics,
  _operation: string,
  _error: unknown,
  _status?: number,
  _details?: DiagnosticContext,
): void => undefined;

/** Under this id the log tells of one durable operation. */
export const pendingDiagnosticId = (operationId: string, requestId?: string): string =>
  requestId !== undefined && /^[A-Za-z0-9_-]{1,96}$/.test(requestId)
    ? requestId
    : createHash('sha256').update(operationId).digest('hex');
