import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { startSharedProgram } from '../../../main/sync/testProgram.ts';
import { useSignInStatus } from '../signIn/useSignInStatus.ts';
import { handleYes } from './createCompanyAtChosenHub.ts';
import { handleNameConfirm } from './registerPlayerAndCompanyNames.ts';
import { setTitleScreenState, useTitleScreenStore } from './useTitleScreenStore.ts';

const gameServer = await startTestGameServer();
const game = await startSharedProgram(gameServer);
vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));
const flags = new Map<string, string>();
vi.stubGlobal('sessionStorage', { setItem: (key: string, value: string) => flags.set(key, value) });
vi.stubGlobal('window', Object.assign(new EventTarget(), game, { appAPI: { reload: async () => undefined } }));

const confirm = async (company: string, player: string): Promise<void> => {
  setTitleScreenState({ companyName: company, playerName: player, dialog: { kind: 'names', company, player } });
  await handleNameConfirm();
};

test('the player and the company get the names that were confirmed last, even if the player has gone back to an earlier name', async () => {
  const google_sub = randomUUID();
  const readNames = async () => {
    const state = await game.v1API.sync();
    return state.ok && state.data.account;
  };
  await game.enter(google_sub);
  useSignInStatus.setState({ state: 'ready', identity: { google_sub, email: '' } });
  const [mina, bobo] = [`Mina ${google_sub.slice(0, 8)}`, `Bobo ${google_sub.slice(0, 8)}`];
  for (const player of [mina, bobo, mina]) {
    await confirm('Loom Air', player);
    expect(useTitleScreenStore.getState()).toMatchObject({ phase: 'hub', error: null });
    expect(await readNames()).toMatchObject({ nickname: player });
  }

  gameServer.switches.drop({ path: '/v1/account/new-game' });
  expect(await handleYes({ icao: 'RKSI', iso_country: 'KR' })).toBe('ss_founding_failed');
  // The company exists by now, and new names would cost money. So the player and the company keep the names that they had at the
  // founding.
  await confirm('Other Air', bobo);
  expect(useTitleScreenStore.getState().error).toBeNull();
  expect([...flags.keys()]).toEqual(['wl_new_game']);
  expect(await readNames()).toMatchObject({ nickname: mina, company_name: 'Loom Air' });
});
