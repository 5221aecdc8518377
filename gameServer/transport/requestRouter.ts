/**
 * Leads each request to its answer: finds the sender, applies the faults that a tester has ordered, turns errors into refusals,
 * and logs the request.
 */
import { REPEATED_REPLY_HEADER, type ServerRefusal } from '../../rules/records/server/serverReply.ts';
import type { ServerClock } from '../clockAndRandomNumbers.ts';
import type { UnversionedRoutes } from '../older/unversionedRoutes.ts';
import { Refusal, refusalCodeOf } from '../refusals.ts';
import type { RequestTurns } from '../requestTurns.ts';
import { currentNotice } from '../shutdownNotice.ts';
import type { Account } from '../store/accounts.ts';
import { createTestRefusal, type DeliberateRequestFaults } from './deliberateRequestFaults.ts';
import {
  createJsonResponse,
  type IncomingRequest,
  type OutgoingResponse,
  readHeader,
  readJson,
} from './httpRequestAndResponse.ts';
import type { RequestLog } from './requestLog.ts';
import type { TokenSigner } from './tokenSigner.ts';
import type { createV1RequestHandler } from './v1RequestHandler.ts';

interface RequestRouterServices {
  readonly turns: RequestTurns;
  readonly tokens: TokenSigner;
  readonly clock: ServerClock;
  readonly faults: DeliberateRequestFaults;
  readonly log: RequestLog;
  readonly serverCalls: ReturnType<typeof createV1RequestHandler>;
  readonly olderRoutes: UnversionedRoutes;
}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

// The headers with which a client reports a failure, and those that confirm it. A client repeats each report until it is
// confirmed.
const reports = [
  ['x-wl-sync-failure', 'x-wl-sync-ack'],
  ['x-wl-request-failure', 'x-wl-request-ack'],
] as const;

const readReport = (incoming: IncomingRequest, header: string): { readonly id?: unknown } | null => {
  try {
    return JSON.parse(readHeader(incoming, header) ?? 'null');
  } catch {
    return null;
  }
};

/**
 * Whether the request names another account than the sender's. Such a request is refused, because nobody is allowed to act for
 * another player.
 */
const namesAnother = (incoming: IncomingRequest, { googleSub }: Account): boolean => {
  const isRecord = readHeader(incoming, 'content-type')?.startsWith('application/json');
  const named = isRecord ? Object(readJson(incoming)).google_sub : null;
  return [named, incoming.query.get('google_sub')].some((one) => one && one !== googleSub);
};

export const createRequestRouter = ({ turns, tokens, clock, faults, log, serverCalls, olderRoutes }: RequestRouterServices) => {
  const identify = (incoming: IncomingRequest): Account | null => {
    const token = readHeader(incoming, 'authorization')?.replace(/^Bearer /, '') ?? '';
    const claims = tokens.verify(token);
    if (!claims) return null;
    // The token contains the account's id, which the game has learned from the server. If the server has lost the account, it
    // creates the account again with this id.
    return turns.accounts.open(claims.google_sub, claims.account_id);
  };

  const answer = (incoming: IncomingRequest, account: Account | null): OutgoingResponse => {
    const open = olderRoutes.answerAnybody(incoming);
    if (open) return open;
    if (!account) throw new Refusal(401, 'UNAUTHORIZED');
    if (namesAnother(incoming, account)) throw new Refusal(403, 'FORBIDDEN');
    const fault = faults.take('refuse', incoming.path, account.googleSub);
    if (fault) throw createTestRefusal(fault);
    return incoming.path.startsWith('/v1/') ? serverCalls(account, incoming) : olderRoutes.answer(account, incoming);
  };

  const refuse = (refusal: Refusal): OutgoingResponse => {
    const { code, message, retryable, status } = refusal;
    const body: ServerRefusal = { success: false, error: { code, message, retryable }, ...turns.runWorld(currentNotice) };
    return createJsonResponse(body, status);
  };

  return async (incoming: IncomingRequest): Promise<OutgoingResponse | null> => {
    let account: Account | null = null;
    let outgoing: OutgoingResponse;
    let code: string | null = null;
    try {
      account = identify(incoming);
      const delay = faults.take('delay', incoming.path, account?.googleSub ?? null);
      if (delay && !delay.after_apply) await wait(delay.ms);
      outgoing = answer(incoming, account);
      if (delay?.after_apply) await wait(delay.ms);
    } catch (error) {
      const refusal = error instanceof Refusal ? error : new Refusal(500, 'INTERNAL', String(error), true);
      if (refusal !== error) console.error(`[sandbox] ${incoming.method} ${incoming.path}`, error);
      outgoing = refuse(refusal);
      code = refusalCodeOf(refusal);
    }

    const found = reports.map(([header, acknowledgement]) => ({ report: readReport(incoming, header), acknowledgement }));
    const acknowledged = found.flatMap(({ report, acknowledgement }) =>
      report?.id ? [[acknowledgement, String(report.id)]] : [],
    );
    const isCut = faults.take('drop', incoming.path, account?.googleSub ?? null) !== null;
    log.add({
      time: new Date(clock.now()).toISOString(),
      method: incoming.method,
      path: incoming.path,
      google_sub: account?.googleSub ?? null,
      request_id: readHeader(incoming, 'x-request-id'),
      replayed: outgoing.headers?.[REPEATED_REPLY_HEADER] === '1',
      status: isCut ? null : outgoing.status,
      code,
      failure_reports: found.flatMap(({ report }) => report ?? []),
    });
    return isCut ? null : { ...outgoing, headers: { ...outgoing.headers, ...Object.fromEntries(acknowledged) } };
  };
};
