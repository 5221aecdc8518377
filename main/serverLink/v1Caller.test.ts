import { expect, test, vi } from 'vitest';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createRequestJournal } from './requestJournal.ts';
import { createMemoryStorage } from './testMemoryStorage.ts';
import { createV1Caller, type V1CallerServices } from './v1Caller.ts';
import { type JsonReply, parseV1Response } from './v1RequestHeadersAndResponse.ts';

const reply = (status: number, data: unknown, headers = {}): JsonReply => ({ status, data, headers });
const success = reply(200, { success: true, data: { loan: 1 } });
const refusal = (status: number, error: object) => reply(status, { success: false, error });
const outage = refusal(503, { code: 'UNAVAILABLE' });

test.each([
  [success, { ok: true, data: { loan: 1 }, replayed: false }],
  [reply(200, { success: true, data: 0 }, { 'x-idempotent-replay': '1' }), { ok: true, data: 0, replayed: true }],
  [reply(200, { success: true, data: null }), { ok: false, status: 200, code: 'MALFORMED_RESPONSE', retryable: true }],
  [reply(502, null), { ok: false, status: 502, code: 'MALFORMED_RESPONSE', retryable: true }],
  [refusal(400, { message: 'no code' }), { ok: false, status: 400, code: 'MALFORMED_RESPONSE', retryable: true }],
  [
    refusal(400, { code: 'CONFLICT', message: 'm' }),
    { ok: false, status: 400, code: 'CONFLICT', message: 'm', retryable: false },
  ],
  [refusal(409, { code: 'CONFLICT', retryable: true }), { ok: false, status: 409, code: 'CONFLICT', retryable: true }],
  [refusal(401, { code: 'UNAUTHORIZED' }), { ok: false, status: 401, code: 'UNAUTHORIZED', retryable: true }],
  [refusal(426, { code: 'UNSUPPORTED_CLIENT' }), { ok: false, status: 426, code: 'UNSUPPORTED_CLIENT', retryable: true }],
  [refusal(404, { code: 'USER_NOT_FOUND' }), { ok: false, status: 404, code: 'USER_NOT_FOUND', retryable: true }],
  [outage, { ok: false, status: 503, code: 'UNAVAILABLE', retryable: true }],
])("the server's reply %j is read as the result %j", (given, result) => {
  expect(parseV1Response(given)).toEqual(result);
});

/** Creates a caller whose requests are answered by `answer`. */
const createCaller = (answer: () => JsonReply | Promise<JsonReply>, given: Partial<V1CallerServices> = {}) => {
  const account = { id: 'account:7' };
  const requestContext = createRequestContext(() => account.id);
  let ids = 0;
  const uuid = () => {
    ids += 1;
    return `id-${ids}`;
  };
  const journal = createRequestJournal({ storage: createMemoryStorage(), uuid, now: () => '' });
  const sent: string[] = [];
  const caller = createV1Caller({
    transport: {
      get: async (path) => {
        sent.push(path);
        return answer();
      },
      post: async (path, body, headers) => {
        // The request must be in the journal before it is sent.
        expect(journal.pending().map(({ requestId }) => requestId)).toContain(headers['X-Request-Id']);
        sent.push(`${headers['X-Request-Id']} ${path} ${JSON.stringify(body)}`);
        return answer();
      },
    },
    journal,
    requestContext,
    getSaveToken: () => 'token',
    getClientVersion: () => '1.0.0',
    beginMutation: (path, fingerprint, { accountId }) => journal.begin(path, fingerprint, { accountId }),
    validateMutation: () => undefined,
    applyMutation: () => undefined,
    onMutationSuccess: () => undefined,
    onQuerySuccess: () => undefined,
    onMaintenance: () => undefined,
    deferAcknowledgement: () => false,
    ...given,
  });
  const borrow = (amount: number, requestId?: string) =>
    caller.mutate('loanBorrow', { amount }, `borrow:${amount}`, { requestId });
  return { ...caller, account, requestContext, journal, sent, borrow };
};

test.each([
  ['a reply is lost', { ok: false, code: 'NETWORK_ERROR', status: 0 }, () => Promise.reject(new Error('cut')), {}],
  ['the server is down', { ok: false, code: 'UNAVAILABLE' }, () => outage, {}],
  [
    'a reply lacks something',
    { ok: false, code: 'MALFORMED_RESPONSE', status: 0, message: 'Error: LACKS' },
    () => success,
    {
      validateMutation: () => {
        throw new Error('LACKS');
      },
    },
  ],
  [
    'the save can not be written',
    { ok: false, code: 'LOCAL_PROJECTION_FAILED', status: 0, message: 'Error: FULL' },
    () => success,
    {
      applyMutation: () => {
        throw new Error('FULL');
      },
    },
  ],
])('a wish that is repeated after a failure keeps its request id (failure: %s)', async (_, result, answer, services) => {
  const { borrow, journal, sent } = createCaller(answer, services);
  expect(await borrow(5)).toMatchObject({ ...result, retryable: true, requestId: 'id-1' });
  expect(journal.pending()).toHaveLength(1);
  await borrow(5);
  expect(sent[1]).toBe(sent[0]);
});

