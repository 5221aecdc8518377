import { existsSync, rmSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { deletesFiles } from './steps.mjs';

test('a Node.js that says nothing and deletes nothing is found out, and leaves no file behind', () => {
  const remove = vi.fn();
  expect([deletesFiles(rmSync), deletesFiles(remove)]).toEqual([true, false]);
  expect(existsSync(remove.mock.lastCall?.[0])).toBe(false);
});
