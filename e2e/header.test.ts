import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { startTestGameServer } from '../gameServer/testGameServer.ts';
import { findBackendAddress, startFlight } from '../simulatedFlight/startFlight.ts';
import { type PlayerWithCompany, startGameAndFoundCompany } from './startGameAndFoundCompany.ts';

const gameServer = await startTestGameServer({ autoSignIn: true });
let player: PlayerWithCompany;
beforeAll(async () => {
  player = await startGameAndFoundCompany(gameServer, 'Larkspur Air');
  return player.leave;
});

test('the header shows whether the simulator is connected, even immediately after a reload of the page', async () => {
  const { page, home, reload } = player;
  const showsSimulator = (status: string) => page.getByRole('img', { name: `MSFS 2024 · ${status}` }).waitFor();
  await showsSimulator('Waiting');
  const flight = await startFlight({ from: 'RKSI', to: 'RKPC' }, findBackendAddress(home));
  await showsSimulator('Receiving data');
  await flight.order({ connected: false });
  await showsSimulator('MSFS disconnected');
  await reload();
  await showsSimulator('MSFS disconnected');
});

test('miles that the player claims from a mail appear in the header', async () => {
  const { page, press } = player;
  const miles = () => page.getByTitle('Miles').textContent();
  gameServer.switches.mail({ special_amount: 5, subject: 'A gift' });
  expect(await miles()).toBe('10');
  gameServer.switches.mail({ special_amount: 1, subject: 'Another one' });
  await page.getByRole('button', { name: 'Inbox' }).click();
  const other = page.getByRole('button', { name: 'Another one' });
  await other.click();
  await press('Claim');
  const gift = page.getByRole('button', { name: 'A gift' });
  await gift.click();
  const deletion = page.getByRole('button', { name: 'Delete', exact: true });
  expect(await deletion.isDisabled()).toBe(true);
  // If another mail arrives while the player reads, Space must not press "Delete read".
  await page.getByText('Good luck!').click();
  gameServer.switches.mail({ subject: 'The third one' });
  await page.getByRole('button', { name: 'The third one' }).waitFor();
  await page.keyboard.press('Space');

  gameServer.switches.refuse({ path: '/v1/reward-mails/claim' });
  await press('Claim');
  await page.getByText('Could not claim the reward.').waitFor();
  await press('Claim');
  await page.getByText('Claimed').waitFor();
  await deletion.press('Enter');
  await gift.waitFor({ state: 'detached' });
  // A second Enter, pressed by mistake, must not press "Delete read".
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await expect.poll(miles).toBe('16');
  await page.getByRole('button', { name: 'Inbox' }).click();
  await other.waitFor();
  await page.keyboard.press('Escape');
});

test("the company pays only once for a new name, even if the server's answer is lost and the page reloads", async () => {
  const { page, press, reload } = player;
  onTestFinished(() => void gameServer.switches.calm({}));
  gameServer.switches.grant({ economy: { balance: 1_000_000 } });
  await reload();
  await page.getByText('$1,000,000').waitFor();
  gameServer.switches.refuse({ path: '/v1/account/rename', inner_code: 'NAME_TAKEN' });
  const company = page.getByTitle('Rename Airline');
  await company.click();
  await page.getByLabel('New airline name').fill('Skylark Airs');
  await page.keyboard.press('Enter');
  await page.getByText('This name is already taken.').waitFor();
  // The player can correct the refused name without another click.
  await page.keyboard.press('Backspace');
  gameServer.switches.drop({ path: '/v1/account/rename', count: 1000 });
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Check result' }).waitFor();

  await reload();
  // The new name is shown before the server's answer has come.
  await expect.poll(() => company.textContent()).toContain('Skylark Air');
  await company.click();
  await page.getByRole('button', { name: 'Check result' }).waitFor();
  // From here on the server answers again, and the game repeats its request by itself.
  gameServer.switches.calm({});
  await page.getByRole('dialog', { name: 'your request went through' }).waitFor();
  await press('OK');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByText('$700,000').waitFor();
});

test('a screen whose code could not be loaded opens after the player has pressed "Retry"', async () => {
  const { page, press, reload } = player;
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Network.enable');
  await devtools.send('Network.setBlockedURLs', { urls: ['*CompetitiveMission*'] });
  await reload();
  await press('Contracts');
  await page.getByText('This section could not be displayed').waitFor();
  await devtools.send('Network.setBlockedURLs', { urls: [] });
  await press('Retry');
  await page.getByRole('tab', { name: 'Global Contracts' }).waitFor();
});

test('after the page has crashed, the player is back in the game, and not on the title screen', async () => {
  const { page, attach } = player;
  const devtools = await page.context().newCDPSession(page);
  devtools.send('Page.crash').catch(() => undefined);
  await page.waitForEvent('crash');
  const next = await attach();
  await next.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
});
