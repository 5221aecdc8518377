/**
 * Computes what an airport's shop charges for an item, and what it pays when the player sells one. Amounts are in whole dollars.
 */
import type { ItemDefinition, ValuePerCouponKind } from '../records/items.ts';

/** The prices by grade, for items without a price of their own. */
const BUY_PRICE: Readonly<Record<string, number>> = { C: 1000, B: 4000, A: 12_000, S: 30_000 };
const GENERAL_SELL_PRICE: Readonly<Record<string, number>> = { C: 200, B: 500, A: 1500, S: 4000 };

export const getItemBuyPrice = ({ buy_price, grade }: Pick<ItemDefinition, 'buy_price' | 'grade'>): number =>
  buy_price && buy_price > 0 ? buy_price : (BUY_PRICE[grade ?? 'C'] ?? 1000);

/** Returns what a shop pays for the item, or 0 when no shop buys it. */
export const getSellPrice = ({
  sell_price,
  item_type,
  grade,
}: Pick<ItemDefinition, 'sell_price' | 'item_type' | 'grade'>): number => {
  if (sell_price && sell_price > 0) return sell_price;
  return item_type === 'GENERAL' && grade ? (GENERAL_SELL_PRICE[grade] ?? 0) : 0;
};

const takesShareOff: ValuePerCouponKind<boolean> = {
  FUEL: true,
  MAINT_COST: true,
  DISCOUNT: true,
  MAINT_TIME: false,
  XP_BOOST: false,
};

/**
 * Returns how high a bill must be for a coupon to pay for itself, rounded up to thousands of dollars. Returns null for items that
 * lower no bill.
 */
export const calcCouponBreakEvenBill = (
  { category, effect_value: share }: Pick<ItemDefinition, 'category' | 'effect_value'>,
  price: number,
): number | null => (share && takesShareOff[category ?? ''] ? Math.ceil(price / share / 1000) * 1000 : null);

/** For each kind of item, whether the names of its items end in their grade, such as "Fuel Coupon S". */
export const hasGradeInName: ValuePerCouponKind<boolean> = {
  FUEL: true,
  MAINT_COST: true,
  MAINT_TIME: true,
  XP_BOOST: false,
  DISCOUNT: false,
};

/** Returns an item's name for screens that show its grade separately: "Fuel Coupon S" becomes "Fuel Coupon". */
export const stripGradeSuffix = (name: string): string => name.replace(/\s*[ABCS]$/, '');
