import { expect, test, vi } from 'vitest';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { AcceptancePayload, AcceptanceReply } from './missionAcceptance.ts';
import { createTestGameServerClient } from './testGameServerClient.ts';

const payload: AcceptancePayload = {
  offer_token: 'offer',
  fuel_item_id: null,
  xp_item_id: null,
  mission_id: 'm1',
  mission_json: '{"id":"m1"}',
  progress_json: '{}',
};
const withFuel = { ...payload, fuel_item_id: 'I1' };
const leased = { ...payload, leased_aircraft_instance_id: 'a1' };

const answered = (data: object): V1Result<AcceptanceReply> => ({ ok: true, data, replayed: false });
const receipt = (aircraft_instance_id: string) => answered({ bound: true, acceptance: { aircraft_instance_id } });
const failed = (code: string, retryable: boolean): V1Result<AcceptanceReply> => ({ ok: false, status: 409, code, retryable });
const fail = (code: string) => () => {
  throw new Error(code);
};
const store = () => undefined;

test.each<[string, AcceptancePayload, V1Result<AcceptanceReply> | null, () => void, object, string | null]>([
  ['nothing from the server', payload, null, store, { state: 'ACCEPTED', missionJson: '{"id":"m1"}' }, null],
  ['nothing, during another mission', payload, null, fail('ACTIVE_MISSION_EXISTS'), { code: 'ACTIVE_MISSION_EXISTS' }, null],
  ['nothing, but its check ride has ended', payload, null, fail('CHECK_RIDE_CHANGED'), { code: 'CHECK_RIDE_CHANGED' }, null],
  ['fuel', withFuel, answered({ offer_id: 'o1' }), store, { state: 'ACCEPTED' }, null],
  [
    'fuel, during another mission',
    withFuel,
    answered({ offer_id: 'o1' }),
    fail('ACTIVE_MISSION_EXISTS'),
    { state: 'PENDING' },
    'LOCAL_ACTIVE_MISSION_APPLY_FAILED',
  ],
  ['fuel not in stock', withFuel, failed('ITEM_NOT_OWNED', false), store, { state: 'FAILED', code: 'ITEM_NOT_OWNED' }, null],
  ['fuel, without a network', withFuel, failed('NETWORK_ERROR', true), store, { state: 'PENDING' }, 'NETWORK_ERROR'],
  [
    'a leased aircraft',
    leased,
    receipt('a1'),
    store,
    { state: 'ACCEPTED', missionJson: expect.stringContaining('leaseAcceptance') },
    null,
  ],
  ['a leased aircraft, but another one is reserved', leased, receipt('a2'), store, { state: 'PENDING' }, 'LEASE_RECEIPT_MISSING'],
  [
    'a leased aircraft, but has already ended',
    leased,
    answered({ bound: false, terminal: 'COLLECTED' }),
    store,
    { code: 'MISSION_ENDED' },
    null,
  ],
])(
  'the acceptance of a mission stays in the queue only until it has succeeded or finally failed (the mission needs %s)',
  async (_, given, result, persist, state, failure) => {
    const { runDurableMissionAcceptance, pendingQueue } = createTestGameServerClient();
    const consume = () => result && Promise.resolve(result);
    const acceptance = { operationId: 'accept:1', accountId: 'account:7', payload: given, consume, persist };
    expect(await runDurableMissionAcceptance(acceptance)).toMatchObject({ acceptanceId: 'accept:1', missionId: 'm1', ...state });
    expect(pendingQueue.all().map(({ lastFailure }) => lastFailure?.code)).toEqual(failure ? [failure] : []);
  },
);

test('when the player accepts the same offer again, the program repeats the first request unchanged', async () => {
  const { runDurableMissionAcceptance, pendingQueue } = createTestGameServerClient();
  const persist = vi.fn();
  const accept = (given: AcceptancePayload, result: () => V1Result<AcceptanceReply>) =>
    runDurableMissionAcceptance({
      operationId: 'accept:1',
      accountId: 'account:7',
      payload: given,
      consume: async () => result(),
      persist,
    });
  await accept(leased, () => failed('NETWORK_ERROR', true));
  expect(pendingQueue.all()).toMatchObject([{ mutationBody: { aircraft_instance_id: 'a1', acceptance: true } }]);
  const end = () => {
    pendingQueue.remove('accept:1', 'permanent', 'MISSION_ENDED');
    return receipt('a1');
  };
  expect(await accept({ ...leased, mission_id: 'm2' }, end)).toMatchObject({ code: 'MISSION_ENDED', missionId: 'm1' });
  expect(persist).not.toHaveBeenCalled();
});

test('when a check ride has ended, the queued request to accept it is deleted', () => {
  const told = vi.fn();
  const { pendingQueue, gameState, discardEndedCheckRideAcceptances } = createTestGameServerClient({
    onMissionAcceptanceState: told,
  });
  const enqueue = (id: string, mission: object, offer_token = id) => {
    const ride = { ...payload, offer_token, mission_json: JSON.stringify({ token: id, ...mission }) };
    pendingQueue.enqueue({ id, type: 'MISSION_ACCEPTANCE', accountId: 'account:7', payload: ride });
  };
  enqueue('current', { isCheckRide: true });
  enqueue('ended', { isCheckRide: true });
  enqueue('ordinary', {});
  const status = JSON.stringify({ status: 'ACTIVE', mission: { offerToken: 'current' } });
  gameState.prepare('INSERT INTO user_status (id, check_ride_status) VALUES (1, ?)').run(status);
  discardEndedCheckRideAcceptances();
  expect(pendingQueue.all().map(({ id }) => id)).toEqual(['current', 'ordinary']);
  const state = { state: 'FAILED', acceptanceId: 'ended', missionId: 'm1', code: 'CHECK_RIDE_CHANGED' };
  expect(told.mock.calls).toEqual([[state]]);
});
