/** What an item costs at an airport's shop, and what the shop pays for one. Whole dollars. */
import type { ByItemKind, ItemDefinition } from '../records/items.ts';

/** By grade, for items without a price of their own. */
const BUY_PRICE: Readonly<Record<string, number>> = { C: 1000, B: 4000, A: 12_000, S: 30_000 };
const GENERAL_SELL_PRICE: Readonly<Record<string, number>> = { C: 200, B: 500, A: 1500, S: 4000 };

export const getItemBuyPrice = ({ buy_price, grade }: Pick<ItemDefinition, 'buy_price' | 'grade'>): number =>
  buy_price && buy_price > 0 ? buy_price : (BUY_PRICE[grade ?? 'C'] ?? 1000);

/** 0 for an item that no shop takes. */
export const getSellPrice = ({
  sell_price,
  item_type,
  grade,
}: Pick<ItemDefinition, 'sell_price' | 'item_type' | 'grade'>): number => {
  if (sell_price && sell_price > 0) return sell_price;
  return item_type === 'GENERAL' && grade ? (GENERAL_SELL_PRICE[grade] ?? 0) : 0;
};

const takesShareOff: ByItemKind<boolean> = { FUEL: true, MAINT_COST: true, DISCOUNT: true, MAINT_TIME: false, XP_BOOST: false };

/** Above which bill it saves more than it costs at this price, in whole thousands. Null for what takes no share off one. */
export const worthBuyingFrom = (
  { category, effect_value: share }: Pick<ItemDefinition, 'category' | 'effect_value'>,
  price: number,
): number | null => (share && takesShareOff[category ?? ''] ? Math.ceil(price / share / 1000) * 1000 : null);

/** Of which kinds the names end in the grade. */
export const isNamedByGrade: ByItemKind<boolean> = {
  FUEL: true,
  MAINT_COST: true,
  MAINT_TIME: true,
  XP_BOOST: false,
  DISCOUNT: false,
};

/** The name of an item whose grade is shown beside it: "Fuel Coupon S" becomes "Fuel Coupon". */
export const stripGradeSuffix = (name: string): string => name.replace(/\s*[ABCS]$/, '');
