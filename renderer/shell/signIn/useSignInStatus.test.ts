import { randomUUID } from 'node:crypto';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { addCaptainToAircraft } from '../../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { createFlyingPlayer } from '../../../main/flight/testFlyingPlayer.ts';
import { startTestProgram } from '../../../main/sync/testProgram.ts';
import { loadPage } from '../../state/testStoresFilledFromSave.ts';

afterEach(() => vi.unstubAllGlobals());

test('a player who signs out while the account is still being checked stays signed out', async () => {
  let reply = (_answer: unknown): void => undefined;
  await loadPage(null, {
    getStatus: async () => ({ loggedIn: true, google_sub: 'mina', email: 'mina@example.com' }),
    ping: () => new Promise((resolve) => (reply = resolve)),
    reconcileAccount: async () => ({ restored: false, progress: {}, progressEpoch: 'e' }),
  });
  vi.stubGlobal('localStorage', { length: 0, getItem: () => null });
  const { checkSignInStatus, signOut, useSignInStatus } = await import('./useSignInStatus.ts');
  const check = checkSignInStatus();
  await vi.waitFor(() => expect(useSignInStatus.getState().identity).not.toBeNull());
  await signOut();
  reply({ ok: true });
  await check;
  expect(useSignInStatus.getState()).toMatchObject({ state: 'need-login', identity: null });
});

test('if the disk is too full for the id of the account, the player reads this', async () => {
  await loadPage(null, {
    ping: async () => {
      throw new Error('ENOSPC: no space left on device, write');
    },
  });
  const { enterWithAccount, useSignInStatus } = await import('./useSignInStatus.ts');
  await enterWithAccount({ google_sub: 'mina', email: 'mina@example.com' });
  expect(useSignInStatus.getState()).toMatchObject({ state: 'network-error', problem: 'ans_disk_full' });
});

test.each([
  ['SAVE_UNREADABLE', true, 'ss_save_unreadable'],
  ['CLOUD_SAVE_RESTORE_FAILED', true, 'ss_save_unreadable'],
  ['CLOUD_SAVE_RESTORE_FAILED', false, 'auth_gate_network_error'],
  ['AUTHORITY_SYNC_FAILED', true, 'auth_gate_network_error'],
  ['database or disk is full', true, 'ans_disk_full'],
])(
  'when a sign-in fails, the player reads the true reason (error: %s, server answers: %s, text: %s)',
  async (message, isThere, problem) => {
    const ping = vi.fn(async () => ({ ok: isThere, retryable: true })).mockResolvedValueOnce({ ok: true, retryable: true });
    await loadPage(null, {
      ping,
      reconcileAccount: async () => {
        throw new Error(message);
      },
    });
    vi.stubGlobal('localStorage', { length: 0, getItem: () => null });
    const { enterWithAccount, useSignInStatus } = await import('./useSignInStatus.ts');
    await enterWithAccount({ google_sub: 'mina', email: 'mina@example.com' });
    expect(useSignInStatus.getState()).toMatchObject({ state: 'network-error', problem });
  },
);

test('before the player is signed out, everything that exists only in the save is uploaded', async () => {
  const gameServer = await startTestGameServer();
  const start = async () => {
    const game = await startTestProgram(gameServer);
    onTestFinished(game.end);
    return game;
  };
  const [account, game] = [randomUUID(), await start()];
  await game.foundCompany(account);
  gameServer.change(account, addCaptainToAircraft);
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const pilot = createFlyingPlayer(game, { say: () => undefined });
  expect(await pilot.accept(await pilot.signOffer())).toMatchObject({ state: 'ACCEPTED' });
  expect(await game.v1API.loanBorrow(1000)).toMatchObject({ ok: true });

  vi.resetModules();
  vi.stubGlobal('window', Object.assign(new EventTarget(), game));
  const { useMissionStore } = await import('../../state/missionStore.ts');
  const { signOut, useSignInStatus } = await import('./useSignInStatus.ts');
  useSignInStatus.setState({ state: 'ready' });
  // This change isn't in the save yet.
  useMissionStore.getState().changeProgress('landingDetection', { flightStartAt: 7 });
  await signOut();
  expect(await game.authAPI.getStatus()).toEqual({ loggedIn: false });

  const elsewhere = await start();
  await elsewhere.enter(account);
  expect(elsewhere.gameStateAPI.loadSync()?.user?.active_mission_progress_json).toContain('"flightStartAt":7');
  expect(await elsewhere.flightLogAPI.getTransactions(9)).toMatchObject([{ type: 'LOAN_TAKEN' }]);
});
