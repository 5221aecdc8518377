/** Signs a player up and founds a company in the real window, for tests that need a company. */
import { chmodSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { createPlayer, deleteDevtoolsPortFile, type Player } from './player.ts';

/**
 * Installs a program that the game opens instead of the player's browser. It signs the player in without a click, as `account` if
 * that is given. Returns the `PATH` on which the game finds the program.
 */
export const installFakeSignInBrowser = (home: string, account?: string): string => {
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

/** Clicks from the title screen to the form for the player's and the company's names. */
export const signUp = async (page: Page): Promise<void> => {
  await press(page, 'New Game');
  await page.getByRole('checkbox').check();
  await press(page, 'Agree & Continue');
  await press(page, 'Sign in with Google');
  await press(page, 'OK');
};

/** Chooses Ulsan as the company's hub, which is the last step of founding it. */
const chooseFirstHub = async (page: Page): Promise<void> => {
  await page.getByLabel('Find Airport').fill('rkpu');
  await page.keyboard.press('Enter');
  await press(page, 'YES');
};

export interface PlayerWithCompany extends Pick<Player, 'home' | 'profile' | 'leave' | 'attach'> {
  /** The process id of the main process. */
  readonly pid: number;
  readonly page: Page;
  readonly press: (name: string) => Promise<void>;
  /** Reloads the page, and waits until it shows the home screen again. */
  readonly reload: () => Promise<void>;
  /** Ends the program and starts it again. Returns the new page, at the title screen. */
  readonly restart: () => Promise<Page>;
}

/** The local game server, as `startTestGameServer` returns it. */
interface LocalGameServer {
  readonly gameSettings: NodeJS.ProcessEnv;
}

export const startGameAndFoundCompany = async ({ gameSettings }: LocalGameServer, name: string): Promise<PlayerWithCompany> => {
  const player = createPlayer();
  try {
    const environment = { ...gameSettings, PATH: installFakeSignInBrowser(player.home) };
    const { pid, kill, exitCode } = player.run(environment);
    const page = await player.attach();
    const isHome = () => page.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
    const load = (mark: object) =>
      page.evaluate((marks) => {
        localStorage.setItem('wl_settings', JSON.stringify({ language: 'en' }));
        for (const [key, value] of Object.entries(marks)) sessionStorage.setItem(key, value);
        // Marks the old page, so that the test can tell when the new one has loaded.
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
    await chooseFirstHub(page);
    await isHome();
    return {
      home: player.home,
      profile: player.profile,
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
        deleteDevtoolsPortFile(player.profile);
        player.run(environment);
        return player.attach();
      },
    };
  } catch (cause) {
    await player.leave();
    throw cause;
  }
};
