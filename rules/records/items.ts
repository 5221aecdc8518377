/** The item catalogue and the player's stacks. */
import type { Flag } from './columns.ts';

export type ItemType = 'GENERAL' | 'REGIONAL' | 'BLUEPRINT' | 'LIMITED';
export type ItemGrade = 'C' | 'B' | 'A' | 'S';

/** Table `item_definitions` of the catalogue. */
export type ItemDefinition = {
  readonly item_id: string;
  readonly item_type: ItemType;
  /** Of general items: "DISCOUNT", "FUEL", "MAINT_COST", "MAINT_TIME", "XP_BOOST" and others. */
  readonly category: string | null;
  readonly grade: ItemGrade | null;
  /** Of regional items. */
  readonly region_code: string | null;
  /** Null or 0 when the grade decides the price. */
  readonly buy_price: number | null;
  readonly sell_price: number | null;
  /** "FUEL_DISCOUNT", "XP_BOOST", "MAINT_COST_DISCOUNT", "MAINT_TIME_DISCOUNT" and others. */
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
