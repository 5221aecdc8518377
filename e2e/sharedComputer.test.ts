import { expect, onTestFinished, test } from 'vitest';
import { createTestPlayer } from '../gameServer/testPlayer.ts';
import { startTestSandbox } from '../gameServer/testSandbox.ts';
import { installBrowser } from './company.ts';
import { createPlayer } from './player.ts';

const sandbox = await startTestSandbox();

// There the page to sign in opens in the browser of whoever runs this, and nobody chooses an account.
const onWindows = process.platform === 'win32';

test.skipIf(onWindows)('players who share a computer each come back to their own company, language and ledger', async () => {
  for (const account of ['anna', 'ben']) await createTestPlayer(sandbox, account).foundCompany();
  const player = createPlayer();
  onTestFinished(player.leave);
  player.run({ ...sandbox.gameSettings, PATH: installBrowser(player.home) });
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
    installBrowser(player.home, account);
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
  // The backup doesn't get through: what is on this computer has to do.
  sandbox.switches.refuse({ path: '/save/upload', status: 500, code: 'INTERNAL' });
  await signOut();
  await play('ben');
  expect(await readLedger()).toEqual([]);
  await signOut();
  await play('anna');
  expect(await readLedger()).toEqual(['LOAN_TAKEN']);
});
