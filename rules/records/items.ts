/** The item catalogue and the player's stacks. */
import type { Flag } from './columns.ts';

export type ItemType = 'GENERAL' | 'REGIONAL' | 'BLUEPRINT' | 'LIMITED';
export type ItemGrade = 'C' | 'B' | 'A' | 'S';

/** What general items are good for: their `category`, and the `effect_type` that goes with it. */
export const itemKinds = {
  FUEL: 'FUEL_DISCOUNT',
  MAINT_COST: 'MAINT_COST_DISCOUNT',
  MAINT_TIME: 'MAINT_TIME_DISCOUNT',
  XP_BOOST: 'XP_BOOST',
  DISCOUNT: 'DISCOUNT_AIRCRAFT',
} as const;
export type ItemKind = keyof typeof itemKinds;
export type ItemEffect = (typeof itemKinds)[ItemKind];

/** Something for each kind. Other items have categories of their own, for which there is nothing. */
export type ByItemKind<Value> = Readonly<Record<ItemKind, Value> & Partial<Record<string, Value>>>;

/** Table `item_definitions` of the catalogue. */
export type ItemDefinition = {
  readonly item_id: string;
  readonly item_type: ItemType;
  /** Of general items an `ItemKind`. */
  readonly category: string | null;
  readonly grade: ItemGrade | null;
  /** Of regional items. */
  readonly region_code: string | null;
  /** Null or 0 when the grade decides the price. */
  readonly buy_price: number | null;
  readonly sell_price: number | null;
  /** Of general items an `ItemEffect`. */
  readonly effect_type: string | null;
  readonly effect_value: number | null;
  readonly drop_weight: number;
  /** 1 when the item can drop. */
  readonly in_use: Flag;
  readonly name_kr: string;
  readonly name_en: string;
  readonly name_jp: string;
  readonly description: string;
  readonly description_en: string;
  readonly description_jp: string;
};

/** Table `inventory`: one stack. */
export type InventoryRow = {
  readonly id: number;
  readonly item_id: string;
  readonly quantity: number;
  readonly acquired_at: string;
  readonly source: InventorySource;
};

export type InventorySource = 'SERVER_SYNC' | 'LEGACY_MIGRATION' | 'AI_MISSION' | 'DROP';
