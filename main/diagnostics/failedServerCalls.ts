/** Records failed calls to the game server in the diagnostic log. */
import { createHash } from 'node:crypto';
import { type DiagnosticContext, diagnosticIdShape } from '../../rules/records/diagnosticEvents.ts';
import { fits } from '../../rules/valueShapes.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import type { LocalDiagnostics } from './localDiagnostics.ts';

/** The fields of a server call's result that the diagnostics read. */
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
  /** The file, line and column where the error was thrown. */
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

/** Matches the file name, line and column in a stack trace, but not the folder, which could contain the player's name. */
const sourcePosition = /([A-Za-z0-9_-]+\.[cm]?[jt]sx?:\d+:\d+)\)?$/;

/**
 * Returns only those details of an error that can be logged safely. The message is left out, because it can contain secrets.
 * Never throws.
 */
export const diagnosticErrorContext = (error: unknown): DiagnosticErrorContext => {
  try {
    const { name, code, stack } = fieldsOf(error);
    const [, ...frames] = textOrEmpty(stack).split('\n');
    const error_site = frames.map((frame) => sourcePosition.exec(frame.trim())?.[1]).find(Boolean);
    return {
      error_name: knownErrors.includes(name) ? String(name) : 'UnknownError',
      ...(/^[A-Z][A-Z0-9_]{1,63}$/.test(textOrEmpty(code)) && { cause_code: textOrEmpty(code) }),
      ...(error_site && { error_site }),
    };
  } catch {
    // Any value can be thrown, even an object whose fields throw an error when they are read.
    return { error_name: 'UnknownError' };
  }
};

const alwaysTold: readonly unknown[] = ['NETWORK_ERROR', 'MALFORMED_RESPONSE', 'LOCAL_PROJECTION_FAILED'];

/** To be called with the result of every server call. A refusal is only recorded if the call was meant to change something. */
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

/** To be called when a call to the game server got no usable answer. */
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

/** Returns the id by which the diagnostic log names a queued operation. */
export const pendingDiagnosticId = (operationId: string, requestId?: string): string =>
  fits(diagnosticIdShape, requestId) ? requestId : createHash('sha256').update(operationId).digest('hex');
