/** The item catalogue and the player's own items. */
import type { InventoryRow, ItemAcquisitionMethod, ItemDefinition, ItemType } from '../rules/records/items.ts';
import { absentOr, anyObject, number, text } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

export const itemsAPI = {
  getAll: requestChannel('items:get-all', noArguments, declareAnswerType<readonly ItemDefinition[]>()),
  getByType: requestChannel(
    'items:get-by-type',
    declareArguments<[type: UncheckedArgument<ItemType, string>]>(text),
    declareAnswerType<readonly ItemDefinition[]>(),
  ),
  getByRegion: requestChannel(
    'items:get-by-region',
    declareArguments<[regionCode: string]>(text),
    declareAnswerType<readonly ItemDefinition[]>(),
  ),
} as const;

export const inventoryAPI = {
  /** Returns all items of the player, the newest first. */
  getAll: requestChannel('inventory:get-all', noArguments, declareAnswerType<readonly InventoryRow[]>()),
  addItem: requestChannel(
    'inventory:add-item',
    declareArguments<[payload: { readonly item_id: string; readonly source: ItemAcquisitionMethod }]>(anyObject),
    declareAnswerType<true>(),
  ),
  /** Removes one item of this kind. Returns false when the player has none. */
  useItem: requestChannel('inventory:use-item', declareArguments<[item_id: string]>(text), declareAnswerType<boolean>()),
  /**
   * Removes up to `qty` items of this kind from the save. Returns their sale price, which isn't added to the balance, or null
   * when the player has none.
   */
  sellItem: requestChannel(
    'inventory:sell-item',
    declareArguments<[item_id: string, qty?: number]>(text, absentOr(number)),
    declareAnswerType<number | null>(),
  ),
} as const;
