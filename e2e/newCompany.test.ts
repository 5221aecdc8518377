import { chmodSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { startTestSandbox } from '../sandbox/testSandbox.ts';
import { createPlayer } from './player.ts';

const sandbox = await startTestSandbox({ autoSignIn: true });

/** In the place of the player's browser: it follows the sign-in page to its end. */
const installBrowser = (home: string): string => {
  const folder = path.join(home, 'bin');
  const opener = path.join(folder, 'xdg-open');
  mkdirSync(folder);
  const follow = 'fetch(process.argv[1]).then((answer) => answer.text())';
  writeFileSync(opener, `#!/bin/sh\nexec "${process.execPath}" -e '${follow}' "$1"\n`);
  chmodSync(opener, 0o755);
  return folder;
};

const isWhole = (page: Page) =>
  page.evaluate(() => {
    const { scrollWidth, clientWidth } = document.documentElement;
    return scrollWidth <= clientWidth && [...document.images].every(({ naturalWidth }) => naturalWidth > 0);
  });

test('from the first start to a company of his own, and straight back to it', async () => {
  const player = createPlayer();
  onTestFinished(player.leave);
  const PATH = `${installBrowser(player.home)}${path.delimiter}${process.env.PATH}`;
  player.run({ WL_DEV_WORLD_URL: sandbox.address, PATH });
  const page = await player.attach();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

  await press('Options');
  await page.getByRole('tab', { name: '언어' }).click();
  await press('English');
  await press('OK');
  await page.keyboard.press('Escape');
  expect(await isWhole(page)).toBe(true);

  await press('New Game');
  await page.getByRole('checkbox').check();
  await press('Agree & Continue');
  await press('Sign in with Google');
  await press('OK');

  await page.getByLabel("Captain's Name").fill('  Mina  ');
  await page.getByLabel('Airline Name').press('Enter');
  await page.getByText('Please enter an airline name.').waitFor();
  await page.getByLabel('Airline Name').fill('<b>Larkspur</b>');
  await page.keyboard.press('Enter');
  await press('OK');

  await page.getByLabel('Find Airport').fill('rkpu');
  await page.keyboard.press('Enter');
  await press('YES');
  await page.getByRole('heading', { name: '<b>Larkspur</b>' }).waitFor();
  await page.getByText('Mina · Lv.1').waitFor();
  await page.getByRole('heading', { name: 'RKPU' }).waitFor();

  await press('Settings');
  await page.getByRole('tab', { name: 'Exit' }).click();
  await press('Main Menu');
  await press('Fly Now');
  await page.getByRole('heading', { name: '<b>Larkspur</b>' }).waitFor();

  await press('Settings');
  await page.getByRole('tab', { name: 'Account' }).click();
  await page.getByText('You are signed in as').waitFor();
  await expect.poll(() => page.evaluate(() => window.authAPI.getStatus())).toMatchObject({ profileSynced: true });
  await press('Sign Out');
  await press('OK');
  await page.getByRole('button', { name: 'New Game' }).waitFor();
});
