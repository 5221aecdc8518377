import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ignoreClosedPage } from '../desktop/chromium/testIgnoreClosedPage.ts';
import { startTestGameServer } from '../gameServer/testGameServer.ts';
import { findVisibleFaults } from './findVisibleFaults.ts';
import { createPlayer, deleteDevtoolsPortFile } from './player.ts';
import { installFakeSignInBrowser, signUp } from './startGameAndFoundCompany.ts';

const gameServer = await startTestGameServer({ autoSignIn: true });

/** Returns the diagnostic logs that the game has written. */
const readLog = (home: string): string => {
  const folder = path.join(home, 'Wingloom', 'diagnostics');
  const names = readdirSync(folder).filter((name) => name.endsWith('.jsonl'));
  return names.map((name) => readFileSync(path.join(folder, name), 'utf8')).join('');
};

const pressMouseBack = async (page: Page): Promise<void> => {
  const devtools = await page.context().newCDPSession(page);
  const at = { x: 600, y: 400, button: 'back', clickCount: 1 } as const;
  await devtools.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...at });
  await devtools.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...at });
};

test('a new player can found a company, use every screen, and return to the company after a restart', async () => {
  const player = createPlayer();
  onTestFinished(player.leave);
  const PATH = installFakeSignInBrowser(player.home);
  const start = async () => {
    deleteDevtoolsPortFile(player.profile);
    const { exitCode } = player.run({ ...gameServer.gameSettings, PATH });
    const page = await player.attach();
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    return {
      exitCode,
      page,
      button,
      press: (name: string) => button(name).click(),
      /** Waits for a screen. `words` must be a text that only this screen shows. */
      isAt: (words: string) => page.getByText(words, { exact: true }).first().waitFor(),
      isHome: () => button('Contracts').waitFor(),
    };
  };
  const { page, press, button, isAt, isHome, exitCode } = await start();

  await press('Options');
  await page.getByRole('tab', { name: '언어' }).click();
  await press('English');
  // The notice that covers the settings can be closed only by its button, and not by a key.
  await page.keyboard.press('Backspace');
  await press('OK');
  await page.keyboard.press('Escape');
  expect(await findVisibleFaults(page)).toEqual([]);

  await signUp(page);
  await page.getByLabel("Captain's Name").fill('  Mina  ');
  await page.getByLabel('Airline Name').press('Enter');
  await page.getByText('Please enter an airline name.').waitFor();
  await page.getByLabel('Airline Name').fill('<b>Larkspur</b>');
  // A held key repeats. The repetition must not press the button of the dialog that the key has opened.
  await page.keyboard.down('Enter');
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await press('OK');

  await page.getByLabel('Find Airport').fill('rkpu');
  await page.keyboard.press('Enter');
  await press('NO');
  // The airport's dot is now in the middle of the map. It can be clicked as soon as it is drawn.
  await vi.waitFor(async () => {
    await page.locator('.hub-map > .map').click();
    await button('YES').click({ timeout: 1000 });
  });
  await isHome();
  await page.getByText('<b>Larkspur</b>').waitFor();
  await page.getByRole('heading', { name: 'Ulsan Airport' }).waitFor();

  // Opens screens by mouse, and leaves them by the mouse's back button, the screen's own button and a key.
  await press('Company');
  await isAt('Staff Management');
  await pressMouseBack(page);
  await press('Item Shop');
  await isAt('Shop');
  await press('← Back');
  await press('Contracts');
  await isAt('Global Contracts');
  await page.keyboard.press('Backspace');
  await isHome();

  // Screens can be opened and left by keyboard alone, too.
  await button('Aircraft').press('Enter');
  await isAt('Hangar');
  // Without another key in between, the game takes the second Enter for an accident.
  await page.keyboard.press('Tab');
  await button('← Back').press('Enter');
  await isHome();
  // The player can type the SimBrief ID at once.
  await press('My Info');
  await page.locator('input[aria-label="SimBrief ID"]:focus').waitFor();
  await press('← Back');
  await isHome();

  // The hub follows a pull of the map past the 180° meridian, even before the player lets go.
  await press('Map & Travel');
  const hub = page.locator('.hub-place');
  const { x = 0 } = (await hub.boundingBox()) ?? {};
  await page.mouse.move(1300, 300);
  await page.mouse.down();
  await page.mouse.move(100, 300, { steps: 5 });
  await expect.poll(async () => (await hub.boundingBox())?.x).toBeCloseTo(x - 1200, -1);
  await page.mouse.up();
  await press('← Back');
  await isHome();

  // In a large window, dialogs are enlarged. Even the longest dialog must still fit into the window.
  await press('Company');
  await page.getByRole('button', { name: 'Assignments' }).click();
  // The first person in the list might have to pay for a journey, so another press of Enter must not choose them.
  await page.getByRole('button', { name: '+ Assign' }).first().press('Enter');
  await page.locator('.seat-chooser:focus').waitFor();
  await page.keyboard.press('Escape');
  await page.setViewportSize({ width: 1849, height: 1040 });
  const { top, bottom } = await page.getByRole('dialog').evaluate((dialog) => {
    const fleet = dialog.querySelector('ul');
    for (let aircraft = 0; aircraft < 20; aircraft += 1) fleet?.append(fleet.children[0]?.cloneNode(true) ?? '');
    return dialog.getBoundingClientRect();
  });
  expect([top >= 0, bottom <= 1040]).toEqual([true, true]);
  await page.setViewportSize({ width: 1366, height: 768 });
  await page.keyboard.press('Escape');

  // "Apply" opens the dialog that asks for confirmation. Neither a double click nor pressing Enter twice must confirm it.
  for (const isByKeys of [false, true]) {
    await page.getByRole('button', { name: 'Loans' }).click();
    await page.getByLabel('Apply for Loan').fill('1000');
    if (isByKeys) {
      await button('Apply').press('Enter');
      await page.keyboard.press('Enter');
    } else await button('Apply').dblclick();
    expect(await button('OK').isEnabled()).toBe(true);
    await page.keyboard.press('Escape');
  }

  // The second click must not close the dialog that the first one opens. The mouse's back button closes only the dialog, and not
  // the screen behind it.
  await button('Settings').dblclick();
  await pressMouseBack(page);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await isAt('Staff Management');
  await page.keyboard.press('Escape');
  await isHome();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog', { name: 'Quit the game?' }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  // A screen that fails to draw leaves the rest of the game usable, and comes back by "Retry".
  await page.evaluate(() => {
    const write = Number.prototype.toLocaleString;
    Number.prototype.toLocaleString = function (...how) {
      if (document.documentElement.dataset.broken) throw new RangeError('broken');
      return write.apply(this, how);
    };
    document.documentElement.dataset.broken = 'yes';
  });
  await press('My Info');
  await page.locator('.failed-screen').filter({ visible: true }).waitFor();
  await page.evaluate(() => delete document.documentElement.dataset.broken);
  // The header has failed, too, so it has a "Retry" button of its own.
  const retry = button('Retry');
  while ((await retry.count()) > 0) await retry.first().click();
  await isAt('Pilot Name');
  await press('← Back');
  await isHome();
  expect(readLog(player.home)).toContain('"event":"PAGE_PART_FAILED","context":{"source":"myinfo","error_name":"RangeError"');

  await press('Settings');
  await page.getByRole('tab', { name: 'Exit' }).click();
  await press('Main Menu');
  await press('Fly Now');
  await isHome();
  await page.keyboard.press('Escape');
  await ignoreClosedPage(press('Quit'));
  expect(await exitCode).toBe(0);

  const next = await start();
  await next.press('Fly Now');
  await next.isHome();
  await next.page.getByText('<b>Larkspur</b>').waitFor();

  expect(await lookAround(next.page)).toEqual([]);
  for (const language of ['ko', 'ja']) {
    await next.page.evaluate((chosen) => {
      localStorage.setItem('wl_settings', JSON.stringify({ language: chosen }));
      sessionStorage.setItem('wl_continue', '1');
      void window.appAPI.reload();
    }, language);
    await next.page.locator(`:root[lang=${language}] .game`).waitFor();
    expect(await lookAround(next.page), language).toEqual([]);
  }

  await next.press('設定');
  await next.page.getByRole('tab', { name: 'アカウント' }).click();
  await expect.poll(() => next.page.evaluate(() => window.authAPI.getStatus())).toMatchObject({ profileSynced: true });
  await next.press('ログアウト');
  // Looks for the button inside the dialog, because the guide behind the dialog has an "OK" button, too.
  await next.page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await next.button('New Game').waitFor();
});

/** Opens every screen and dialog once, and returns the faults that a player would see. The game's language doesn't matter. */
const lookAround = async (page: Page): Promise<string[]> => {
  const ways = page.locator('nav .way');
  await ways.first().waitFor();
  const faults = await findVisibleFaults(page);
  for (const way of await ways.all()) {
    await way.click();
    await page.locator('.screen > .back').waitFor();
    faults.push(...(await findVisibleFaults(page)));
    await page.keyboard.press('Escape');
    await ways.first().waitFor();
  }
  const dialog = page.getByRole('dialog');
  for (const sign of await page.locator('.hud .sign').all()) {
    await sign.click();
    await dialog.waitFor();
    for (const tab of await dialog.getByRole('tab').all()) {
      await tab.click();
      faults.push(...(await findVisibleFaults(page)));
    }
    faults.push(...(await findVisibleFaults(page)));
    await page.keyboard.press('Escape');
    await dialog.waitFor({ state: 'detached' });
  }
  return faults;
};
