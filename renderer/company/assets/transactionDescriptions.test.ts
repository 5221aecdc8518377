import { expect, test } from 'vitest';
import { translateDescription } from './transactionDescriptions.ts';

test.each([
  ['(03-08)|ローン利息 -$3,000 · スタッフ給与 -$37', '(03-08)|대출 이자 -$3,000 · 직원 급여 -$37'],
  ['Kodiak 100 (HL5118) Remaining life 51%', 'Kodiak 100 (HL5118) 잔여 수명 51%'],
  ['RKPU→RKPC|C172|연료비 -$12', 'RKPU→RKPC|C172|연료비 -$12'],
  ['Fuel Coupon', 'Fuel Coupon'],
])('a transaction’s stored description "%s" is shown as "%s" in Korean', (stored, shown) => {
  expect(translateDescription(stored)).toBe(shown);
});
