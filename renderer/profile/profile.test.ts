import { expect, test } from 'vitest';
import type { InventoryRow, ItemDefinition } from '../../rules/records/items.ts';
import { RATING_DEFS } from '../../rules/staff/playerLicenceRatings.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { hasAvailableCheckRideRating } from './checkRideAvailability.ts';
import { countFlightsByRoute } from './flownRoutes.ts';
import { joinInventoryWithItemCatalogue } from './inventory.ts';

test.each([
  [4, 0, false],
  [5, 0, true],
  [5, 1, false],
  [10, 1, true],
  [25, 3, true],
  [50, 4, false],
])('a pilot at level %d who holds rating %d can take another check ride: %s', (level, held, isOpen) => {
  expect(hasAvailableCheckRideRating(RATING_DEFS, level, held)).toBe(isOpen);
});

test('the inventory lists the player’s items in their stored order, without empty stacks and unknown items', () => {
  const items = ['a', 'b', 'c'].map((item_id) => castPartialObject<ItemDefinition>({ item_id }));
  const stack = (id: number, item_id: string, quantity: number) => castPartialObject<InventoryRow>({ id, item_id, quantity });
  const owned = joinInventoryWithItemCatalogue(items, [
    stack(4, 'c', 2),
    stack(3, 'b', 0),
    stack(2, 'unknown', 1),
    stack(1, 'a', 1),
  ]);
  expect(owned).toEqual([
    { item_id: 'c', quantity: 2, inv_id: 4 },
    { item_id: 'a', quantity: 1, inv_id: 1 },
  ]);
});

test('flights in both directions between two airports count as one route', () => {
  const flights = ['RKPU RKPC', 'RKPC RKPU', 'RKPU RKPU', 'RKPC RJTT'].map((route) => {
    const [dep = '', arr = ''] = route.split(' ');
    return { dep, arr };
  });
  expect(countFlightsByRoute(flights)).toEqual([
    { ends: ['RJTT', 'RKPC'], count: 1 },
    { ends: ['RKPC', 'RKPU'], count: 2 },
  ]);
});
