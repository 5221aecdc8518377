import { expect, test } from 'vitest';
import { withTileCacheFileLock } from './fileLock.ts';

test('holders of one file take turns as they asked, also after a failure; other files do not wait', async () => {
  const events: string[] = [];
  const hold = (file: string, name: string, ms: number, fails = false) =>
    withTileCacheFileLock(file, async () => {
      events.push(`${name} starts`);
      await new Promise((resolve) => setTimeout(resolve, ms));
      events.push(`${name} ends`);
      if (fails) throw new Error('disk full');
      return name;
    });

  const results = await Promise.allSettled([hold('/a', 'first', 40, true), hold('/a', 'second', 1), hold('/b', 'other', 1)]);

  expect(events).toEqual(['first starts', 'other starts', 'other ends', 'first ends', 'second starts', 'second ends']);
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled']);
  expect(await hold('/a', 'third', 0)).toBe('third');
});
