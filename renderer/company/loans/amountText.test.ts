import { expect, test } from 'vitest';
import { editAmountText, groupDigits, readAmount } from './amountText.ts';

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
])('an amount typed as %s is shown as %s, where "|" is the caret', (typed, shown) => {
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
])('the text %s means %s dollars, whether it is typed or pasted', (text, digits) => {
  let field = { digits: '', typed: '' };
  for (const sign of text) {
    const shown = groupDigits(field.digits) + sign;
    field = editAmountText(field, shown, shown.length) ?? field;
  }
  expect(field.digits).toBe(digits);
  expect(editAmountText({ digits: '', typed: '' }, text, text.length)?.digits).toBe(digits);
});

test('after the player has cleared or shortened an amount, the cents that were typed earlier are forgotten', () => {
  const typed = '1234,5';
  expect(editAmountText({ digits: '', typed }, '7', 1)?.digits).toBe('7');
  expect(editAmountText({ digits: '1234', typed }, '1,23', 4)?.digits).toBe('123');
});

test('when the player types a 1 in front of 500,000, the amount becomes 1,500,000', () => {
  expect(editAmountText({ digits: '500000', typed: '500000' }, '1500,000', 1)).toMatchObject({ digits: '1500000', caret: 1 });
});
