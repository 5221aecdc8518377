import { expect, test } from 'vitest';
import { innerChannels, objectsAfterVersion, objectsBeforeVersion } from './objects.ts';
import type { ObjectTable } from './table.ts';

const tables: Record<string, ObjectTable> = { ...objectsBeforeVersion, ...objectsAfterVersion };

test('members that share a channel share one contract, since one handler answers them all', () => {
  const called = [...Object.values(tables), innerChannels]
    .flatMap((table) => Object.values(table))
    .filter((member) => 'takes' in member);
  const first = new Map(called.toReversed().map((member) => [member.channel, member]));
  // Two contracts can look the same and still differ in their types, so it must be the same one.
  const others = called.filter(
    ({ channel, kind, takes }) => kind !== first.get(channel)?.kind || takes !== first.get(channel)?.takes,
  );
  expect(others.map(({ channel }) => channel)).toEqual([]);
});
