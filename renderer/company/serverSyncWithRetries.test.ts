import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import { createAuthoritySyncRecovery } from './serverSyncWithRetries.ts';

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
  ['a sync that succeeds isn’t repeated', async () => ready, [0], 'READY'],
  ['a sync isn’t repeated when the account is refused', async () => failed('UNAUTHORIZED'), [0], 'SYNC_ERROR'],
  ['a sync that fails is tried three times', async () => failed('NETWORK_ERROR'), [0, 1000, 4000], 'SYNC_ERROR'],
  ['a sync that throws is tried three times, too', () => Promise.reject(new Error('gone')), [0, 1000, 4000], 'SYNC_ERROR'],
])('a sync with the server is repeated only after a temporary failure (%s)', async (_rule, answer, expected, phase) => {
  const { recovery, settled, times } = createRun(answer);
  void recovery.start();
  void recovery.start();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(times).toEqual(expected);
  expect(settled).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ phase }), expect.any(Function));
});

test('shortly after a failed sync, a restored connection to the server starts another sync, but focusing the window doesn’t', async () => {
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

test('after `dispose`, a failed sync is neither repeated nor reported', async () => {
  const { recovery, settled, times } = createRun(async () => failed('NETWORK_ERROR'));
  const run = recovery.start();
  await vi.advanceTimersByTimeAsync(500);
  recovery.dispose();
  await run;
  expect([times.length, settled.mock.calls.length]).toEqual([1, 0]);
});
