import { expect, test } from 'vitest';
import { joinIntoOneObject } from './joinIntoOneObject.ts';

test('services can be joined into one object only if no two of their members have the same name', () => {
  const bank = { pay: () => 1, handlers: { a: 1 } };
  const shop = { sell: () => 2, handlers: { b: 2 } };
  expect(joinIntoOneObject(bank, shop).pay() + joinIntoOneObject(bank, shop).sell()).toBe(3);
  // @ts-expect-error both pay
  joinIntoOneObject(bank, { pay: () => 2 });
});
