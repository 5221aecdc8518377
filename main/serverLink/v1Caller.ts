/**
 * Sends every call to the game server. A change is written into the request journal before it is sent, waits for the earlier
 * changes of its account, and stays in the journal until it has a definite answer that has reached the save.
 */
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import type { PlannedStep, StepAfterAnswer } from '../../rules/records/server/stepsAfterAnswer.ts';
import type { RequestContext } from '../accountAndSaveOfRequest.ts';
import { errorText } from '../errorText.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { tryOrLog } from '../tryOrLog.ts';
import { findCompanyChangingCall } from './changes.ts';
import { createKeyedQueue } from './keyedQueue.ts';
import type { RequestOfWish } from './requestIdOfWish.ts';
import type { RequestJournal } from './requestJournal.ts';
import {
  type CompetitiveContractReplyData,
  competitiveContractPath,
  type EndpointName,
  type EndpointQueryParameters,
  type EndpointReplyData,
  type MutationBody,
  type MutationName,
  type MutationReplyData,
  type QueryBody,
  type QueryName,
  type QueryReplyData,
  V1_ENDPOINTS,
  V1_MUTATIONS,
  V1_QUERIES,
} from './serverCalls.ts';
import {
  accountOrSaveChangedFailure,
  buildV1Headers,
  failedBeforeConnecting,
  type Headers,
  type JsonReply,
  localFailure,
  networkFailure,
  parseV1Response,
} from './v1RequestHeadersAndResponse.ts';

export interface CallOptions {
  readonly timeoutMs?: number;
}

/** A last check just before a change is sent. If it returns a failure, the caller gets that failure, and nothing is sent. */
export type CheckBeforeSending = () => V1Failure | undefined;

export interface MutationOptions {
  /** The id of an earlier request that is to be sent again. If that request has been answered meanwhile, the call is refused. */
  readonly requestId?: string | undefined;
  readonly preflight?: CheckBeforeSending | undefined;
  /**
   * The step that is to follow the answer, such as taking a seat. Only for changes that the main process sends again by itself.
   */
  readonly next?: PlannedStep;
  /** Returns false when the page that has asked is gone. Then the request stays open, and the next page gets its answer. */
  readonly isHeard?: (() => boolean) | undefined;
}

/**
 * Never rejects for anything that the server or the network did. `fingerprint` describes the player's wish in one string: until
 * the server has answered, a call with the same `fingerprint` repeats the same request, which is booked once.
 */
export interface V1Caller {
  /** The answers of `get` and `query` are not checked, unlike those of the other calls. */
  get<Name extends EndpointName>(
    endpoint: Name,
    query?: EndpointQueryParameters<Name>,
  ): Promise<V1Result<EndpointReplyData<Name>>>;
  query<Name extends QueryName>(
    name: Name,
    body: QueryBody<Name>,
    options?: CallOptions,
  ): Promise<V1Result<QueryReplyData<Name>>>;
  mutate<Name extends MutationName>(
    name: Name,
    body: MutationBody<Name>,
    fingerprint: string,
    options?: MutationOptions,
  ): Promise<V1Result<MutationReplyData<Name>>>;
  claimCompetitiveContract(
    contractId: string,
    body: { readonly aircraft_instance_id: string },
    fingerprint: string,
  ): Promise<V1Result<CompetitiveContractReplyData<'claim'>>>;
  startCompetitiveContract(contractId: string, fingerprint: string): Promise<V1Result<CompetitiveContractReplyData<'start'>>>;
  abandonCompetitiveContract(contractId: string, fingerprint: string): Promise<V1Result<CompetitiveContractReplyData<'abandon'>>>;
}

export interface V1CallerWithoutAccountCheck extends V1Caller {
  /** Whether the program is waiting for the answer to this request. */
  isUnderWay(requestId: string): boolean;
  /**
   * Whether the server has booked something that could not be written into the save. Until it is written, other changes are
   * refused.
   */
  hasProjectionFailure(): boolean;
  /** To be called after the server's whole state has been written into the save, with all that was missing. */
  clearProjectionFailure(): void;
}

