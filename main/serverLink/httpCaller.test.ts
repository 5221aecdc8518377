import http from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createManualClock } from '../testClock.ts';
import { createAccountNameAndLeaderboardHandlers } from './accountNameAndLeaderboardRequests.ts';
import { createHttpCaller, type HttpCallerServices } from './httpCaller.ts';

/** Answers all requests in place of the game server. Each test sets its own function. */
let answer: http.RequestListener = (_, response) => response.end();
let received: http.IncomingMessage[] = [];
const server = http.createServer((request, response) => {
  received.push(request);
  request.resume().on('end', () => answer(request, response));
});
await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
afterAll(() => server.closeAllConnections());
afterAll(() => server.close());
const workerBase = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

beforeEach(() => {
  received = [];
});

const createTransport = (given: Partial<HttpCallerServices> = {}) => {
  const clock = createManualClock();
  const requestContext = createRequestContext(() => 'account:7');
  const syncFailureReporter = { record: vi.fn(), headers: () => ({ 'X-WL-Sync-Failure': 's' }), acknowledge: vi.fn() };
  const requestFailureReporter = { record: vi.fn(), headers: () => ({ 'X-WL-Request-Failure': 'r' }), acknowledge: vi.fn() };
  const transport = createHttpCaller({
    workerBase,
    loadAuthData: () => ({ google_sub: 'g', account_id: 7 }),
    localDiagnostics: { record: () => undefined, events: () => [], cleanup: () => undefined },
    authorityStatus: () => ({ phase: 'AUTHORITY_SYNC_PENDING' }),
    onAuthorityReadFailed: () => undefined,
    requestContext,
    syncFailureReporter,
    requestFailureReporter,
    clock,
    ...given,
  });
  return { ...transport, clock, requestContext, syncFailureReporter, requestFailureReporter };
};

test('the caller gets every complete reply from the server with its headers, even if the status is an error', async () => {
  answer = (_, response) => response.writeHead(409, { 'X-Idempotent-Replay': '1' }).end('{"success":false}');
  const { workerPostJson, workerGetJson } = createTransport();
  expect(await workerPostJson('/v1/feedback', { content: 'é' }, { Authorization: 'Bearer t' })).toMatchObject({
    status: 409,
    data: { success: false },
    headers: { 'x-idempotent-replay': '1' },
  });
  const { headers } = received[0] ?? {};
  expect(headers).toMatchObject({ 'content-type': 'application/json', 'content-length': '16', authorization: 'Bearer t' });

  await workerGetJson('/v1/shop?icao=RKSI', { page: '2', after: null });
  expect(received[1]?.url).toBe('/v1/shop?icao=RKSI&page=2');
});

test.each([
  ['/v1/shop', '', null],
  ['/v1/shop', '<html>', null],
  ['/leaderboard', '', null],
  ['/leaderboard', '<html>', 'refused'],
])(
  'an HTML page in place of JSON is refused only on routes outside "/v1/" (route: %s, body: "%s", result: %s)',
  async (path, body, data) => {
    answer = (_, response) => response.end(body);
    const reply = createTransport().workerGetJson(path);
    if (data === 'refused') await expect(reply).rejects.toThrow(SyntaxError);
    else expect(await reply).toMatchObject({ status: 200, data });
  },
);

test('a reply from the server that never ends is cut off, and counts as a failure', async () => {
  const piece = Buffer.alloc(1024 * 1024, ' ');
  let left = 100;
  answer = (_, response) => {
    const send = (): void => {
      left -= 1;
      if (left === 0) response.end();
      else if (!response.destroyed) response.write(piece, () => setImmediate(send));
    };
    send();
  };
  await expect(createTransport().workerGetJson('/v1/shop')).rejects.toMatchObject({ code: 'ECONNRESET' });
});

const halfAReply: http.RequestListener = (request, response) => {
  response.writeHead(200, { 'Content-Length': 100 });
  response.write('{"success":true', () => request.socket.destroy());
};

