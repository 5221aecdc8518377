import { expect, test } from 'vitest';
import { join } from './join.ts';

test('services can be joined into one object only if no two of their members have the same name', () => {
  const bank = { pay: () => 1, handlers: { a: 1 } };
  const shop = { sell: () => 2, handlers: { b: 2 } };
  expect(join(bank, shop).pay() + join(bank, shop).sell()).toBe(3);
  // @ts-expect-error both pay
  join(bank, { pay: () => 2 });
});
