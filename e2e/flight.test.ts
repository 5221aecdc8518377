import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestSandbox } from '../gameServer/testSandbox.ts';
import { findBackend, startFlight } from '../simulatedFlight/startFlight.ts';
import { foundCompany } from './company.ts';
import { findFaults } from './layout.ts';

const sandbox = await startTestSandbox({ autoSignIn: true });

/** Whole dollars, such as "+$1,234". */
const dollars = (text: string | null): number => Number(text?.replace(/[^\d]/g, ''));

test('contracts are accepted, flown and paid, there and back too, and the player sees what the server has booked', async () => {
  const { page, press, reload, home, leave } = await foundCompany(sandbox, 'Larkspur');
  onTestFinished(leave);
  await page.evaluate(() => window.gameStateAPI.saveUser({ assigned_aircraft_id: 1 }));
  await reload();
  const saved = () => page.evaluate(() => window.gameStateAPI.loadSync()?.user);
  const acceptShortest = async () => {
    await press('Contracts');
    // For some he lacks a rating.
    const offers = page.locator('.offer:not([aria-disabled="true"])');
    await offers.first().waitFor();
    const distances = (await offers.allTextContents()).map((text) => dollars(/([\d,]+) NM/.exec(text)?.[1] ?? '99999'));
    await offers.nth(distances.indexOf(Math.min(...distances))).click();
    await press('Accept Contract');
    const [, from = '', to = ''] = /(\w+) → (\w+)/.exec((await page.locator('.flight-header h1').textContent()) ?? '') ?? [];
    return { from, to };
  };
  // The backend may still be starting.
  const fly = (way: { from: string; to: string }) =>
    vi.waitFor(() => startFlight({ ...way, aircraft: 'C172', simRate: 1000, parkedSec: 3 }, findBackend(home)), {
      interval: 300,
    });

  await press('Contracts');
  await page.locator('.offer').first().waitFor();
  await page.locator('.coming-in').waitFor({ state: 'detached' });
  await press('Sort');
  await press('Reward');
  const slidingIn = (cards: Element[]) =>
    cards.filter((card) => card.getAnimations().some((each) => each instanceof CSSAnimation)).length;
  // Cards that only change places are there at once.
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
  expect(await findFaults(page)).toEqual([]);

  await press('OK');
  await page.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
  expect(await saved()).toMatchObject({ current_airport_icao: way.to, total_flights: 1, active_mission_json: null });

  // No offer of today leads back: only missions of old saves do.
  const { from, to } = await acceptShortest();
  await vi.waitFor(async () => {
    await page.evaluate(async () => {
      const { active_mission_json, active_mission_progress_json } = window.gameStateAPI.loadSync()?.user ?? {};
      const mission = JSON.stringify({ ...JSON.parse(active_mission_json ?? ''), isRoundTrip: true });
      await window.gameStateAPI.saveActiveMission(mission, 'IDLE', active_mission_progress_json ?? '');
    });
    await reload();
    // The page that is left may have saved its own once more: the simulator is still connected.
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
