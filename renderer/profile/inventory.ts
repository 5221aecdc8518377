/** Reads the player's items, each stack with its entry from the catalogue. */
import { useCallback, useEffect, useState } from 'react';
import type { InventoryRow, ItemDefinition } from '../../rules/records/items.ts';
import type { InventoryEntry } from '../market/items/InventoryItemDetails.tsx';
import { usePlayerStore } from '../state/playerStore.ts';

/** Adds the item's catalogue entry to each stack. Empty stacks and unknown items are left out. */
export const joinInventoryWithItemCatalogue = (
  items: readonly ItemDefinition[],
  rows: readonly InventoryRow[],
): readonly InventoryEntry[] => {
  const byId = new Map(items.map((item) => [item.item_id, item]));
  return rows.flatMap(({ id, item_id, quantity }) => {
    const item = byId.get(item_id);
    return item && quantity > 0 ? [{ ...item, quantity, inv_id: id }] : [];
  });
};

export const useInventory = () => {
  const balance = usePlayerStore((player) => player.balance);
  const [entries, setEntries] = useState<readonly InventoryEntry[]>([]);
  const load = useCallback(async () => {
    try {
      const [items, rows] = await Promise.all([window.itemsAPI.getAll(), window.inventoryAPI.getAll()]);
      setEntries(joinInventoryWithItemCatalogue(items, rows));
    } catch (error) {
      console.warn('[profile] no inventory:', error);
    }
  }, []);
  // The balance changes when an item is bought or sold elsewhere, so the items are read again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `balance` only decides when the items are read
  useEffect(() => void load(), [load, balance]);
  return { entries, load };
};
