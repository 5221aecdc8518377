/** The catalogue of items, and the items that the player owns. */
import type { SqliteBoolean } from './columnTypes.ts';

export type ItemType = 'GENERAL' | 'REGIONAL' | 'BLUEPRINT' | 'LIMITED';
export type ItemGrade = 'C' | 'B' | 'A' | 'S';

/** The kinds of items of type "GENERAL". Each key is an item's `category`, and its value the item's `effect_type`. */
export const couponKinds = {
  FUEL: 'FUEL_DISCOUNT',
  MAINT_COST: 'MAINT_COST_DISCOUNT',
  MAINT_TIME: 'MAINT_TIME_DISCOUNT',
  XP_BOOST: 'XP_BOOST',
  DISCOUNT: 'DISCOUNT_AIRCRAFT',
} as const;
export type CouponKind = keyof typeof couponKinds;
export type ItemEffect = (typeof couponKinds)[CouponKind];

/** Holds a value for each `CouponKind`, and undefined for all other categories of items. */
export type ValuePerCouponKind<Value> = Readonly<Record<CouponKind, Value> & Partial<Record<string, Value>>>;

/** Table `item_definitions` of the catalogue. */
export type ItemDefinition = {
  readonly item_id: string;
  readonly item_type: ItemType;
  /** A `CouponKind` if the item is of type "GENERAL". */
  readonly category: string | null;
  readonly grade: ItemGrade | null;
  /** The region that an item of type "REGIONAL" belongs to. Null for all other items. */
  readonly region_code: string | null;
  /** Null or 0 when the grade decides the price. */
  readonly buy_price: number | null;
  readonly sell_price: number | null;
  /** An `ItemEffect` if the item is of type "GENERAL". */
  readonly effect_type: string | null;
  readonly effect_value: number | null;
  readonly drop_weight: number;
  /** 1 when the item can still be found or bought. */
  readonly in_use: SqliteBoolean;
  readonly name_kr: string;
  readonly name_en: string;
  readonly name_jp: string;
  readonly description: string;
  readonly description_en: string;
  readonly description_jp: string;
};

/** A row of table `inventory`: a stack of identical items. */
export type InventoryRow = {
  readonly id: number;
  readonly item_id: string;
  readonly quantity: number;
  readonly acquired_at: string;
  readonly source: ItemAcquisitionMethod;
};

export type ItemAcquisitionMethod = 'SERVER_SYNC' | 'LEGACY_MIGRATION' | 'AI_MISSION' | 'DROP';
