import { expect, onTestFinished, test } from 'vitest';
import { createPlayer } from './player.ts';

test('a first screen that lacks a picture offers another try, and a later load shows no overlay', async () => {
  const player = createPlayer();
  onTestFinished(player.leave);
  const { page } = await player.open();
  const newGame = page.getByRole('button', { name: 'New Game' });
  const retry = page.getByRole('button', { name: '다시 시도' });
  const overlay = page.locator('#wl-startup');
  await newGame.waitFor();
  await overlay.waitFor({ state: 'detached' });

  await page.route('**/flynow.png', (route) => route.fulfill({ status: 404 }));
  await page.evaluate(() => {
    // As at the start of the program.
    sessionStorage.clear();
    void window.appAPI.reload();
  });
  await retry.waitFor();
  await page.unroute('**/flynow.png');
  // It has the focus.
  await page.keyboard.press('Enter');
  await overlay.waitFor({ state: 'detached' });
  await newGame.waitFor();

  await page.evaluate(() => void window.appAPI.reload());
  await page.waitForFunction(() => document.documentElement.dataset.wlStartup === 'skip');
  await newGame.waitFor();
  expect(await retry.count()).toBe(0);
});
