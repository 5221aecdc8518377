/** Takes the screenshots at the top of the README from the running game: `npm run node tools/readme/build.ts`. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { type PlayerWithCompany, startGameAndFoundCompany } from '../../e2e/startGameAndFoundCompany.ts';
import { createAircraft } from '../../gameServer/fleet/createAircraft.ts';
import { startGameServer } from '../../gameServer/startGameServer.ts';
import { findBackendAddress, startFlight } from '../../simulatedFlight/startFlight.ts';
import { runBuildSteps } from '../buildSteps.mjs';
import '../testSetup/forceVirtualScreen.ts';

/** The aircraft in the screenshots: the registration of each, and the id of its type. */
const fleet = { HL8302: 'AL003', HL5240: 'TP011', HL5118: 'TP001', HL2062: 'MP001', HL7224: 'JT006' };

const take = async (page: Page, name: string): Promise<void> => {
  // Waits until everything that slides onto the screen has reached its place.
  await wait(2500);
  await page.screenshot({ path: path.join(import.meta.dirname, `${name}.jpg`), type: 'jpeg', quality: 80 });
};

const flyHalfway = async ({ home, page, press }: PlayerWithCompany): Promise<void> => {
  await press('Contracts');
  await page.locator('.offer:not([aria-disabled="true"])').first().click();
  await press('Accept Contract');
  const title = (await page.locator('.flight-header h1').textContent()) ?? '';
  const [, from = '', to = ''] = /(\w+) → (\w+)/.exec(title) ?? [];
  const flight = await startFlight({ from, to, aircraft: 'C172', simRate: 200, parkedSec: 3 }, findBackendAddress(home));
  await page.locator('.active-mission .phase-row .done').getByText('Takeoff').waitFor({ timeout: 0 });
  await wait(8000);
  await flight.order({ simRate: 1 });
  // Waits until the distance and the time on the right are up to date: they change only every ten seconds.
  await wait(10_000);
};

const takeAll = async (folder: string): Promise<void> => {
  const gameServer = await startGameServer({ folder, survivesPowerCut: false, autoSignIn: true });
  try {
    const captain = await startGameAndFoundCompany(gameServer, 'Larkspur Air');
    try {
      const player = gameServer.switches.log().find(({ google_sub }) => google_sub !== null)?.google_sub ?? '';
      gameServer.change(player, ({ game, reference }) => {
        for (const [registration, id] of Object.entries(fleet)) {
          const type = reference.aircraft.getById(id);
          if (type) game.aircraft.push({ ...createAircraft(type, { at: 'RKPU', registration }), hub_visited_ever: 1 });
        }
      });
      const { page, press, reload } = captain;
      await page.evaluate(() => window.gameStateAPI.saveUser({ assigned_aircraft_id: 1, tutorial_step: 99 }));
      await reload();
      await take(page, 'home');
      await press('Aircraft');
      await take(page, 'hangar');
      await press('← Back');
      await flyHalfway(captain);
      await take(page, 'flight');
    } finally {
      await captain.leave();
    }
  } finally {
    await gameServer.close();
  }
};

if (!(await runBuildSteps('pack'))) process.exit(1);
const folder = mkdtempSync(path.join(tmpdir(), 'readme-'));
try {
  await takeAll(folder);
} finally {
  rmSync(folder, { recursive: true });
}
