/** The item catalogue and the player's own items. */
import type { InventoryRow, InventorySource, ItemDefinition, ItemType } from '../rules/records/items.ts';
import { number, optional, record, text } from './checks.ts';
import { answers, none, request, takes, type Unjudged } from './table.ts';

export const itemsAPI = {
  getAll: request('items:get-all', none, answers<readonly ItemDefinition[]>()),
  getByType: request('items:get-by-type', takes<[type: Unjudged<ItemType, string>]>(text), answers<readonly ItemDefinition[]>()),
  getByRegion: request('items:get-by-region', takes<[regionCode: string]>(text), answers<readonly ItemDefinition[]>()),
} as const;

export const inventoryAPI = {
  /** Returns all items of the player, the newest first. */
  getAll: request('inventory:get-all', none, answers<readonly InventoryRow[]>()),
  addItem: request(
    'inventory:add-item',
    takes<[payload: { readonly item_id: string; readonly source: InventorySource }]>(record),
    answers<true>(),
  ),
  /** Removes one item of this kind. Returns false when the player has none. */
  useItem: request('inventory:use-item', takes<[item_id: string]>(text), answers<boolean>()),
  /**
   * Removes up to `qty` items of this kind from the save. Returns their sale price, which isn't added to the balance, or null
   * when the player has none.
   */
  sellItem: request(
    'inventory:sell-item',
    takes<[item_id: string, qty?: number]>(text, optional(number)),
    answers<number | null>(),
  ),
} as const;
