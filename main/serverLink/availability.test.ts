import { expect, test, vi } from 'vitest';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createManualClock } from '../testClock.ts';
import { createAvailabilityObserver } from './availability.ts';

const success: V1Result = { ok: true, data: {}, replayed: false };
const failed = (code: string, status: number): V1Result => ({ ok: false, code, status, retryable: true });
const request = { method: 'POST(mutate)', path: '/v1/competitive-contracts/c1/claim' } as const;

const createObserver = () => {
  const clock = createManualClock();
  const requestContext = createRequestContext(() => 'account:7');
  const hooks = { onServerAvailability: vi.fn(), notifyClientBelowMinimum: vi.fn() };
  const requestFailureReporter = { record: vi.fn() };
  const observer = createAvailabilityObserver({
    localDiagnostics: { record: () => undefined, events: () => [], cleanup: () => undefined },
    loadAuthData: () => ({ google_sub: 'g', account_id: 7 }),
    packaged: true,
    requestFailureReporter,
    requestContext,
    clock,
    ...hooks,
  });
  return { ...observer, ...hooks, requestFailureReporter, requestContext, clock };
};

test.each([
  [success, 'online', null],
  [failed('CONFLICT', 404), 'online', null],
  [failed('REQUEST_CONTEXT_CHANGED', 0), 'online', null],
  [failed('NETWORK_ERROR', 0), 'offline', 'NETWORK_ERROR'],
  [failed('UNAVAILABLE', 503), 'offline', 'UNAVAILABLE'],
])(
  'the server counts as offline only after a network error or a failure of the server itself (result: %j, status: %s)',
  (result, status, lastErrorCode) => {
    const { observeV1Outcome, serverAvailability, onServerAvailability } = createObserver();
    observeV1Outcome(result, request);
    expect(serverAvailability()).toEqual({ status, checkedAt: '2024-01-01T00:00:00.000Z', lastErrorCode });
    expect(onServerAvailability).toHaveBeenCalledExactlyOnceWith(serverAvailability());
  },
);

test('the server counts as offline for 30 s after the last failed request, and each change of its status is reported once', async () => {
  const { observeV1Outcome, serverAvailability, onServerAvailability, clock, dispose } = createObserver();
  const lose = () => observeV1Outcome(failed('NETWORK_ERROR', 0), request);
  lose();
  await clock.advance(20_000);
  lose();
  await clock.advance(29_999);
  expect(serverAvailability().status).toBe('offline');
  await clock.advance(1);
  expect(serverAvailability()).toEqual({ status: 'unknown', checkedAt: '2024-01-01T00:00:20.000Z', lastErrorCode: null });
  observeV1Outcome(success, request);
  observeV1Outcome(success, request);
  expect(onServerAvailability.mock.calls.map(([{ status }]) => status)).toEqual(['offline', 'unknown', 'online']);
  lose();
  dispose();
  expect(clock.waiting).toEqual([]);
});

test("the report of a server failure doesn't contain the ids from the request's path", () => {
  const { observeV1Outcome, requestFailureReporter, requestContext } = createObserver();
  const outage = () => observeV1Outcome(failed('UNAVAILABLE', 503), request);
  outage();
  requestContext.run(() => {
    requestContext.invalidate();
    outage();
  });
  const report = { code: 'UNAVAILABLE', operation: '/v1/other', method: 'POST', status: 503 };
  expect(requestFailureReporter.record.mock.calls).toEqual([[7, report]]);
});

test('the updater is told when the server requires a newer version of the game', () => {
  const { observeV1Outcome, notifyClientBelowMinimum } = createObserver();
  observeV1Outcome(failed('CONFLICT', 409), request);
  expect(notifyClientBelowMinimum).not.toHaveBeenCalled();
  observeV1Outcome(failed('UNSUPPORTED_CLIENT', 426), request);
  expect(notifyClientBelowMinimum).toHaveBeenCalledOnce();
});
