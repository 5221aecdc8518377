/**
 * Answers the calls under "/v1/": finds the endpoint, repeats the answer to a request that was sent before, and puts each reply
 * into its envelope.
 */
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import { REPEATED_REPLY_HEADER, type ServerReply } from '../../rules/records/server/serverReply.ts';
import { endpoints } from '../allEndpoints.ts';
import type { AccountEndpointContext, Endpoint } from '../endpointDefinition.ts';
import { readRequest } from '../readRequest.ts';
import { conflict, invalidRequest, Refusal } from '../refusals.ts';
import { addCurrentStateToReply, toStoredReply } from '../repeatedReplies.ts';
import type { RequestTurns } from '../requestTurns.ts';
import { currentNotice, isServerDown } from '../shutdownNotice.ts';
import type { Account } from '../store/accounts.ts';
import { type createAnswerStore, hashRequestBody } from '../store/answersForRepeatedRequests.ts';
import {
  createJsonResponse,
  type IncomingRequest,
  type OutgoingResponse,
  readHeader,
  readJson,
} from './httpRequestAndResponse.ts';

interface Found {
  readonly endpoint: Endpoint;
  /** The values that the path holds, such as `contract_id`. */
  readonly named: Readonly<Record<string, string>>;
}

const patterns = Object.entries(endpoints).map(([name, endpoint]) => ({
  pattern: new RegExp(`^${name.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`),
  endpoint: endpoint as Endpoint,
}));

const findEndpoint = (name: string): Found | null => {
  const direct = Object.hasOwn(endpoints, name) ? endpoints[name as ServerCallName] : null;
  if (direct) return { endpoint: direct as Endpoint, named: {} };
  for (const { pattern, endpoint } of patterns) {
    const match = pattern.exec(name);
    if (match) return { endpoint, named: { ...match.groups } };
  }
  return null;
};

const resetPath = '/v1/account/reset-game';
const settledWhileDown = '/v1/missions/maintenance-complete';

interface ServerCallServices {
  readonly turns: RequestTurns;
  readonly answers: ReturnType<typeof createAnswerStore>;
}

export const createV1RequestHandler = ({ turns, answers }: ServerCallServices) => {
  /** Returns the stored answer to a request that was sent before, or null when the request has to be applied. */
  const findAnswer = (
    context: AccountEndpointContext,
    requestId: string,
    path: string,
    bodyHash: string,
    { repeated }: Endpoint,
  ) => {
    const known = answers.get(context.account.userId, requestId);
    if (!known) return null;
    const isOther = known.bodyHash !== bodyHash;
    if (known.path !== path || (isOther && repeated === 'refused')) throw new Refusal(409, 'IDEMPOTENCY_KEY_REUSED');
    if (known.resets < context.account.resetCount && path !== resetPath) throw conflict('GAME_RESET');
    return isOther && repeated === 'applied anew' ? null : known.reply;
  };

  const mutate = (account: Account, incoming: IncomingRequest, { endpoint, named }: Found): OutgoingResponse => {
    const { path } = incoming;
    const requestId = readHeader(incoming, 'x-request-id');
    if (!requestId) throw invalidRequest('x-request-id');
    const body = readJson(incoming);
    const bodyHash = hashRequestBody(body);
    return turns.run(
      account,
      (context) => {
        context.requestId = requestId;
        if (isServerDown(context) && path !== settledWhileDown) throw new Refusal(503, 'UNAVAILABLE', 'UNAVAILABLE', true);
        const known = findAnswer(context, requestId, path, bodyHash, endpoint);
        const request = known === null ? readRequest(endpoint.fields, { ...Object(body), ...named }) : null;
        return { known, given: known === null ? endpoint.rule(context, request) : null };
      },
      (context, { known, given }) => {
        const kept = known ?? toStoredReply(context.game, withRenewals(context, given));
        if (known === null) {
          answers.put(context.account.userId, requestId, { path, bodyHash, resets: context.account.resetCount, reply: kept });
        }
        return succeed(context, addCurrentStateToReply(context, kept), known === null ? {} : { [REPEATED_REPLY_HEADER]: '1' });
      },
    );
  };

  const ask = (account: Account, incoming: IncomingRequest, { endpoint, named }: Found): OutgoingResponse => {
    const sent = incoming.method === 'GET' ? Object.fromEntries(incoming.query) : readJson(incoming);
    return turns.run(
      account,
      (context) => endpoint.rule(context, readRequest(endpoint.fields, { ...Object(sent), ...named })),
      (context, given) => succeed(context, withRenewals(context, given)),
    );
  };

  return (account: Account, incoming: IncomingRequest): OutgoingResponse => {
    const found = findEndpoint(`${incoming.method} ${incoming.path}`);
    if (!found) throw new Refusal(404, 'NOT_FOUND');
    return found.endpoint.kind === 'mutation' ? mutate(account, incoming, found) : ask(account, incoming, found);
  };
};

const HOUR_MS = 3_600_000;

/**
 * The server can renew a lease during any request. So each answer lists the renewals of the last hour, and clients book each of
 * them only once.
 */
const withRenewals = ({ game, now }: AccountEndpointContext, given: unknown): object => {
  const lease_renewals = game?.leaseRenewals.filter(({ created_at }) => Date.parse(created_at) > now - HOUR_MS) ?? [];
  return { ...(lease_renewals.length > 0 && { lease_renewals }), ...Object(given) };
};

const succeed = (context: AccountEndpointContext, data: object, headers = {}): OutgoingResponse => {
  const reply = { success: true, data, ...currentNotice(context) } satisfies ServerReply<object>;
  return createJsonResponse(reply, 200, headers);
};
