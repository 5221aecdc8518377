import { expect, test } from 'vitest';
import { changeAmount, groupDigits, readAmount } from './amountText.ts';

// "|" is the caret.
test.each([
  ['1234|', '1,234|'],
  ['1,2345|', '12,345|'],
  ['1|0,000', '1|0,000'],
  ['9|1,234', '9|1,234'],
  ['1,23|4,567,8', '12,3|45,678'],
  ['12,34,5|', '12,345|'],
  ['|', '|'],
  ['70000000|', '50,000,000|'],
  ['12a|', null],
  ['-5|', null],
])('what is typed as %s is shown as %s', (typed, shown) => {
  const read = readAmount(typed.replace('|', ''), typed.indexOf('|'), 50_000_000);
  const text = read && groupDigits(read.digits);
  expect(text && `${text.slice(0, read?.caret)}|${text.slice(read?.caret)}`).toBe(shown && (text === '' ? '' : shown));
});

test.each([
  ['1234,56', '1234'],
  ['1234.56', '1234'],
  ['1,234.5', '1234'],
  ['1,234,567', '1234567'],
  ['12,500', '12500'],
  ['１２３４', '1234'],
])('%s is %s dollars, typed sign by sign or written at once', (text, digits) => {
  let field = { digits: '', typed: '' };
  for (const sign of text) {
    const shown = groupDigits(field.digits) + sign;
    field = changeAmount(field, shown, shown.length) ?? field;
  }
  expect(field.digits).toBe(digits);
  expect(changeAmount({ digits: '', typed: '' }, text, text.length)?.digits).toBe(digits);
});

test('what was typed before the amount was changed otherwise counts no more', () => {
  const typed = '1234,5';
  expect(changeAmount({ digits: '', typed }, '7', 1)?.digits).toBe('7');
  expect(changeAmount({ digits: '1234', typed }, '1,23', 4)?.digits).toBe('123');
});

test('a digit can be put in front of an amount that is there', () => {
  expect(changeAmount({ digits: '500000', typed: '500000' }, '1500,000', 1)).toMatchObject({ digits: '1500000', caret: 1 });
});