test.each([
  ['cut before the reply', (request: http.IncomingMessage) => request.socket.destroy(), 0, 'socket hang up'],
  ['cut within the reply', halfAReply, 200, 'Worker response aborted'],
] as const)(
  'if the connection is cut, the request fails, and the failure is reported to the server later (connection %s)',
  async (_, cut, status, message) => {
    answer = cut;
    const { workerPostJson, requestFailureReporter, requestContext } = createTransport();
    await expect(workerPostJson('/v1/economy/loan/borrow', {})).rejects.toMatchObject({ code: 'ECONNRESET', message });
    const failure = { code: 'NETWORK_ERROR', operation: '/v1/economy/loan/borrow', method: 'POST', status };
    expect(requestFailureReporter.record).toHaveBeenCalledExactlyOnceWith(7, expect.objectContaining(failure));

    const late = workerPostJson('/v1/economy/loan/borrow', {});
    requestContext.invalidate();
    await expect(late).rejects.toThrow();
    expect(requestFailureReporter.record).toHaveBeenCalledTimes(1);
  },
);

test.each([
  ['GET', '/v1/state/sync?full=1', {}, 15],
  ['GET', '/v1/shop', {}, 60],
  ['POST', '/v1/feedback', {}, 60],
  ['POST', '/v1/account/reset-game', {}, 120],
  ['POST', '/v1/account/reset-game', { timeoutMs: 5000 }, 5],
] as const)('the request %s %s with the options %j waits up to %i s for the reply', async (method, path, options, seconds) => {
  const asked = new Promise<void>((resolve) => {
    answer = (_, response) => response.write('{', () => resolve());
  });
  const { workerGetJson, workerPostJson, clock } = createTransport();
  const reply = method === 'GET' ? workerGetJson(path) : workerPostJson(path, {}, {}, options);
  const ended = vi.fn();
  reply.catch(ended);
  await asked;
  await clock.advance(seconds * 1000 - 1);
  expect(ended).not.toHaveBeenCalled();
  await clock.advance(1);
  await expect(reply).rejects.toMatchObject({ code: 'ETIMEDOUT', message: 'Worker request timed out' });
});

test("only a failed request for the company's state is noted as the cause of a failed synchronisation", async () => {
  answer = (request) => request.socket.destroy();
  const onAuthorityReadFailed = vi.fn();
  const { workerGetJson } = createTransport({ onAuthorityReadFailed });
  await expect(workerGetJson('/v1/shop')).rejects.toThrow();
  expect(onAuthorityReadFailed).not.toHaveBeenCalled();
  await expect(workerGetJson('/v1/state/sync')).rejects.toThrow();
  expect(onAuthorityReadFailed).toHaveBeenCalledOnce();
});

test('reports of earlier failures are sent to the server only with calls under "/v1/"', async () => {
  answer = (_, response) => response.writeHead(200, { 'X-WL-Sync-Ack': 'a', 'X-WL-Request-Ack': 'b' }).end();
  const { workerPostJson, syncFailureReporter, requestFailureReporter, requestContext } = createTransport();
  await workerPostJson('/check-nickname', {});
  await workerPostJson('/v1/feedback', {});
  expect(received.map(({ headers }) => [headers['x-wl-sync-failure'], headers['x-wl-request-failure']])).toEqual([
    [undefined, undefined],
    ['s', 'r'],
  ]);
  expect(syncFailureReporter.acknowledge).toHaveBeenLastCalledWith(7, 'a');
  expect(requestFailureReporter.acknowledge).toHaveBeenLastCalledWith(7, 'b');

  requestFailureReporter.acknowledge.mockClear();
  const late = workerPostJson('/v1/feedback', {});
  requestContext.invalidate();
  await late;
  expect(requestFailureReporter.acknowledge).not.toHaveBeenCalled();
});

test('the page can use only a few old routes of the server directly', async () => {
  answer = (_, response) => response.end('{"available":true}');
  const handlers = createAccountNameAndLeaderboardHandlers({ ...createTransport(), currentSaveToken: () => 'secret' });
  expect(await handlers['worker:post-json']('/check-nickname', { nickname: 'Ada' })).toEqual({
    status: 200,
    data: { available: true },
  });
  await handlers['worker:post-json']('/set-nickname', {});
  expect(received.map(({ headers }) => headers.authorization)).toEqual([undefined, 'Bearer secret']);

  const forbidden = { status: 403, data: { success: false, reason: 'forbidden_path' } };
  for (const path of ['/v1/state/sync', '/leaderboard', '/check-nickname/../v1/feedback', ['/check-nickname']]) {
    expect(await handlers['worker:post-json'](path, {})).toEqual(forbidden);
  }
  expect(received).toHaveLength(2);
});
