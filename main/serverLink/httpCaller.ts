/**
 * Sends requests to the game server and returns whole replies, which the caller has to judge. Reports of earlier failures are
 * sent along until the server has acknowledged them.
 */
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import type { RequestContext } from '../accountAndSaveOfRequest.ts';
import {
  type DiagnosticErrorContext,
  diagnosticErrorContext,
  recordWorkerTransportFailure,
} from '../diagnostics/failedServerCalls.ts';
import type { LocalDiagnostics } from '../diagnostics/localDiagnostics.ts';
import type { SyncFailureReporter } from '../diagnostics/syncFailureReporter.ts';
import type { SignedInAccount } from '../save/accountSaveOwnership.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { exchangeOverHttp, type HttpProgress, type HttpRequest } from './httpExchange.ts';
import type { RequestFailureReporter } from './requestFailureReporter.ts';
import { safeDiagnosticOperation, V1_ENDPOINTS, V1_MUTATIONS } from './serverCalls.ts';
import type { CallOptions } from './v1Caller.ts';
import type { Headers, JsonReply } from './v1RequestHeadersAndResponse.ts';

export interface HttpCallerServices extends Pick<SharedServices, 'requestContext' | 'clock'> {
  /** The address of the game server, without a slash at its end. */
  readonly workerBase: string;
  readonly loadAuthData: () => SignedInAccount | null;
  readonly localDiagnostics: LocalDiagnostics;
  readonly syncFailureReporter: SyncFailureReporter;
  readonly requestFailureReporter: RequestFailureReporter;
  readonly authorityStatus: () => Pick<AuthorityStatus, 'phase'>;
  /** Called when the server's state can't be read during a synchronisation. */
  readonly onAuthorityReadFailed: (detail: DiagnosticErrorContext) => void;
}

/** Both functions reject when no whole reply comes. Paths begin with "/". */
export interface HttpCaller {
  workerPostJson(pathName: string, body: unknown, extraHeaders?: Headers, options?: CallOptions): Promise<JsonReply>;
  /** Parameters that are null or absent are left out. */
  workerGetJson(
    pathName: string,
    query?: Readonly<Record<string, string | null | undefined>>,
    extraHeaders?: Headers,
  ): Promise<JsonReply>;
}

const DEADLINE_MS = 60_000;
const RESET_DEADLINE_MS = 120_000;
/** The time limit for the calls in `statePaths`, for which the player waits when the program starts. */
const STATE_DEADLINE_MS = 15_000;
const statePaths: readonly string[] = [
  V1_ENDPOINTS.stateSync,
  V1_ENDPOINTS.aiMissionList,
  V1_ENDPOINTS.statePing,
  V1_ENDPOINTS.airportExclusions,
];
const authorityPaths: readonly string[] = [V1_ENDPOINTS.stateSync, V1_ENDPOINTS.aiMissionList];

export const createHttpCaller = (services: HttpCallerServices): HttpCaller => {
  const { workerBase, requestContext, syncFailureReporter, requestFailureReporter, clock } = services;
  const signedInAccount = () => services.loadAuthData()?.account_id;

  const send = async (pathName: string, request: HttpRequest): Promise<JsonReply> => {
    const account = signedInAccount();
    const context = requestContext.capture();
    const startedAt = clock.monotonicNow();
    const reports = isV1(pathName) ? { ...syncFailureReporter.headers(account), ...requestFailureReporter.headers(account) } : {};
    const { reply, progress } = exchangeOverHttp({ ...request, headers: { ...request.headers, ...reports } }, clock);
    try {
      const { status, headers, body } = await reply;
      const data = parseWorkerResponseBody(pathName, body.toString('utf8'));
      syncFailureReporter.acknowledge(account, headers['x-wl-sync-ack']);
      if (requestContext.isCurrent(context)) requestFailureReporter.acknowledge(account, headers['x-wl-request-ack']);
      return { status, data, headers };
    } catch (error) {
      if (isV1(pathName)) explain(pathName, request, progress, { account, context, startedAt, error });
      throw error;
    }
  };

  /** Records why no reply came: in the local log, and for a later report to the server. */
  const explain = (pathName: string, request: HttpRequest, progress: HttpProgress, failed: FailedRequest): void => {
    const { account, context, startedAt, error } = failed;
    const { method, deadlineMs } = request;
    const { status, phase, receivedBytes, isPastDeadline } = progress;
    const details = method === 'GET' && {
      method,
      transport_phase: phase,
      elapsed_ms: Math.round(clock.monotonicNow() - startedAt),
      response_bytes: receivedBytes,
      ...(isPastDeadline && { timeout_source: 'CLIENT_DEADLINE', deadline_ms: deadlineMs }),
    };
    recordWorkerTransportFailure(services.localDiagnostics, pathName, error, status, details || undefined);
    if (signedInAccount() !== account) return;
    const detail = diagnosticErrorContext(error);
    if (requestContext.isCurrent(context)) {
      const operation = safeDiagnosticOperation(pathName);
      const { cause_code } = detail;
      requestFailureReporter.record(account, { code: 'NETWORK_ERROR', operation, method, status, cause_code });
    }
    const isSync = method === 'GET' && authorityPaths.includes(withoutQuery(pathName));
    if (isSync && services.authorityStatus().phase === 'AUTHORITY_SYNC_PENDING') services.onAuthorityReadFailed(detail);
  };

  return {
    workerPostJson: (pathName, body, extraHeaders, { timeoutMs } = {}) => {
      const content = Buffer.from(JSON.stringify(body));
      return send(pathName, {
        method: 'POST',
        url: workerBase + pathName,
        headers: { 'Content-Type': 'application/json', 'Content-Length': String(content.length), ...extraHeaders },
        body: content,
        deadlineMs: timeoutMs ?? (pathName === V1_MUTATIONS.resetGame ? RESET_DEADLINE_MS : DEADLINE_MS),
      });
    },
    workerGetJson: (pathName, query = {}, extraHeaders = {}) => {
      const url = new URL(workerBase + pathName);
      for (const [name, value] of Object.entries(query)) {
        if (value !== null && value !== undefined) url.searchParams.set(name, value);
      }
      return send(pathName, {
        method: 'GET',
        url: url.href,
        headers: extraHeaders,
        deadlineMs: statePaths.includes(withoutQuery(pathName)) ? STATE_DEADLINE_MS : DEADLINE_MS,
      });
    },
  };
};

interface FailedRequest {
  readonly account: number | undefined;
  readonly context: RequestContext;
  readonly startedAt: number;
  readonly error: unknown;
}

const isV1 = (pathName: string): boolean => pathName.startsWith('/v1/');
const withoutQuery = (pathName: string): string => pathName.split('?')[0] ?? '';

/**
 * If the reply isn't JSON, returns null for paths under "/v1/", whose callers treat null as a failure. For older routes, throws
 * an error.
 */
const parseWorkerResponseBody = (pathName: string, text: string): unknown => {
  if (text === '') return null;
  try {
    return JSON.parse(text);
  } catch (error) {
    if (isV1(pathName)) return null;
    throw error;
  }
};
