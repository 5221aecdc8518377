import { expect, onTestFinished, test, vi } from 'vitest';
import { findBackend, startFlight } from '../backend/startFlight.ts';
import { startTestSandbox } from '../sandbox/testSandbox.ts';
import { foundCompany } from './company.ts';
import { findFaults } from './layout.ts';

const sandbox = await startTestSandbox({ autoSignIn: true });

/** Whole dollars, such as "+$1,234". */
const dollars = (text: string | null): number => Number(text?.replace(/[^\d]/g, ''));

test('a contract is accepted, flown and paid, and the player sees what the server has booked', async () => {
  const { page, press, reload, home, leave } = await foundCompany(sandbox, 'Larkspur');
  onTestFinished(leave);
  await page.evaluate(() => window.gameStateAPI.saveUser({ assigned_aircraft_id: 1 }));
  await reload();
  await press('Contracts');

  const offers = page.locator('.offer');
  await offers.first().waitFor();
  const distances = (await offers.allTextContents()).map((text) => dollars(/([\d,]+) NM/.exec(text)?.[1] ?? '99999'));
  await offers.nth(distances.indexOf(Math.min(...distances))).click();
  await press('Accept Contract');
  const [, from = '', to = ''] = /(\w+) → (\w+)/.exec((await page.locator('.flight-header h1').textContent()) ?? '') ?? [];
  const before = await page.evaluate(() => window.gameStateAPI.loadSync()?.user?.balance ?? 0);
  const flight = { from, to, aircraft: 'C172', simRate: 1000, parkedSec: 3 };
  // The backend may still be starting.
  await vi.waitFor(() => startFlight(flight, findBackend(home)), { interval: 300 });

  await page.getByRole('button', { name: 'Submit Completion Report' }).click({ timeout: 0 });
  await page.getByRole('heading', { name: 'Contract Complete!' }).waitFor();
  const rest = () => page.evaluate(() => window.gameStateAPI.loadSync()?.user);
  const earned = ((await rest())?.balance ?? 0) - before;
  expect(earned).toBeGreaterThan(0);
  await expect.poll(async () => dollars(await page.locator('.completion output').textContent())).toBe(earned);
  expect(await findFaults(page)).toEqual([]);

  await press('OK');
  await page.getByRole('button', { name: 'Contracts', exact: true }).waitFor();
  expect(await rest()).toMatchObject({ current_airport_icao: to, total_flights: 1, active_mission_json: null });
});
