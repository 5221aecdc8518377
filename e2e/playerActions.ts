/** Uses the company's screens as a player would: presses their buttons, and reads what the game says. */
import type { Locator, Page } from 'playwright-core';

export interface ActionResult {
  /** Null when the player's action succeeded. Otherwise the text with which the game refused it. */
  readonly refusal: string | null;
  /** The price in dollars that the game named before the player agreed. */
  readonly price: number;
}

const refused = (refusal: string): ActionResult => ({ refusal: refusal.trim(), price: 0 });
const done = (price = 0): ActionResult => ({ refusal: null, price });

/** Returns the first amount in a text, such as 1234 for "You pay −$1,234." */
export const readDollars = (text: string | null): number => Number(/\$([\d,]+)/.exec(text ?? '')?.[1]?.replaceAll(',', '') ?? 0);

export const createPlayerActions = (page: Page) => {
  const dialog = page.locator('dialog[open]');
  const button = (name: string | RegExp, within: Page | Locator = page) =>
    within.getByRole('button', { name, exact: typeof name === 'string' }).filter({ visible: true });
  /** Waits until one of the elements is visible, and returns its index. */
  const see = async (...places: readonly Locator[]): Promise<number> => {
    const [first, ...others] = places.map((place) => place.filter({ visible: true }).first());
    await others
      .reduce((any, other) => any.or(other), first as Locator)
      .first()
      .waitFor();
    for (const [rank, place] of places.entries()) if (await place.filter({ visible: true }).first().isVisible()) return rank;
    return see(...places);
  };
  const card = (registration: string) => page.locator('.fleet-card').filter({ hasText: registration });

  const closes = async (): Promise<boolean> => {
    await page.keyboard.press('Escape');
    return dialog.waitFor({ state: 'detached', timeout: 1000 }).then(
      () => true,
      () => false,
    );
  };
  /** Returns to the home screen, and closes every dialog on the way. */
  const goHome = async (): Promise<void> => {
    const back = page.locator('.back').filter({ visible: true }).first();
    const way = page.locator('nav .way').first();
    while ((await see(dialog, back, way)) !== 2) {
      if ((await dialog.count()) > 0) {
        // The first Escape might only close a menu in the dialog. Dialogs that Escape doesn't close have to be answered.
        if ((await closes()) || (await closes())) continue;
        const answers = dialog.last().getByRole('button').filter({ visible: true });
        await answers
          .last()
          .click({ timeout: 1000 })
          .catch(() => undefined);
      } else await back.click({ timeout: 1000 }).catch(() => undefined);
    }
  };
  const open = async (screen: string): Promise<void> => {
    await goHome();
    await page.locator(`nav .way[data-leads-to="${screen}"]`).click();
  };

  const travel = async (icao: string, isWithAircraft: boolean): Promise<ActionResult> => {
    await open('map');
    await page.getByLabel('Find Airport').fill(icao);
    await page.keyboard.press('Enter');
    const popup = page.locator('.airport-popup');
    await page.locator('.maplibregl-marker:has(.found-place)').click();
    const go = popup.locator('footer .primary');
    if ((await see(go, popup.locator('footer .here, footer .hint'))) === 1 && !(await go.isVisible())) {
      return refused(await popup.locator('footer').innerText());
    }
    const companion = button('✈️ With Aircraft', popup);
    if (isWithAircraft && (await companion.isVisible())) await companion.click();
    if (await go.isDisabled()) return refused(await go.innerText());
    await go.click();
    const price = readDollars(await dialog.locator('dd', { hasText: '−$' }).innerText());
    await button('Confirm', dialog).click();
    const error = dialog.locator('.error');
    // If the player and the contract's aircraft are now at the departure airport, the home screen opens instead of the map.
    return (await see(error, page.getByText('— moved'), page.locator('nav .way'))) === 0
      ? refused(await error.innerText())
      : done(price);
  };

  /**
   * Opens this tab of the mission board. If the player already has a mission, the game shows that mission instead, and this
   * returns a refusal.
   */
  const openBoard = async (tab: string): Promise<ActionResult | null> => {
    await open('mission');
    const mission = page.locator('.flight-header');
    const list = button(/Back to list/);
    const boards = page.getByRole('tab', { name: tab, exact: true });
    const seen = await see(mission, list, boards);
    if (seen === 0) return refused(await mission.innerText());
    if (seen === 1) await list.click();
    // A click that quickly follows another one at the same position counts as a double click and does nothing. So it is repeated.
    while ((await boards.getAttribute('aria-selected')) !== 'true') await boards.click();
    return null;
  };
  const pickShortest = async (offers: Locator): Promise<void> => {
    // The first distance with a space before "NM" is the length of the flight. A global contract also names the distance to its
    // departure airport, but without the space.
    const miles = (await offers.allInnerTexts()).map((text) => Number(/([\d,]+) NM/.exec(text)?.[1]?.replace(',', '') ?? 1e6));
    await offers.nth(miles.indexOf(Math.min(...miles))).click();
  };
  const agree = async (bar: Locator): Promise<ActionResult> => {
    const yes = bar.locator('button:enabled');
    // Waits for an enabled button, or for the reason why it is disabled. While the game loads airports and aircraft, it shows
    // neither.
    if ((await see(yes, bar.locator('p'))) === 0) {
      await yes.click();
      const error = bar.locator('.error');
      // After the player has claimed a contract, the game shows the map instead of the mission.
      const seen = await see(error, page.locator('.flight-header'), page.getByLabel('Find Airport'));
      return seen === 0 ? refused(await error.innerText()) : done();
    }
    return refused(await bar.locator('div').innerText());
  };

  return {
    goHome,
    travel,
    accept: async (): Promise<ActionResult> => {
      const busy = await openBoard('General');
      if (busy) return busy;
      const offers = page.locator('.offer:not(.contract)').filter({ visible: true });
      if ((await see(offers, page.locator('.no-offers'))) === 1)
        return refused(await page.locator('.no-offers').filter({ visible: true }).innerText());
      await page.locator('.coming-in').waitFor({ state: 'detached' });
      const possible = offers.and(page.locator(':not([aria-disabled="true"])'));
      const chosen = (await possible.count()) > 0 ? possible : offers;
      await pickShortest(chosen);
      return agree(page.locator('.offer-detail:not(.contract-detail) > footer'));
    },
    /**
     * Claims a contract that the player's own aircraft can fly. If there is none, tries to claim another one, and returns the
     * reason why the game refuses it.
     */
    claim: async (): Promise<ActionResult> => {
      const busy = await openBoard('Global Contracts');
      if (busy) return busy;
      const contracts = page.locator('.offer.contract:enabled').filter({ visible: true });
      await contracts.first().waitFor();
      const own = button('My Aircraft');
      if (await own.isEnabled()) {
        await own.click();
        if ((await see(contracts, page.locator('.no-offers'))) === 1) await own.click();
      }
      await pickShortest(contracts);
      const bar = page.locator('.contract-detail > footer');
      await bar.waitFor();
      return agree(bar);
    },
    sitDown: async (registration: string): Promise<ActionResult> => {
      await open('company');
      await button(/Pilots/).click();
      const seat = dialog.locator('.crews li').filter({ hasText: registration }).locator('[data-seat^=CAPTAIN]');
      // If the player is already the captain of this aircraft, the button for the captain's seat says "fly myself".
      if ((await seat.innerText()).includes('fly myself')) return refused('fly myself');
      await seat.click();
      const myself = dialog.locator('.chooser, .seat').getByRole('button', { name: /👤/ }).last();
      if (await myself.isDisabled()) return refused(await myself.innerText());
      await myself.click();
      const error = dialog.getByRole('alert');
      const answer = dialog.locator('.success').filter({ hasText: /./ });
      return (await see(error, answer)) === 0 ? refused(await error.innerText()) : done(readDollars(await answer.innerText()));
    },
    maintain: async (registration: string): Promise<ActionResult> => {
      await open('hangar');
      const start = button(/Start Maintenance/, card(registration));
      await card(registration).waitFor();
      if ((await start.count()) === 0) return refused(await card(registration).locator('.doing').innerText());
      await start.click();
      const confirm = dialog.getByRole('button', { name: 'Start', exact: true });
      if ((await see(confirm, dialog.getByText('No maintenance is required'))) === 1) return refused(await dialog.innerText());
      const price = readDollars(await dialog.locator('dl').innerText());
      if (await confirm.isDisabled()) return refused((await dialog.locator('.error').allInnerTexts()).join());
      await confirm.click();
      const error = dialog.getByRole('alert');
      // Only the countdown of maintenance is in `.actions`. The countdown of a waiting crew is elsewhere on the card.
      const workshop = card(registration).locator('.actions .countdown');
      return (await see(error, workshop)) === 0 ? refused(await error.innerText()) : done(price);
    },
    /** Cancels the aircraft's maintenance. The player gets the price back. */
    cancelMaintenance: async (registration: string): Promise<void> => {
      await open('hangar');
      await button('Cancel', card(registration)).click();
      await button(/Start Maintenance/, card(registration)).waitFor();
    },
    moveHub: async (): Promise<ActionResult> => {
      await open('company');
      const hub = page.locator('.company-card').first();
      const move = button(/Current Hub|Transfer Hub/, hub);
      await move.waitFor();
      if (await move.isDisabled()) return refused(`${await move.innerText()} ${await hub.locator('footer p').innerText()}`);
      await move.click();
      const news = hub.locator('footer [role=status]');
      if ((await see(dialog, news)) === 1) return refused(await news.innerText());
      const confirm = dialog.locator('footer .primary');
      const price = readDollars(await dialog.locator('.price').innerText());
      const isRefund = /refund|receive/i.test(await dialog.locator('dl').innerText());
      if (await confirm.isDisabled()) return refused((await dialog.getByRole('alert').allInnerTexts()).join());
      await confirm.click();
      await news.waitFor();
      const text = await news.innerText();
      return (await news.getAttribute('class')) === 'error' ? refused(text) : done(isRefund ? -price : price);
    },
    abandon: async (): Promise<void> => {
      await open('mission');
      await button('Abandon Contract').click();
      await page.locator('.abandon .danger').click();
      await page.locator('.flight-header').filter({ visible: true }).waitFor({ state: 'detached' });
    },
  };
};
