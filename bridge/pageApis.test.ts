import { expect, test } from 'vitest';
import type { ApiTable } from './channelDeclarations.ts';
import { channelsHiddenFromPage, pageApisPublishedFirst, pageApisPublishedLast } from './pageApis.ts';

const tables: Record<string, ApiTable> = { ...pageApisPublishedFirst, ...pageApisPublishedLast };

test('all calls on the same channel take the same arguments, because one handler answers them', () => {
  const called = [...Object.values(tables), channelsHiddenFromPage]
    .flatMap((table) => Object.values(table))
    .filter((member) => 'takes' in member);
  const first = new Map(called.toReversed().map((member) => [member.channel, member]));
  // Compares the `takes` objects themselves, because two objects with the same checks can still have different TypeScript types.
  const others = called.filter(
    ({ channel, kind, takes }) => kind !== first.get(channel)?.kind || takes !== first.get(channel)?.takes,
  );
  expect(others.map(({ channel }) => channel)).toEqual([]);
});
