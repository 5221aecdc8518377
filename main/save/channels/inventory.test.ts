/*
 * Checks how the player's items are stacked, used and sold, through requests from a simulated
 * page. The stacks are compared directly in the table, since an emptied stack must vanish instead
 * of staying with quantity 0.
 */
import { beforeEach, expect, test } from 'vitest';
import { createSaveWithSimulatedPage } from '../../shell/testSaveWithSimulatedPage.ts';

let page: ReturnType<typeof createSaveWithSimulatedPage>;
beforeEach(() => {
  page = createSaveWithSimulatedPage();
});
/**
 * `raw` returns each row as an array, here [item_id, quantity].
 */
const held = () => page.gameState.prepare('SELECT item_id, quantity FROM inventory').raw().all();

test('equal items share one stack, which is deleted with its last item', async () => {
  for (const item_id of ['any', 'other', 'any']) {
    page.request('inventory:add-item', { item_id, source: 'DROP' });
    // Gives each item its own time. 'any' was acquired first and adding to its stack doesn't renew
    // the date, so 'other' is listed as newer.
    await page.clock.advance(1000);
  }
  expect(page.request('inventory:get-all')).toMatchObject([{ item_id: 'other' }, { item_id: 'any', quantity: 2 }]);
  expect([1, 2, 3].map(() => page.request('inventory:use-item', 'any'))).toEqual([true, true, false]);
  expect(held()).toEqual([['other', 1]]);
});

test.each([
  ['ITM_REG_JP', 5, 3, []],
  ['ITM_REG_JP', 2, 2, [['ITM_REG_JP', 1]]],
  ['ITM_REG_JP', -2, 1, [['ITM_REG_JP', 2]]],
  ['ITM_REG_JP', undefined, 1, [['ITM_REG_JP', 2]]],
  ['not in the catalogue', 1, null, [['not in the catalogue', 3]]],
])(
  'the player can sell only items from the catalogue, and no more than they own (item: %s, owned: 3, asked to sell: %s, sold: %s)',
  (itemId, count, sold, left) => {
    page.gameState
      .prepare("INSERT INTO inventory (item_id, quantity, acquired_at, source) VALUES (?, 3, '', 'DROP')")
      .run(itemId);
    const one = page.reference.items.getAll().find(({ item_id }) => item_id === itemId)?.sell_price;
    // A refused sale stays null. Otherwise the price counts for the items really taken: asking for
    // 5 of 3 sells 3, and -2 or no count sells 1.
    expect(page.request('inventory:sell-item', itemId, count)).toBe(sold && sold * Number(one));
    expect(held()).toEqual(left);
  },
);

test("an item that the player doesn't own can't be sold", () => {
  expect(page.request('inventory:sell-item', 'ITM_REG_JP')).toBeNull();
});
