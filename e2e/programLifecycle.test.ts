import { readFileSync } from 'node:fs';
import { get } from 'node:http';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { createPlayer, type Player, type RunningGame } from './player.ts';

const { version } = JSON.parse(readFileSync('package.json', 'utf8'));

const newPlayer = (): Player => {
  const player = createPlayer();
  onTestFinished(player.leave);
  return player;
};

/** Closes the window as its own close button does. */
const closeWindow = ({ page }: RunningGame) => page.close({ runBeforeUnload: true });
const readSize = ({ page }: RunningGame) => page.evaluate(() => [window.innerWidth, window.innerHeight]);
const findWindow = async (page: Page) => {
  const devtools = await page.context().newCDPSession(page);
  const { windowId } = await devtools.send('Browser.getWindowForTarget');
  return {
    minimise: () => devtools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } }),
    readState: async () => (await devtools.send('Browser.getWindowBounds', { windowId })).bounds.windowState,
  };
};

test('the window opens again in the size that it had when it was closed', async () => {
  const player = newPlayer();
  const first = await player.open();
  await first.page.getByText(version).waitFor();
  await expect.poll(() => readSize(first)).toEqual([1366, 768]);
  await first.page.getByRole('button', { name: 'Options' }).click();
  await first.page.getByRole('button', { name: '1600 × 900' }).click();
  await expect.poll(() => readSize(first)).toEqual([1600, 900]);

  await closeWindow(first);
  expect(await first.exitCode, first.log()).toBe(0);
  expect(first.log(), 'a step of the shutdown failed').not.toContain('[shutdown]');
  await expect.poll(player.readProcesses).toEqual([]);

  const second = await player.open();
  await expect.poll(() => readSize(second)).toEqual([1600, 900]);
});

test('when the program is started a second time, the minimised window of the running program is restored', async () => {
  const player = newPlayer();
  const first = await player.open();
  const before = await findWindow(first.page);
  await before.minimise();
  // A hidden page tells the program that its window is minimised. While Playwright is connected, the page never counts as hidden,
  // so Playwright disconnects.
  await first.page.context().browser()?.close();

  const second = player.run();
  expect(await second.exitCode).toBe(0);
  expect(second.log()).toContain('[app] 이미 실행 중인 인스턴스가 있어 종료합니다');
  const after = await findWindow(await player.attach());
  await expect.poll(after.readState).toBe('normal');
});

test('a killed program leaves no browser behind, and can start again', async () => {
  const player = newPlayer();
  const first = await player.open();
  expect(player.readProcesses()).not.toEqual([]);
  first.kill('SIGKILL');
  await first.exitCode;
  await expect.poll(player.readProcesses).toEqual([]);
  await player.open();
});

test('the program shuts down properly when the system asks it to end', async () => {
  const game = await newPlayer().open();
  game.kill('SIGTERM');
  expect(await game.exitCode, game.log()).toBe(0);
});

test.each([
  [{ CHROME_PATH: '/nowhere/chrome' }, '[app] The environment variable CHROME_PATH points to a browser that can’t be started'],
  [
    { XDG_CONFIG_HOME: '/dev/null', APPDATA: import.meta.filename },
    '[app] Wingloom can’t write to a location it needs for saves and settings',
  ],
])("with the wrong environment variables %o, the program says why it can't start", async (environment, sentence) => {
  const run = newPlayer().run(environment);
  await expect.poll(run.log).toContain(sentence);
  expect(await run.exitCode).toBe(1);
  expect(run.log()).not.toMatch(/^ +at /m);
});

test("the page's server answers only requests that contain this launch's secret and the page's own host name", async () => {
  const { page } = await newPlayer().open();
  const { host } = new URL(page.url());
  const [reply] = await Promise.all([page.waitForResponse('**/'), page.evaluate(() => fetch('/'))]);
  const server = await reply.serverAddr();
  const cookie = (await page.context().cookies()).map(({ name, value }) => `${name}=${value}`).join('; ');

  const ask = (headers: Record<string, string>) =>
    new Promise((resolve, reject) => {
      get({ host: server?.ipAddress, port: server?.port, headers }, (answer) => resolve(answer.resume().statusCode)).on(
        'error',
        reject,
      );
    });
  expect(await ask({ host, cookie })).toBe(200);
  expect(await ask({ host })).toBe(403);
  expect(await ask({ host, cookie: cookie.replace(/=.*/, '=guessed') })).toBe(403);
  expect(await ask({ host: 'app.example.com', cookie })).toBe(403);
});

test('200 kB of data that the page has saved can be read immediately afterwards', async () => {
  const { page } = await newPlayer().open();
  const seen = await page.evaluate(() => {
    const { gameStateAPI } = window;
    gameStateAPI.newGame({ hubIcao: 'RKSI', isSmall: false });
    gameStateAPI.saveUser({ company_name: 'W'.repeat(200_000) });
    return gameStateAPI.loadSync()?.user?.company_name;
  });
  expect(seen).toHaveLength(200_000);
});
