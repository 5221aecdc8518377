import { expect, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestGameServerClient } from './testGameServerClient.ts';

const gameServer = await startTestGameServer();

/** Signs in as the player of a new company. The stored sign-in doesn't name the account yet. */
const enter = async () => {
  const { token } = await createTestCompany(gameServer);
  const saveAuthData = vi.fn();
  const client = createTestGameServerClient({
    workerBase: gameServer.address,
    currentSaveToken: () => token,
    loadAuthData: () => ({ google_sub: 'tester', email: '', save_token: token }),
    saveAuthData,
  });
  return { ...client, saveAuthData, ping: client.gameServer.handlers['v1:ping'] };
};

test("the answer to a ping sets the signed-in account's id, unless another account has signed in meanwhile", async () => {
  const player = await enter();
  const answer = await player.ping();
  const account_id = answer.ok && answer.data.user_id;
  expect(player.saveAuthData).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ account_id }));

  player.saveAuthData.mockClear();
  player.airportExclusions.syncOnce = async () => {
    player.signIn('account:8');
    return { version: 0, icaos: [] };
  };
  expect(await player.ping()).toMatchObject({ ok: false, code: 'REQUEST_CONTEXT_CHANGED' });
  expect(player.saveAuthData).not.toHaveBeenCalled();
});

test("if the answer to a ping names no account, the stored sign-in doesn't change", async () => {
  const player = await enter();
  player.v1Caller.get = async () => ({ ok: true, data: {} as never, replayed: false });
  expect(await player.ping()).toMatchObject({ ok: false, code: 'MALFORMED_RESPONSE' });
  expect(player.saveAuthData).not.toHaveBeenCalled();
});
