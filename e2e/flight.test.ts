import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../gameServer/testGameServer.ts';
import { findBackendAddress, startFlight } from '../simulatedFlight/startFlight.ts';
import { findVisibleFaults } from './findVisibleFaults.ts';
import { startGameAndFoundCompany } from './startGameAndFoundCompany.ts';

const gameServer = await startTestGameServer({ autoSignIn: true });

/** Returns the whole dollars of a text such as "+$1,234". */
const dollars = (text: string | null): number => Number(text?.replace(/[^\d]/g, ''));

test('after a flight, the game shows exactly the pay that the company has received', async () => {
  const { page, press, reload, home, leave } = await startGameAndFoundCompany(gameServer, 'Larkspur');
  onTestFinished(leave);
  await page.evaluate(() => window.gameStateAPI.saveUser({ assigned_aircraft_id: 1 }));
  await reload();
  const saved = () => page.evaluate(() => window.gameStateAPI.loadSync()?.user);
  const acceptShortest = async () => {
    await press('Contracts');
    // Leaves out the offers that the player's pilot rating doesn't allow.
    const offers = page.locator('.offer:not([aria-disabled="true"])');
    await offers.first().waitFor();
    const distances = (await offers.allTextContents()).map((text) => dollars(/([\d,]+) NM/.exec(text)?.[1] ?? '99999'));
    await offers.nth(distances.indexOf(Math.min(...distances))).click();
    await press('Accept Contract');
    const [, from = '', to = ''] = /(\w+) → (\w+)/.exec((await page.locator('.flight-header h1').textContent()) ?? '') ?? [];
    return { from, to };
  };
  // The simulator's backend might still be starting, so the call is repeated until the backend answers.
  const fly = (way: { from: string; to: string }) =>
    vi.waitFor(() => startFlight({ ...way, aircraft: 'C172', simRate: 1000, parkedSec: 3 }, findBackendAddress(home)), {
      interval: 300,
    });

  await press('Contracts');
  await page.locator('.offer').first().waitFor();
  await page.locator('.coming-in').waitFor({ state: 'detached' });
  await press('Sort');
  await press('Reward');
  const slidingIn = (cards: Element[]) =>
    cards.filter((card) => card.getAnimations().some((each) => each instanceof CSSAnimation)).length;
  // Only new cards slide in. Cards that were only sorted must not slide in again.
  expect(await page.locator('.offer').evaluateAll(slidingIn)).toBe(0);
  await page.getByRole('button', { name: 'Back' }).click();

  const before = (await saved())?.balance ?? 0;
  const way = await acceptShortest();
  await fly(way);
  await page.getByRole('button', { name: 'Submit Completion Report' }).click({ timeout: 0 });
  const result = page.getByRole('heading', { name: 'Contract Complete!' });
  await result.waitFor();
  const earned = ((await saved())?.balance ?? 0) - before;
  expect(earned).toBeGreaterThan(0);
  await expect.poll(async () => dollars(await page.locator('.completion output').textContent())).toBe(earned);
  expect(await findVisibleFaults(page)).toEqual([]);

  await press('OK');
  await page.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
  expect(await saved()).toMatchObject({ current_airport_icao: way.to, total_flights: 1, active_mission_json: null });

  // Only old saves contain round trips. So the test turns this new mission into one.
  const { from, to } = await acceptShortest();
  await vi.waitFor(async () => {
    await page.evaluate(async () => {
      const { active_mission_json, active_mission_progress_json } = window.gameStateAPI.loadSync()?.user ?? {};
      const mission = JSON.stringify({ ...JSON.parse(active_mission_json ?? ''), isRoundTrip: true });
      await window.gameStateAPI.saveActiveMission(mission, 'IDLE', active_mission_progress_json ?? '');
    });
    await reload();
    // Before it reloads, the page might save its own mission over the changed one, since the simulator is still connected. In
    // that case, `vi.waitFor` repeats all this.
    expect((await saved())?.active_mission_json).toContain('"isRoundTrip":true');
  });
  await press('Contracts');
  await fly({ from, to });
  await page.locator('.active-mission .phase-row .done').getByText('Stopover').waitFor({ timeout: 0 });
  await fly({ from: to, to: from });
  await page.getByText('LEG 2/2').waitFor({ timeout: 0 });
  await page.locator('.mission-map .end-label.to').getByText(from).waitFor();
  expect(await result.count()).toBe(0);
});
