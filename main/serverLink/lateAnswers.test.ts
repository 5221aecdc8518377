import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { reserveLeaseConfirmation } from './requestIdOfWish.ts';
import { createTestGameServerClient } from './testGameServerClient.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.calm({}));
const BORROW = '/v1/economy/loan/borrow';

const openCompany = async () => {
  const { token, foundCompany, call } = createTestPlayer(gameServer, randomUUID());
  await foundCompany();
  const onLateAnswer = vi.fn();
  const server = createTestGameServerClient({ workerBase: gameServer.address, currentSaveToken: () => token, onLateAnswer });
  return {
    ...server,
    call,
    onLateAnswer,
    borrow: (amount: number) => server.v1Caller.mutate('loanBorrow', { amount }, `borrow:${amount}`),
    loan: async () => (await call('GET /v1/state/sync', {})).economy?.loan_amount,
  };
};
const lost = { ok: false, code: 'NETWORK_ERROR', retryable: true };

test('if the answer to a loan got lost, a second click gets the answer to the first loan, and takes no second loan', async () => {
  const { borrow, loan, collectLateAnswers, onLateAnswer, requestJournal } = await openCompany();
  expect(await gameServer.loseAnswers(BORROW, () => borrow(1000))).toMatchObject(lost);
  switches.delay({ path: BORROW, ms: 50 });
  const collected = collectLateAnswers();
  expect(await borrow(1000)).toMatchObject({ ok: true, replayed: true });
  await collected;
  expect(onLateAnswer).not.toHaveBeenCalled();
  expect(await loan()).toBe(1000);
  // The answer has arrived by now, so each further click takes a new loan, even while an earlier request is under way.
  switches.delay({ path: BORROW, ms: 100 });
  const next = borrow(1000);
  await vi.waitFor(() => expect(requestJournal.pending()).toHaveLength(1));
  expect(await borrow(1000)).toMatchObject({ ok: true, replayed: false });
  expect(await next).toMatchObject({ ok: true, replayed: false });
  expect(await loan()).toBe(3000);
});

test("a loan whose answer got lost doesn't delay other calls, and every call is booked once", async () => {
  const { services, borrow, loan, onLateAnswer, v1Caller } = await openCompany();
  // In this test, the pause before another attempt never ends. So the first request is repeated only because the player wants
  // something else.
  const after = vi.spyOn(services.clock, 'after').mockImplementation(() => () => undefined);
  switches.drop({ path: BORROW, count: 2 });
  const borrowed = borrow(1000);
  await vi.waitFor(() => expect(after).toHaveBeenCalledWith(500, expect.anything()));
  expect(await borrow(2000)).toMatchObject({ ok: true });
  expect(await v1Caller.mutate('loanRepay', { amount: 400 }, 'repay:400')).toMatchObject({ ok: true });
  expect(await borrowed).toMatchObject({ ok: true, replayed: true });
  expect(onLateAnswer).not.toHaveBeenCalled();
  expect(await loan()).toBe(2600);
});

test('if the first attempt takes too long, the player is told that there is no answer, instead of waiting for a second attempt', async () => {
  const { services, borrow } = await openCompany();
  let now = 0;
  vi.spyOn(services.clock, 'monotonicNow').mockImplementation(() => {
    now += 6000;
    return now;
  });
  switches.drop({ path: BORROW });
  expect(await borrow(1000)).toMatchObject(lost);
});

test('when a wish is answered late, the page is told exactly once whether the server has done or refused it', async () => {
  const { borrow, collectLateAnswers, onLateAnswer, requestJournal } = await openCompany();
  // There are three refusals, because the first wish is sent again before the second one.
  switches.refuse({ path: BORROW, status: 503, code: 'BUSY', retryable: true, count: 3 });
  for (const amount of [1000, 2000]) expect(await borrow(amount)).toMatchObject({ ok: false, retryable: true });
  switches.refuse({ path: BORROW, inner_code: 'LOAN_LIMIT' });
  await collectLateAnswers();
  await collectLateAnswers();
  const about = (amount: number) => ({ call: `POST ${BORROW}`, wish: `borrow:${amount}`, request: { amount } });
  expect(onLateAnswer.mock.calls.map(([answer]) => answer)).toMatchObject([
    { ...about(1000), refusal: 'LOAN_LIMIT' },
    { ...about(2000), data: { loan: { amount: 2000 } } },
  ]);
  expect(requestJournal.pending()).toEqual([]);
});

test('a page that is still loading would miss a late answer, and gets it only when it is ready', async () => {
  const { borrow, collectLateAnswers, onLateAnswer, onPageLoading, onPageReady } = await openCompany();
  await gameServer.loseAnswers(BORROW, () => borrow(1000));
  onPageLoading();
  await collectLateAnswers();
  expect(onLateAnswer).not.toHaveBeenCalled();
  onPageReady();
  await collectLateAnswers();
  expect(onLateAnswer).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ wish: 'borrow:1000' }));
});

test('a journey that the server has temporarily refused is dropped when the player chooses another destination', async () => {
  const { v1Caller, collectLateAnswers, onLateAnswer, requestJournal } = await openCompany();
  const travel = (to_icao: string) =>
    v1Caller.mutate('travel', { from_icao: 'RKSI', to_icao, aircraft_instance_id: null }, `travel:RKSI:${to_icao}:`);
  switches.refuse({ path: '/v1/operations/travel', status: 503, code: 'BUSY', retryable: true, count: 2 });
  expect(await travel('RKPC')).toMatchObject({ ok: false, retryable: true });
  expect(await travel('RKSS')).toMatchObject({ ok: true, data: { travel: { to_icao: 'RKSS' } } });
  await collectLateAnswers();
  expect(onLateAnswer).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ wish: 'travel:RKSI:RKPC:', refusal: 'BUSY' }));
  expect(requestJournal.pending()).toEqual([]);
});

