/** Answers the page's calls about the player's items, which are kept in stacks. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import type { InventoryRow, ItemAcquisitionMethod } from '../../../rules/records/items.ts';
import type { Clock } from '../../clock.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';

type Stack = Pick<InventoryRow, 'id' | 'quantity'>;

/** Returns the item's stack, or the first one if an old save has several stacks of this item. */
const findStack = (db: Database, itemId: string): Stack | undefined =>
  db.prepare<[string], Stack>('SELECT id, quantity FROM inventory WHERE item_id = ? ORDER BY id').get(itemId);

/** Adds one item. Any item id is accepted, because the server might know items that the catalogue lacks. */
export const addInventoryItem = (db: Database, itemId: string, source: ItemAcquisitionMethod, now: number): void => {
  const stack = findStack(db, itemId);
  if (stack) {
    db.prepare('UPDATE inventory SET quantity = quantity + 1 WHERE id = ?').run(stack.id);
    return;
  }
  db.prepare('INSERT INTO inventory (item_id, quantity, acquired_at, source) VALUES (?, 1, ?, ?)').run(
    itemId,
    new Date(now).toISOString(),
    source,
  );
};

/** Takes up to `count` items from the stack. Returns how many were taken, or null when there is no stack. */
const takeInventoryItems = (db: Database, itemId: string, count: number): number | null => {
  const stack = findStack(db, itemId);
  if (!stack) return null;
  if (count < stack.quantity) {
    db.prepare('UPDATE inventory SET quantity = quantity - ? WHERE id = ?').run(count, stack.id);
    return count;
  }
  db.prepare('DELETE FROM inventory WHERE id = ?').run(stack.id);
  return stack.quantity;
};

export interface InventoryServices {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb'>;
  readonly reference: Pick<ReferenceQueries, 'items'>;
  readonly clock: Pick<Clock, 'now'>;
}

export const createInventoryHandlers = ({ save, reference, clock }: InventoryServices) => {
  const { getGameStateDb } = save;
  return {
    'inventory:get-all': () =>
      getGameStateDb().prepare<[], InventoryRow>('SELECT * FROM inventory ORDER BY acquired_at DESC').all(),
    'inventory:add-item': ({ item_id, source }) => {
      addInventoryItem(getGameStateDb(), item_id, source, clock.now());
      return true;
    },
    'inventory:use-item': (itemId) => takeInventoryItems(getGameStateDb(), itemId, 1) !== null,
    'inventory:sell-item': (itemId, count = 1) => {
      const item = reference.items.getAll().find(({ item_id }) => item_id === itemId);
      const sold = item ? takeInventoryItems(getGameStateDb(), itemId, Math.max(1, count)) : null;
      return sold === null ? null : sold * (item?.sell_price ?? 0);
    },
  } satisfies Partial<PageCallHandlers>;
};