test("a request leaves the journal after it was accepted or finally refused, even if its ledger entry can't be written", async () => {
  const refused = createCaller(() => refusal(409, { code: 'CONFLICT' }));
  await refused.borrow(5);
  expect(refused.journal.pending()).toEqual([]);

  const fail = () => {
    throw new Error('LEDGER');
  };
  const succeeded = createCaller(() => success, { onMutationSuccess: fail, onMaintenance: fail });
  expect(await succeeded.borrow(5)).toMatchObject({ ok: true, requestId: 'id-1' });
  expect(succeeded.journal.pending()).toEqual([]);

  const deferred = createCaller(() => success, { deferAcknowledgement: (path) => path.includes('loan') });
  await deferred.borrow(5);
  expect(deferred.journal.pending()).toHaveLength(1);
});

test('the code that writes an answer into the save is told whether the server has only repeated the answer', async () => {
  const applyMutation = vi.fn();
  const repeated = reply(200, { success: true, data: { loan: 1 } }, { 'x-idempotent-replay': '1' });
  await createCaller(() => repeated, { applyMutation }).borrow(5);
  expect(applyMutation).toHaveBeenCalledWith('/v1/economy/loan/borrow', { amount: 5 }, { loan: 1 }, 'id-1');
});

test('requests that change something are sent one after another, but requests that only read are sent at once', async () => {
  const waiting: ((answer: JsonReply) => void)[] = [];
  const { borrow, get, sent } = createCaller(() => new Promise((resolve) => waiting.push(resolve)));
  const results = [borrow(1), borrow(2), get('shopState', { icao: 'RKSI' })];
  await vi.waitFor(() => expect(sent).toEqual(['/v1/shop?icao=RKSI', 'id-1 /v1/economy/loan/borrow {"amount":1}']));
  for (const answer of waiting.splice(0)) answer(outage);
  await vi.waitFor(() => expect(sent).toHaveLength(3));
  for (const answer of waiting) answer(success);
  expect((await Promise.all(results)).map(({ ok }) => ok)).toEqual([false, true, false]);
});

test("if a server reply can't be saved, later changes are refused until it is saved, unless they replace the whole save", async () => {
  let isFull = true;
  const applyMutation = () => {
    if (isFull) throw new Error('FULL');
    return undefined;
  };
  const { borrow, mutate, sent, hasProjectionFailure, clearProjectionFailure } = createCaller(() => success, { applyMutation });
  const pending = { ok: false, code: 'LOCAL_PROJECTION_PENDING', retryable: true };
  await borrow(1);
  expect(await borrow(2)).toEqual({ ...pending, status: 0 });
  expect(hasProjectionFailure()).toBe(true);

  isFull = false;
  expect(await mutate('resetGame', {}, 'reset-game')).toMatchObject({ ok: true });
  expect(await borrow(2)).toMatchObject(pending);
  expect(await borrow(1)).toMatchObject({ ok: true, requestId: 'id-1' });
  expect(await borrow(2)).toMatchObject({ ok: true });
  expect(sent).toHaveLength(4);

  isFull = true;
  await borrow(3);
  clearProjectionFailure();
  expect(hasProjectionFailure()).toBe(false);
});

test('an answer that arrives after a change of account is ignored', async () => {
  const applyMutation = vi.fn();
  const onMaintenance = vi.fn();
  const caller = createCaller(
    () => {
      caller.account.id = 'account:8';
      return reply(200, { success: true, data: { loan: 1 }, maintenance: {} });
    },
    { applyMutation, onMaintenance },
  );
  const changed = { ok: false, code: 'REQUEST_CONTEXT_CHANGED', retryable: true };
  expect(await caller.borrow(5)).toEqual({ ...changed, status: 0, requestId: 'id-1' });
  expect(applyMutation).not.toHaveBeenCalled();
  expect(onMaintenance).not.toHaveBeenCalled();
  expect(caller.journal.pending()).toMatchObject([{ accountId: 'account:7' }]);

  // Here the account changes after the player's click, but before the request is sent.
  const { requestContext, borrow, sent } = createCaller(() => success);
  const late = requestContext.run(() => borrow(5));
  requestContext.invalidate();
  expect(await late).toMatchObject(changed);
  expect(sent).toEqual([]);
});

test("a request can be repeated only while the server hasn't answered it", async () => {
  const { borrow, mutate, sent } = createCaller(() => outage);
  expect(await borrow(5, 'id-1')).toMatchObject({ code: 'REQUEST_ALREADY_RESOLVED', retryable: false });
  await borrow(5);
  expect(await borrow(5, 'id-1')).toMatchObject({ code: 'UNAVAILABLE' });
  const refused = { ok: false, status: 409, code: 'NAME_CHANGE_PENDING', retryable: false } as const;
  expect(await mutate('loanBorrow', { amount: 5 }, 'borrow:5', { preflight: () => refused })).toBe(refused);
  expect(sent).toHaveLength(2);
});

test("a contract's id must be a UUID, so that nothing else can get into the request's path", async () => {
  const { startCompetitiveContract, sent } = createCaller(() => success);
  const id = '0A1B2C3D-0000-4000-8000-00000000000F';
  expect(await startCompetitiveContract(id, 'start')).toMatchObject({ ok: true });
  expect(sent).toEqual([`id-1 /v1/competitive-contracts/${id}/start {}`]);
  expect(await startCompetitiveContract(`${id}/../x`, 'start')).toMatchObject({ code: 'INVALID_CONTRACT_ID', retryable: false });
});

test('the notice of a planned shutdown is read even if the server has refused the request', async () => {
  const onMaintenance = vi.fn();
  const { get } = createCaller(() => reply(503, { success: false, maintenance: { revision: 1 } }), { onMaintenance });
  await get('statePing');
  expect(onMaintenance).toHaveBeenCalledWith({ revision: 1 });
});
