import { expect, test } from 'vitest';
import type { ItemDefinition } from '../../../rules/records/items.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

test('a player who has left the shop before the server refuses a sale reads that the sale has failed', async () => {
  await loadPage(null, { inventorySell: async () => ({ ok: false, code: 'CONFLICT', retryable: false, status: 409 }) });
  const { sellItem } = await import('./sellItems.ts');
  const { useWishOutcomes } = await import('../../state/wishOutcomes.ts');
  expect(await sellItem(castPartialObject<ItemDefinition>({ item_id: 'ITM_REG_KR' }))).toBe(false);
  expect(useWishOutcomes.getState().news).toEqual([expect.stringContaining('CONFLICT')]);
});
