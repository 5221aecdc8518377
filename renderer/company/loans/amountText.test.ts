import { expect, test } from 'vitest';
import { groupDigits, readAmount } from './amountText.ts';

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