export interface V1CallerServices extends Pick<SharedServices, 'requestContext'> {
  readonly transport: {
    get(path: string, headers: Headers): Promise<JsonReply>;
    post(path: string, body: unknown, headers: Headers, options?: CallOptions): Promise<JsonReply>;
  };
  readonly journal: Pick<RequestJournal, 'answer' | 'complete' | 'findPending'>;
  readonly getSaveToken: () => string | null;
  readonly getClientVersion: () => string;
  /** Writes the request into the request journal, and returns its id. */
  readonly beginMutation: (
    path: string,
    fingerprint: string,
    context: RequestContext,
    body: unknown,
    next: PlannedStep,
  ) => RequestOfWish;
  /** Throws a code when the reply lacks something that the program needs. */
  readonly validateMutation: (path: string, data: unknown) => void;
  /**
   * Writes the reply into the save, whole or not at all. `repeatedId` is the id of the request, if the server has only repeated
   * an earlier answer.
   */
  readonly applyMutation: (path: string, body: unknown, data: unknown, repeatedId?: string) => MovementProjection | undefined;
  readonly onMutationSuccess: (path: string, data: unknown, requestId: string) => void;
  readonly onQuerySuccess: (path: string, data: unknown) => void;
  /** Called when a reply from the server contains the notice of a planned shutdown. */
  readonly onMaintenance: (notice: unknown) => void;
  /**
   * Whether requests of this path stay in the request journal after their answer. The code that called `mutate` then removes
   * them, once it has finished its work with the answer.
   */
  readonly deferAcknowledgement: (path: string) => boolean;
}

interface Mutation {
  readonly path: string;
  readonly body: unknown;
  readonly fingerprint: string;
  readonly context: RequestContext;
  readonly next?: PlannedStep;
  readonly isHeard?: MutationOptions['isHeard'];
}

const CONTRACT_ID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

