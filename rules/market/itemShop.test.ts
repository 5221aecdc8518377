import { expect, test } from 'vitest';
import { calcCouponBreakEvenBill, getItemBuyPrice, getSellPrice, stripGradeSuffix } from './itemShop.ts';

test.each([
  [2500, 'S', 2500],
  [0, 'S', 30_000],
  [null, 'B', 4000],
  [null, null, 1000],
] as const)(
  'an item costs its listed price, or else the usual price for its grade (listed price: %s, grade: %s, the player pays: %d)',
  (buy_price, grade, price) => {
    expect(getItemBuyPrice({ buy_price, grade })).toBe(price);
  },
);

test.each([
  ['REGIONAL', 900, null, 900],
  ['GENERAL', 0, 'A', 1500],
  ['GENERAL', 0, null, 0],
  ['REGIONAL', 0, 'A', 0],
  ['BLUEPRINT', null, 'S', 0],
] as const)(
  'the shop buys an item at its listed price, or else at a price for its type and grade (type: %s, listed price: %s, grade: %s, the shop pays: %d)',
  (item_type, sell_price, grade, price) => {
    expect(getSellPrice({ item_type, sell_price, grade })).toBe(price);
  },
);

test.each([
  ['Fuel Coupon S', 'Fuel Coupon'],
  ['연료 쿠폰C', '연료 쿠폰'],
  ['Travel Pass', 'Travel Pass'],
])('an item\'s name is shown without the grade: "%s" becomes "%s"', (name, shown) => {
  expect(stripGradeSuffix(name)).toBe(shown);
});

test.each([
  ['DISCOUNT', 0.1, 3200, 32_000],
  ['FUEL', 0.35, 30_000, 86_000],
  ['XP_BOOST', 1.2, 1000, null],
  ['REGIONAL', null, 500, null],
] as const)(
  'a coupon pays for itself if the bill is high enough (type: %s, effect: %s, price: %d dollars, lowest bill: %s)',
  (category, effect_value, price, from) => {
    expect(calcCouponBreakEvenBill({ category, effect_value }, price)).toBe(from);
  },
);
