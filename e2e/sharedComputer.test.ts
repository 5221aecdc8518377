import { expect, onTestFinished, test } from 'vitest';
import { startTestGameServer } from '../gameServer/testGameServer.ts';
import { createTestPlayer } from '../gameServer/testPlayer.ts';
import { createPlayer } from './player.ts';
import { installFakeSignInBrowser } from './startGameAndFoundCompany.ts';

const gameServer = await startTestGameServer();

// On Windows the sign-in page would open in the tester's own browser, where nobody answers it. So the test is skipped there.
const onWindows = process.platform === 'win32';

test.skipIf(onWindows)('players who share a computer each find their own company and ledger again after signing in', async () => {
  for (const account of ['anna', 'ben']) await createTestPlayer(gameServer, account).foundCompany();
  const player = createPlayer();
  onTestFinished(player.leave);
  player.run({ ...gameServer.gameSettings, PATH: installFakeSignInBrowser(player.home) });
  const page = await player.attach();
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('New Game').waitFor();
  await page.evaluate(() => {
    localStorage.setItem('wl_settings', JSON.stringify({ language: 'en' }));
    document.documentElement.dataset.left = '';
    void window.appAPI.reload();
  });
  await page.waitForFunction(() => document.documentElement.dataset.left === undefined);

  const play = async (account: string) => {
    installFakeSignInBrowser(player.home, account);
    for (const name of ['Fly Now', 'Sign in with Google', 'OK']) await button(name).click();
    await button('Contracts').waitFor();
  };
  const signOut = async () => {
    await button('Settings').click();
    await page.getByRole('tab', { name: 'Account' }).click();
    for (const name of ['Sign Out', 'OK']) await button(name).click();
    await button('Fly Now').waitFor();
  };
  const readLedger = () => page.evaluate(async () => (await window.flightLogAPI.getTransactions(9)).map(({ type }) => type));

  await play('anna');
  await expect.poll(() => page.evaluate(() => window.gameStateAPI.loadSync()?.user?.language)).toBe('en');
  await page.evaluate(() => window.v1API.loanBorrow(5000));
  // Makes the upload of the backup fail, so that the company can come back only from the save on this computer.
  gameServer.switches.refuse({ path: '/save/upload', status: 500, code: 'INTERNAL' });
  await signOut();
  await play('ben');
  expect(await readLedger()).toEqual([]);
  await signOut();
  await play('anna');
  expect(await readLedger()).toEqual(['LOAN_TAKEN']);
});