export const createV1Caller = (services: V1CallerServices): V1CallerWithoutAccountCheck => {
  const { transport, journal, requestContext } = services;
  const inTurn = createKeyedQueue();
  const underWay = new Set<string>();
  let failedProjection: Mutation | null = null;

  const headers = (requestId?: string): Headers =>
    buildV1Headers(services.getClientVersion(), services.getSaveToken(), requestId);

  /** Sends a request, and returns the answer. If the account or the save has changed meanwhile, returns a failure instead. */
  const exchange = async (context: RequestContext, send: () => Promise<JsonReply>): Promise<V1Result> => {
    try {
      const reply = await send();
      if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
      const { maintenance } = fieldsOf(reply.data);
      if (maintenance !== undefined) tryOrLog('[server-maintenance]', () => services.onMaintenance(maintenance));
      return parseV1Response(reply);
    } catch (error) {
      return networkFailure(error);
    }
  };

  const mutateInTurn = async (mutation: Mutation): Promise<V1Result> => {
    const { path, fingerprint, context } = mutation;
    if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
    if (failedProjection && !requestContext.isCurrent(failedProjection.context)) failedProjection = null;
    const isRepair = failedProjection?.path === path && failedProjection.fingerprint === fingerprint;
    // Resetting or importing the company is allowed even while the save lacks an earlier reply.
    if (failedProjection && !isRepair && findCompanyChangingCall(path)?.save !== 'replaces')
      return localFailure('LOCAL_PROJECTION_PENDING', true);

    const {
      requestId,
      body = mutation.body,
      takeBack,
    } = services.beginMutation(path, fingerprint, context, mutation.body, mutation.next);
    let hasLeft = true;
    const send = () =>
      transport.post(path, body, headers(requestId)).catch((error) => {
        hasLeft = !failedBeforeConnecting(error);
        throw error;
      });
    underWay.add(requestId);
    const answer = await exchange(context, send);
    underWay.delete(requestId);
    if (!answer.ok && !hasLeft && takeBack) {
      // Nothing was sent, so nothing is booked. The request is removed from the request journal, because sending it hours later
      // would only surprise the player.
      takeBack();
      return { ...answer, retryable: false, requestId };
    }
    const result = { ...(answer.ok ? apply({ ...mutation, body }, answer, requestId) : answer), requestId };
    if (!result.ok) {
      if (!result.retryable) tryOrLog('[request-journal]', () => journal.complete(requestId));
      return result;
    }
    const isKept = services.deferAcknowledgement(path) || mutation.isHeard?.() === false;
    const next = isKept ? null : markAnswered(requestId);
    return next ? { ...result, next } : result;
  };

  const markAnswered = (requestId: string): StepAfterAnswer | null => {
    try {
      return journal.answer(requestId);
    } catch (error) {
      // If the request journal can't be read at the moment, the request stays in it, and is sent again later.
      console.error('[request-journal]', errorText(error));
      return null;
    }
  };

  const apply = (mutation: Mutation, answer: V1Result & { ok: true }, requestId: string): V1Result => {
    const { path, fingerprint, body } = mutation;
    const { data } = answer;
    try {
      services.validateMutation(path, data);
    } catch (error) {
      return localFailure('MALFORMED_RESPONSE', true, String(error));
    }
    let projection: MovementProjection | undefined;
    try {
      projection = services.applyMutation(path, body, data, answer.replayed ? requestId : undefined);
    } catch (error) {
      failedProjection = mutation;
      return localFailure('LOCAL_PROJECTION_FAILED', true, String(error));
    }
    if (failedProjection?.path === path && failedProjection.fingerprint === fingerprint) failedProjection = null;
    tryOrLog('[cash-history] local history write failed', () => services.onMutationSuccess(path, data, requestId));
    return projection ? { ...answer, projection } : answer;
  };

  const enqueue = (mutation: Mutation, send = () => mutateInTurn(mutation)): Promise<V1Result> =>
    inTurn(JSON.stringify(mutation.context), send);

  const changeContract = async (
    contractId: string,
    action: Parameters<typeof competitiveContractPath>[1],
    body: unknown,
    fingerprint: string,
  ): Promise<V1Result> =>
    CONTRACT_ID.test(contractId)
      ? enqueue({ path: competitiveContractPath(contractId, action), body, fingerprint, context: requestContext.capture() })
      : localFailure('INVALID_CONTRACT_ID', false);

  const caller = {
    get: async (endpoint: EndpointName, query: Readonly<Record<string, string | undefined>> = {}) => {
      const context = requestContext.capture();
      if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
      const path = V1_ENDPOINTS[endpoint];
      const result = await exchange(context, () => transport.get(withQuery(path, query), headers()));
      if (result.ok) {
        tryOrLog('[cash-history] local history write failed', () => services.onQuerySuccess(path, result.data));
      }
      return result;
    },
    query: async (name: QueryName, body: unknown, options?: CallOptions) => {
      const context = requestContext.capture();
      if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
      return exchange(context, () => transport.post(V1_QUERIES[name], body, headers(), options));
    },
    mutate: (name: MutationName, body: unknown, fingerprint: string, options: MutationOptions = {}) => {
      const path = V1_MUTATIONS[name];
      const { requestId, preflight, next, isHeard } = options;
      const mutation = { path, body, fingerprint, context: requestContext.capture(), next, isHeard };
      return enqueue(mutation, async () => {
        const { accountId } = mutation.context;
        if (requestId && journal.findPending(path, fingerprint, accountId)?.requestId !== requestId) {
          return localFailure('REQUEST_ALREADY_RESOLVED', false);
        }
        if (!requestContext.isCurrent(mutation.context)) return accountOrSaveChangedFailure();
        return preflight?.() ?? mutateInTurn(mutation);
      });
    },
    claimCompetitiveContract: (contractId: string, body: unknown, fingerprint: string) =>
      changeContract(contractId, 'claim', body, fingerprint),
    startCompetitiveContract: (contractId: string, fingerprint: string) => changeContract(contractId, 'start', {}, fingerprint),
    abandonCompetitiveContract: (contractId: string, fingerprint: string) =>
      changeContract(contractId, 'abandon', {}, fingerprint),
  };

  return {
    // `validateMutation` has checked the fields of a reply that are used. For the rest, the types are trusted.
    ...(caller as V1Caller),
    isUnderWay: (requestId) => underWay.has(requestId),
    hasProjectionFailure: () => failedProjection !== null,
    clearProjectionFailure: () => {
      failedProjection = null;
    },
  };
};

const withQuery = (path: string, query: Readonly<Record<string, string | undefined>>): string => {
  const given = new URLSearchParams();
  for (const [name, value] of Object.entries(query)) if (value !== undefined) given.append(name, value);
  return given.size > 0 ? `${path}?${given}` : path;
};
