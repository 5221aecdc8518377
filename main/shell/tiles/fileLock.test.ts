import { EventEmitter, once } from 'node:events';
import { expect, test } from 'vitest';
import { withTileCacheFileLock } from './fileLock.ts';

test("actions on one tile file run one after another, while actions on other files don't wait", async () => {
  const events: string[] = [];
  const hold = (file: string, name: string, until: unknown = null, fails = false) =>
    withTileCacheFileLock(file, async () => {
      events.push(`${name} starts`);
      await until;
      events.push(`${name} ends`);
      if (fails) throw new Error('disk full');
      return name;
    });

  const gate = new EventEmitter();
  const first = hold('/a', 'first', once(gate, 'open'), true);
  const second = hold('/a', 'second');
  const other = hold('/b', 'other').finally(() => gate.emit('open'));
  const results = await Promise.allSettled([first, second, other]);

  expect(events).toEqual(['first starts', 'other starts', 'other ends', 'first ends', 'second starts', 'second ends']);
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled']);
  expect(await hold('/a', 'third')).toBe('third');
});
