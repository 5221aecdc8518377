import { afterEach, expect, test, vi } from 'vitest';
import { loadPage } from '../../state/testPage.ts';

afterEach(() => vi.unstubAllGlobals());

test('whoever signs out while the server is still being asked stays signed out', async () => {
  let reply = (_answer: unknown): void => undefined;
  await loadPage(null, {
    getStatus: async () => ({ loggedIn: true, google_sub: 'mina', email: 'mina@example.com' }),
    ping: () => new Promise((resolve) => (reply = resolve)),
    reconcileAccount: async () => ({ restored: false, progress: {}, progressEpoch: 'e' }),
  });
  vi.stubGlobal('localStorage', { length: 0, getItem: () => null });
  const { checkAccount, signOut, useAccountGate } = await import('./useAccountGate.ts');
  const check = checkAccount();
  await vi.waitFor(() => expect(useAccountGate.getState().identity).not.toBeNull());
  await signOut();
  reply({ ok: true });
  await check;
  expect(useAccountGate.getState()).toMatchObject({ state: 'need-login', identity: null });
});
