/** A player who has just founded a company of his own and stands at its hub, in English. */
import { chmodSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { createPlayer, forgetDevtools, type Player } from './player.ts';

/**
 * In the place of the player's browser: it follows the sign-in page to its end, or signs in this account. Gives the `PATH` on
 * which it is found.
 */
export const installBrowser = (home: string, account?: string): string => {
  const folder = path.join(home, 'bin');
  const opener = path.join(folder, 'xdg-open');
  mkdirSync(folder, { recursive: true });
  const choose = account ? `.replace("authorize?", "callback?code=${account}&")` : '';
  const follow = `fetch(process.argv[1]${choose}).then((answer) => answer.text())`;
  writeFileSync(opener, `#!/bin/sh\nexec "${process.execPath}" -e '${follow}' "$1"\n`);
  chmodSync(opener, 0o755);
  return `${folder}${path.delimiter}${process.env.PATH}`;
};

const press = (page: Page, button: string) => page.getByRole('button', { name: button, exact: true }).click();

/** From the title screen to the names. The world signs players in by itself. */
export const signUp = async (page: Page): Promise<void> => {
  await press(page, 'New Game');
  await page.getByRole('checkbox').check();
  await press(page, 'Agree & Continue');
  await press(page, 'Sign in with Google');
  await press(page, 'OK');
};

/** The last step to a company: it is at home at Ulsan. */
export const settleDown = async (page: Page): Promise<void> => {
  await page.getByLabel('Find Airport').fill('rkpu');
  await page.keyboard.press('Enter');
  await press(page, 'YES');
};

export interface Captain extends Pick<Player, 'home' | 'leave' | 'attach'> {
  /** Of the main process. */
  readonly pid: number;
  readonly page: Page;
  readonly press: (name: string) => Promise<void>;
  /** The game goes on at the hub, in a page that has just loaded. */
  readonly reload: () => Promise<void>;
  /** Gives the page of a program that has just started, at its title. */
  readonly restart: () => Promise<Page>;
}

/** The running sandbox. */
interface LocalWorld {
  readonly gameSettings: NodeJS.ProcessEnv;
}

export const foundCompany = async ({ gameSettings }: LocalWorld, name: string): Promise<Captain> => {
  const player = createPlayer();
  try {
    const environment = { ...gameSettings, PATH: installBrowser(player.home) };
    const { pid, kill, exitCode } = player.run(environment);
    const page = await player.attach();
    const isHome = () => page.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
    const load = (mark: object) =>
      page.evaluate((marks) => {
        localStorage.setItem('wl_settings', JSON.stringify({ language: 'en' }));
        for (const [key, value] of Object.entries(marks)) sessionStorage.setItem(key, value);
        // It is gone with this page.
        document.documentElement.dataset.left = '';
        void window.appAPI.reload();
      }, mark);
    const isLoaded = () => page.waitForFunction(() => document.documentElement.dataset.left === undefined);

    await page.getByRole('button', { name: 'New Game' }).waitFor();
    await load({});
    await isLoaded();
    await signUp(page);
    await page.getByLabel("Captain's Name").fill('Mina');
    await page.getByLabel('Airline Name').fill(name);
    await page.keyboard.press('Enter');
    await press(page, 'OK');
    await settleDown(page);
    await isHome();
    return {
      home: player.home,
      leave: player.leave,
      attach: player.attach,
      pid,
      page,
      press: (name) => press(page, name),
      reload: async () => {
        await load({ wl_continue: '1' });
        await isLoaded();
        await isHome();
      },
      restart: async () => {
        kill('SIGTERM');
        await exitCode;
        forgetDevtools(player.profile);
        player.run(environment);
        return player.attach();
      },
    };
  } catch (cause) {
    await player.leave();
    throw cause;
  }
};
