import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import { createAuthoritySyncRecovery } from './authoritySyncRecovery.ts';

const ready: AuthorityStatus = { phase: 'READY', step: null, errorCode: null, syncedAt: null, retryable: false };
const failed = (errorCode: string): AuthorityStatus => ({ ...ready, phase: 'SYNC_ERROR', errorCode, retryable: true });

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const createRun = (answer: () => Promise<AuthorityStatus>) => {
  let status = ready;
  const times: number[] = [];
  const settled = vi.fn();
  const begun = Date.now();
  const recovery = createAuthoritySyncRecovery({
    sync: () => {
      times.push(Date.now() - begun);
      return answer();
    },
    getStatus: () => status,
    setStatus: (next) => {
      status = next;
    },
    settled,
    random: () => 0,
  });
  return { recovery, settled, times };
};

test.each([
  ['a success is final', async () => ready, [0], 'READY'],
  ['a refused account is not asked again', async () => failed('UNAUTHORIZED'), [0], 'SYNC_ERROR'],
  ['a failure is tried three times', async () => failed('NETWORK_ERROR'), [0, 1000, 4000], 'SYNC_ERROR'],
  ['an error counts as a failure', () => Promise.reject(new Error('gone')), [0, 1000, 4000], 'SYNC_ERROR'],
])('%s', async (_rule, answer, expected, phase) => {
  const { recovery, settled, times } = createRun(answer);
  void recovery.start();
  void recovery.start();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(times).toEqual(expected);
  expect(settled).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ phase }), expect.any(Function));
});

test('the focus starts a new run only after a while, the connection at once', async () => {
  const { recovery, times } = createRun(async () => failed('NETWORK_ERROR'));
  void recovery.start();
  await vi.advanceTimersByTimeAsync(10_000);
  void recovery.recover('focus');
  await vi.advanceTimersByTimeAsync(0);
  expect(times).toHaveLength(3);
  void recovery.recover('connection');
  await vi.advanceTimersByTimeAsync(0);
  expect(times).toHaveLength(4);
});

test('a run that is no longer wanted ends without a word', async () => {
  const { recovery, settled, times } = createRun(async () => failed('NETWORK_ERROR'));
  const run = recovery.start();
  await vi.advanceTimersByTimeAsync(500);
  recovery.dispose();
  await run;
  expect([times.length, settled.mock.calls.length]).toEqual([1, 0]);
});
