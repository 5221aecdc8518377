/** Takes down failed calls of the game server. */
import { createHash } from 'node:crypto';
import { type DiagnosticContext, diagnosticId } from '../../rules/records/diagnosticEvents.ts';
import { fits } from '../../rules/shapes.ts';
import { fieldsOf, textOf } from '../untypedFields.ts';
import type { LocalDiagnostics } from './localDiagnostics.ts';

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

const knownErrors: readonly unknown[] = [
  'Error',
  'TypeError',
  'SyntaxError',
  'RangeError',
  'AbortError',
  'TimeoutError',
  'SqliteError',
];

/** The file's name alone: its folder may name the player. */
const sourcePosition = /([A-Za-z0-9_-]+\.[cm]?[jt]sx?:\d+:\d+)\)?$/;

/** What may be told of an error, which is not its message. Never fails. */
export const diagnosticErrorContext = (error: unknown): DiagnosticErrorContext => {
  try {
    const { name, code, stack } = fieldsOf(error);
    const [, ...frames] = textOf(stack).split('\n');
    const error_site = frames.map((frame) => sourcePosition.exec(frame.trim())?.[1]).find(Boolean);
    return {
      error_name: knownErrors.includes(name) ? String(name) : 'UnknownError',
      ...(/^[A-Z][A-Z0-9_]{1,63}$/.test(textOf(code)) && { cause_code: textOf(code) }),
      ...(error_site && { error_site }),
    };
  } catch {
    // An error may be any value, also one whose fields fail when they are read.
    return { error_name: 'UnknownError' };
  }
};

const alwaysTold: readonly unknown[] = ['NETWORK_ERROR', 'MALFORMED_RESPONSE', 'LOCAL_PROJECTION_FAILED'];

/** For the outcome of every server call. An ordinary refusal of a question is none. */
export const recordV1Failure = (
  diagnostics: Pick<LocalDiagnostics, 'record'>,
  result: ServerResult,
  { method, path }: ServerRequestInfo,
): void => {
  if (result.ok) return;
  const { status = 0, code: error_code, retryable = false, requestId } = result;
  const isRefusedChange = method === 'POST(mutate)' && (retryable || status >= 400);
  if (!alwaysTold.includes(error_code) && status < 500 && !isRefusedChange) return;
  diagnostics.record({
    event: 'WORKER_FAILURE',
    context: { operation: path, status, error_code, retryable },
    ...(requestId && { correlation_id: requestId }),
  });
};

/** For a call that never got its answer. */
export const recordWorkerTransportFailure = (
  diagnostics: Pick<LocalDiagnostics, 'record'>,
  operation: string,
  error: unknown,
  status = 0,
  details: DiagnosticContext<'WORKER_TRANSPORT_FAILURE'> = {},
): void => {
  if (!operation.startsWith('/v1/')) return;
  const context = { operation, status, ...diagnosticErrorContext(error), ...details };
  diagnostics.record({ event: 'WORKER_TRANSPORT_FAILURE', context });
};

/** Under this id the log tells of one durable operation. */
export const pendingDiagnosticId = (operationId: string, requestId?: string): string =>
  fits(diagnosticId, requestId) ? requestId : createHash('sha256').update(operationId).digest('hex');
