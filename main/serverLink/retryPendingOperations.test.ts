import { expect, test, vi } from 'vitest';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { createManualClock } from '../testClock.ts';
import { classifySettlementFailure } from './durableOperations.ts';
import type { OperationType } from './pendingQueue.ts';
import { createOperationRetrier, createRetrySchedule, type RetrySenders, type RetryServices } from './retryPendingOperations.ts';
import { castPartialRetrySenders, createTestGameServerClient } from './testGameServerClient.ts';

const done: V1Result = { ok: true, data: { paid: 5 }, replayed: false };
const failed = (code: string, status: number, retryable: boolean): V1Result => ({ ok: false, code, status, retryable });
const lost = failed('NETWORK_ERROR', 0, true);
const refused = failed('CONFLICT', 409, false);

test.each([
  ['NETWORK_ERROR', 0, false, 'transient'],
  ['USER_NOT_FOUND', 503, false, 'transient'],
  ['UNAUTHORIZED', 401, true, 'auth'],
  ['USER_NOT_FOUND', 404, true, 'auth'],
  ['CONFLICT', 409, true, 'transient'],
  ['CONFLICT', 409, false, 'permanent'],
  ['REQUEST_CONTEXT_CHANGED', 0, true, 'transient'],
] as const)('a failed request with the code %s, the status %i and retryable=%s counts as %s', (code, status, retryable, kind) => {
  expect(classifySettlementFailure({ code, status, retryable })).toBe(kind);
});

/** Creates a game server client whose queue holds one operation of each given type. Each operation has its type as its id. */
const createQueue = (...types: OperationType[]) => {
  const counts: number[] = [];
  const server = createTestGameServerClient({ onPendingSettlementCount: (count) => counts.push(count) });
  const { pendingQueue } = server;
  const enqueue = (type: OperationType, accountId = 'account:7') =>
    pendingQueue.enqueue({ id: type, type, accountId, payload: null });
  for (const type of types) enqueue(type);
  return {
    ...server,
    counts,
    enqueue,
    queued: () => pendingQueue.all().map(({ id }) => id),
    settle: (send: () => Promise<V1Result>, finalize?: () => void) =>
      server.runDurableGameplayMutation({
        operationId: 'PLAYER_FLIGHT_SETTLEMENT',
        type: 'PLAYER_FLIGHT_SETTLEMENT',
        accountId: 'account:7',
        payload: { flight: 1 },
        send,
        finalize,
        localFailureCode: 'LOCAL_FAILURE',
      }),
  };
};

test("a successful operation leaves the queue only after the server's answer has been written into the save", async () => {
  const { settle, pendingQueue, queued, counts, requestContext, signIn } = createQueue();
  const stored = () => pendingQueue.find('PLAYER_FLIGHT_SETTLEMENT');
  expect(await settle(async () => lost)).toBe(lost);
  expect(stored()).toMatchObject({ attempts: 1, lastFailure: { classification: 'transient', code: 'NETWORK_ERROR' } });

  const fail = () => {
    throw new Error('FULL');
  };
  const localFailure = { ok: false, status: 0, code: 'LOCAL_FAILURE', message: 'FULL', retryable: true };
  expect(await settle(async () => done, fail)).toMatchObject(localFailure);
  expect(stored()).toMatchObject({ attempts: 2, payload: { flight: 1 } });

  const finalize = vi.fn();
  const late = requestContext.run(() =>
    settle(async () => {
      signIn('account:8');
      return done;
    }, finalize),
  );
  expect(await late).toMatchObject({ code: 'REQUEST_CONTEXT_CHANGED' });
  expect(finalize).not.toHaveBeenCalled();
  expect(queued()).toHaveLength(1);

  signIn('account:7');
  expect(await settle(async () => done, finalize)).toBe(done);
  expect(finalize).toHaveBeenCalledWith({ flight: 1 }, { paid: 5 });
  expect(queued()).toEqual([]);
  expect(counts).toEqual([1, 1, 0, 0]);

  expect(await settle(async () => refused)).toBe(refused);
  expect(queued()).toEqual([]);
});

const createRetry = (
  server: ReturnType<typeof createQueue>,
  { retrySenders, ...given }: Partial<Omit<RetryServices, 'retrySenders'>> & { readonly retrySenders?: Partial<RetrySenders> },
) =>
  createOperationRetrier({
    ...server.services,
    ...server,
    getGameStateDb: () => server.gameState,
    notifyEmailAdded: () => undefined,
    pushToWindow: () => undefined,
    mendSave: async () => undefined,
    retryJournal: async () => undefined,
    authorityStatus: () => ({ phase: 'READY' }),
    retrySenders: castPartialRetrySenders(retrySenders ?? {}),
    ...given,
  });

test('queued operations are sent again in their original order, but only while their account is signed in', async () => {
  const server = createQueue('MISSION_CRASH', 'MAINTENANCE_START', 'MAINTENANCE_CANCEL');
  server.enqueue('MISSION_ACCEPTANCE', 'account:8');
  const sent: string[] = [];
  const send = async ({ id }: { id: string }) => {
    sent.push(id);
    if (id === 'MISSION_CRASH') throw new Error('PENDING_UUID_MISMATCH');
    return lost;
  };
  const retrySenders = { MISSION_CRASH: send, MAINTENANCE_CANCEL: send, MISSION_ACCEPTANCE: send };
  let phase: 'SYNC_ERROR' | 'READY' = 'SYNC_ERROR';
  const retry = createRetry(server, { retrySenders, authorityStatus: () => ({ phase }) });
  await retry();
  expect(sent).toEqual([]);

  phase = 'READY';
  await retry();
  expect(sent).toEqual(['MISSION_CRASH', 'MAINTENANCE_CANCEL']);

  server.signIn('account:8');
  await retry();
  expect(sent).toEqual(['MISSION_CRASH', 'MAINTENANCE_CANCEL', 'MISSION_ACCEPTANCE']);
  expect(server.queued()).toHaveLength(4);
});