test('a journey that the server might have booked is not reported as refused, even if a later attempt is temporarily refused', async () => {
  const { services, v1Caller, collectLateAnswers, onLateAnswer } = await openCompany();
  const path = '/v1/operations/travel';
  const travel = (to_icao: string) =>
    v1Caller.mutate('travel', { from_icao: null, to_icao, aircraft_instance_id: null }, `travel::${to_icao}:`);
  vi.spyOn(services.clock, 'after').mockImplementation((ms, end) => {
    if (ms !== 500) return () => undefined;
    switches.refuse({ path, status: 503, code: 'BUSY', retryable: true, count: 2 });
    end();
    return () => undefined;
  });
  switches.drop({ path });
  expect(await travel('RKPC')).toMatchObject({ ok: false, code: 'BUSY' });
  expect(await travel('RKSS')).toMatchObject({ ok: true });
  await collectLateAnswers();
  const made = { wish: 'travel::RKPC:', data: expect.anything() };
  expect(onLateAnswer).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(made));
});

test('if an unanswered journey is requested again with a seat in another aircraft, the player gets the new seat', async () => {
  const { v1Caller } = await openCompany();
  const travelTo = (aircraft: string) => {
    const journey = { from_icao: null, to_icao: 'RKPC', aircraft_instance_id: null };
    return v1Caller.mutate('travel', journey, 'travel::RKPC:', { next: { kind: 'TAKE_SEAT', aircraft } });
  };
  expect(await gameServer.loseAnswers('/v1/operations/travel', () => travelTo('a1'))).toMatchObject(lost);
  expect(await travelTo('a2')).toMatchObject({ ok: true, replayed: true, next: { aircraft: 'a2' } });
});

test('when two journeys get no answer at first, the player ends up at the destination of the second one', async () => {
  const { services, v1Caller, collectLateAnswers, call } = await openCompany();
  const pauses: (() => void)[] = [];
  vi.spyOn(services.clock, 'after').mockImplementation((ms, end) => {
    if (ms === 500) pauses.unshift(end);
    return () => undefined;
  });
  const travel = (to_icao: string) =>
    v1Caller.mutate('travel', { from_icao: null, to_icao, aircraft_instance_id: null }, `travel::${to_icao}:`);
  switches.offline({ on: true });
  const first = travel('RKPC');
  await vi.waitFor(() => expect(pauses).toHaveLength(1));
  const second = travel('RKSS');
  // Waits until the first journey has been sent twice, and the second one once.
  await Promise.race([second, vi.waitFor(() => expect(pauses).toHaveLength(3))]);
  switches.calm({});
  for (const end of pauses) {
    end();
    await wait(50);
  }
  await Promise.all([first, second]);
  await collectLateAnswers();
  expect((await call('GET /v1/state/sync', {})).company?.current_airport_icao).toBe('RKSS');
});

test('a request that never left the computer is not sent later, unless it is for the pay of a flight', async () => {
  // No server listens at the address that `createTestGameServerClient` uses, so these requests never leave the computer.
  const { v1Caller, requestJournal, pendingQueue } = createTestGameServerClient();
  const notBooked = { ok: false, code: 'NETWORK_ERROR', retryable: false };
  expect(await v1Caller.mutate('loanBorrow', { amount: 1 }, 'borrow:1')).toMatchObject(notBooked);
  const move = { aircraft_instance_id: 'a1', to_icao: 'RKPC', kind: 'FERRY' } as const;
  expect(await v1Caller.mutate('relocateAircraft', move, 'relocate:a1:RKPC:FERRY')).toMatchObject(notBooked);
  expect(requestJournal.pending()).toEqual([]);

  // This request has been in the journal before, so the server may have booked it. It stays in the journal.
  const { requestId: sent } = requestJournal.begin(BORROW, 'borrow:2', { accountId: 'account:7' }, { body: { amount: 2 } });
  expect(await v1Caller.mutate('loanBorrow', { amount: 2 }, 'borrow:2')).toMatchObject(lost);
  expect(requestJournal.pending()).toMatchObject([{ requestId: sent }]);
  requestJournal.complete(sent);

  // As long as the lease dialog stays open, each click in it confirms the same lease.
  const reserve = () => reserveLeaseConfirmation(requestJournal, 'account:7', 'SP001', 'RKSI', 'HL1001');
  const { requestId } = reserve();
  const lease = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL1001' };
  const sign = () => v1Caller.mutate('leaseAircraft', lease, 'lease:SP001:RKSI:HL1001', { requestId });
  expect(await sign()).toMatchObject(notBooked);
  expect(await sign()).toMatchObject(notBooked);
  expect(reserve().requestId).toBe(requestId);

  // A request for the pay of a flight stays in the queue even if it never left the computer.
  pendingQueue.enqueue({ id: 'complete:1', type: 'PLAYER_FLIGHT_SETTLEMENT', accountId: 'account:7', payload: {} });
  expect(await v1Caller.mutate('missionComplete', { offer_token: 'o1' }, 'complete:1')).toMatchObject(lost);
  expect(pendingQueue.has('complete:1')).toBe(true);
});
