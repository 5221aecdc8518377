/** The item catalogue and the player's own items. */
import type { InventoryRow, InventorySource, ItemDefinition, ItemType } from '../rules/records/items.ts';
import { number, optional, record, text } from './checks.ts';
import { answersWith, noArguments, request, takesArguments, type UncheckedArgument } from './table.ts';

export const itemsAPI = {
  getAll: request('items:get-all', noArguments, answersWith<readonly ItemDefinition[]>()),
  getByType: request(
    'items:get-by-type',
    takesArguments<[type: UncheckedArgument<ItemType, string>]>(text),
    answersWith<readonly ItemDefinition[]>(),
  ),
  getByRegion: request(
    'items:get-by-region',
    takesArguments<[regionCode: string]>(text),
    answersWith<readonly ItemDefinition[]>(),
  ),
} as const;

export const inventoryAPI = {
  /** Returns all items of the player, the newest first. */
  getAll: request('inventory:get-all', noArguments, answersWith<readonly InventoryRow[]>()),
  addItem: request(
    'inventory:add-item',
    takesArguments<[payload: { readonly item_id: string; readonly source: InventorySource }]>(record),
    answersWith<true>(),
  ),
  /** Removes one item of this kind. Returns false when the player has none. */
  useItem: request('inventory:use-item', takesArguments<[item_id: string]>(text), answersWith<boolean>()),
  /**
   * Removes up to `qty` items of this kind from the save. Returns their sale price, which isn't added to the balance, or null
   * when the player has none.
   */
  sellItem: request(
    'inventory:sell-item',
    takesArguments<[item_id: string, qty?: number]>(text, optional(number)),
    answersWith<number | null>(),
  ),
} as const;
