import { expect, onTestFinished, test } from 'vitest';
import { createPlayer } from './player.ts';

test("the startup overlay offers a retry when a picture can't be loaded", async () => {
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
    // Without its session storage, the page loads as when the program starts, and not as after a reload.
    sessionStorage.clear();
    void window.appAPI.reload();
  });
  await retry.waitFor();
  await page.unroute('**/flynow.png');
  // The retry button has the focus, so Enter presses it.
  await page.keyboard.press('Enter');
  await overlay.waitFor({ state: 'detached' });
  await newGame.waitFor();

  await page.evaluate(() => void window.appAPI.reload());
  await page.waitForFunction(() => document.documentElement.dataset.wlStartup === 'skip');
  await newGame.waitFor();
  expect(await retry.count()).toBe(0);
});
