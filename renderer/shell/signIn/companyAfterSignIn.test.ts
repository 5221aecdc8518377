import { afterEach, expect, test, vi } from 'vitest';
import type { AuthorityStatus } from '../../../rules/records/server/connection.ts';
import { loadPage } from '../../state/testStoresFilledFromSave.ts';

const log = vi.spyOn(console, 'error').mockReturnValue();
afterEach(() => {
  log.mockClear();
});

const status = (phase: AuthorityStatus['phase'], retryable = false): AuthorityStatus => ({
  phase,
  retryable,
  step: null,
  syncedAt: null,
  errorCode: phase === 'SYNC_ERROR' ? 'NETWORK_ERROR' : null,
});

const signIn = async (answers: Parameters<typeof loadPage>[1]) => {
  const page = await loadPage(null, answers);
  const { keepCompanySynced } = await import('../../company/useCompanySync.ts');
  const { useGameEntryStatus } = await import('../../state/useGameEntryStatus.ts');
  const stores = await import('../../state/serverAndSimulatorStatus.ts');
  return { ...page, ...stores, keepCompanySynced, useGameEntryStatus };
};

test("the game opens even if parts of the company can't be loaded, and the log names those parts", async () => {
  const { keepCompanySynced, useGameEntryStatus, useStaffStore, usePlayerStore } = await signIn({
    authoritySync: async () => status('READY'),
    maintenanceReconcilePlan: () => Promise.reject(new Error('WINDOW_CLOSED')),
  });
  const fail = () => {
    throw new Error('SAVE_UNREADABLE');
  };
  useStaffStore.setState({ reloadFromDb: fail });
  usePlayerStore.setState({ reloadFromDb: fail });
  const stop = keepCompanySynced();
  await vi.waitFor(() => expect(useGameEntryStatus.getState().isCompanyLoaded).toBe(true));
  expect(log.mock.calls.map(([line]) => line)).toEqual([
    '[company data] staff failed',
    '[company data] player failed',
    '[company data] maintenance failed',
  ]);
  stop();
});

test('the company is loaded again when the server comes back, but not after the player has signed out', async () => {
  vi.useFakeTimers();
  let answer = status('SYNC_ERROR', true);
  let plans = 0;
  const page = await signIn({
    authoritySync: async () => answer,
    // The page must not request the maintenance plan before it has synced with the server, because an outdated plan would lack
    // maintenance that has begun meanwhile.
    maintenanceReconcilePlan: async () => {
      plans += 1;
      return { ok: false, code: 'NO_SYNC' };
    },
  });
  const { keepCompanySynced, useGameEntryStatus, useServerAvailabilityStore, useAuthorityStore, triggers, takeCalls } = page;
  const syncs = async () => {
    await vi.advanceTimersByTimeAsync(10_000);
    return takeCalls().filter(([member]) => member === 'authoritySync').length;
  };
  const become = (state: 'online' | 'offline') =>
    useServerAvailabilityStore.setState({ availability: { status: state, checkedAt: null, lastErrorCode: null } });
  const stop = keepCompanySynced();
  expect(await syncs()).toBe(3);
  // Even if the server never answers, the player can enter the game.
  expect(useGameEntryStatus.getState().isCompanyLoaded).toBe(true);
  become('offline');
  triggers.dispatchEvent(new Event('focus'));
  expect(await syncs()).toBe(0);
  answer = status('READY');
  expect(plans).toBe(0);
  become('online');
  expect(await syncs()).toBe(1);
  expect(plans).toBe(1);
  triggers.dispatchEvent(new Event('online'));
  expect(await syncs()).toBe(0);
  stop();
  useAuthorityStore.setState({ status: status('SYNC_ERROR', true) });
  become('offline');
  become('online');
  triggers.dispatchEvent(new Event('online'));
  expect(await syncs()).toBe(0);
  vi.useRealTimers();
});

test('after a failed sync, the company is loaded even if the player only waits', async () => {
  vi.useFakeTimers();
  let answer = status('SYNC_ERROR', true);
  const { keepCompanySynced, useAuthorityStore } = await signIn({ authoritySync: async () => answer });
  const stop = keepCompanySynced();
  await vi.advanceTimersByTimeAsync(10_000);
  answer = status('READY');
  await vi.advanceTimersByTimeAsync(90_000);
  expect(useAuthorityStore.getState().status.phase).toBe('READY');
  stop();
  vi.useRealTimers();
});