test('an operation that is answered while others are being repeated is not sent again', async () => {
  const server = createQueue('MISSION_CRASH', 'USED_MARKET_PURCHASE');
  const buy = vi.fn(async () => done);
  const answerBoth = async () => {
    server.pendingQueue.remove('USED_MARKET_PURCHASE');
    return done;
  };
  await createRetry(server, { retrySenders: { MISSION_CRASH: answerBoth, USED_MARKET_PURCHASE: buy } })();
  expect(buy).not.toHaveBeenCalled();
});

test("an operation is sent only once, even if the player's click and two automatic repetitions ask for it at the same time", async () => {
  const server = createQueue('RATING_CHECKRIDE_GRANT', 'PLAYER_FLIGHT_SETTLEMENT');
  const asked: ((answer: V1Result) => void)[] = [];
  const ask = () => new Promise<V1Result>((resolve) => asked.push(resolve));
  const grant = async () => {
    const result = await ask();
    server.pendingQueue.remove('RATING_CHECKRIDE_GRANT', 'permanent');
    return result;
  };
  const retrySenders = { RATING_CHECKRIDE_GRANT: grant, PLAYER_FLIGHT_SETTLEMENT: () => server.settle(ask) };
  const retry = createRetry(server, { retrySenders });
  const work = [server.settle(ask), retry(), retry()];
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  for (const answer of asked) answer(refused);
  await Promise.all(work);
  expect(asked).toHaveLength(2);
  expect(server.read('SELECT from_name FROM emails')).toEqual([{ from_name: '항공청' }]);
});

test.each([
  ['PLAYER_FLIGHT_SETTLEMENT', 'en', 'Flight Settlement Failed'],
  ['RATING_CHECKRIDE_GRANT', 'ja', 'レーティング試験結果の反映失敗'],
  ['MISSION_CRASH', 'en', undefined],
] as const)(
  'if the server finally refuses the queued operation %s, a player with the language "%s" gets a mail with the subject: %s',
  async (type, language, subject) => {
    const server = createQueue(type);
    server.gameState.prepare('INSERT INTO user_status (id, language) VALUES (1, ?)').run(language);
    const notifyEmailAdded = vi.fn();
    const send = async () => {
      server.pendingQueue.remove(type, 'permanent', 'CONFLICT');
      return refused;
    };
    await createRetry(server, { retrySenders: { [type]: send }, notifyEmailAdded })();
    const mails = server.gameState.prepare('SELECT subject, body FROM emails').all();
    expect(mails).toEqual(subject ? [{ subject, body: expect.stringContaining('CONFLICT') }] : []);
    expect(notifyEmailAdded).toHaveBeenCalledTimes(mails.length);
  },
);

test("an operation whose type this version doesn't know stays in the queue", async () => {
  const server = createQueue('MISSION_CRASH', 'MISSION_FROM_TOMORROW' as OperationType);
  await createRetry(server, { retrySenders: { MISSION_CRASH: async () => done } })();
  expect(server.queued()).toContain('MISSION_FROM_TOMORROW');
  expect(server.gameServer.handlers['v1:pending-settlements-count']()).toBe(1);
});

test('unanswered operations are sent again every 30 s, and at once when the server can be reached again', async () => {
  const clock = createManualClock();
  const retry = vi.fn(async () => undefined);
  const { start, stop, onServerAvailability } = createRetrySchedule(clock);
  onServerAvailability({ status: 'online' });
  expect(retry).not.toHaveBeenCalled();
  start(retry);
  await clock.advance(61_000);
  expect(retry).toHaveBeenCalledTimes(2);
  onServerAvailability({ status: 'offline' });
  await clock.advance(2000 + 5000 + 10_000 + 30_000);
  expect(retry).toHaveBeenCalledTimes(6);
  onServerAvailability({ status: 'online' });
  expect(retry).toHaveBeenCalledTimes(7);
  stop();
  await clock.advance(60_000);
  expect(retry).toHaveBeenCalledTimes(7);
});

test('unanswered operations are sent at once when the server is back, even if the connection broke during the last attempt', async () => {
  const clock = createManualClock();
  const retry = vi.fn(async () => onServerAvailability({ status: 'offline' }));
  const { start, onServerAvailability } = createRetrySchedule(clock);
  start(retry);
  onServerAvailability({ status: 'online' });
  // The next attempt fails as well. Since the server counts as offline already, no change of its status is reported.
  retry.mockImplementation(async () => undefined);
  await clock.advance(2000);
  onServerAvailability({ status: 'online' });
  expect(retry).toHaveBeenCalledTimes(3);
});

test('operations that keep failing are repeated only after the usual pauses, even if the server answers other calls', async () => {
  const clock = createManualClock();
  let isFailing = true;
  const retry = vi.fn(async () => {
    // While operations keep failing, good answers to other calls make the server count as "online" again each time.
    if (!isFailing) return;
    onServerAvailability({ status: 'offline' });
    setImmediate(() => onServerAvailability({ status: 'online' }));
  });
  const { start, onServerAvailability } = createRetrySchedule(clock);
  start(retry);
  onServerAvailability({ status: 'online' });
  await clock.advance(2000 + 5000 + 10_000 + 30_000);
  expect(retry).toHaveBeenCalledTimes(5);

  isFailing = false;
  await clock.advance(30_000);
  onServerAvailability({ status: 'offline' });
  onServerAvailability({ status: 'online' });
  expect(retry).toHaveBeenCalledTimes(7);
});
