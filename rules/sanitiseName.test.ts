import { expect, test } from 'vitest';
import { sanitiseName } from './sanitiseName.ts';

test.each([
  ['Blue\u202E Air', 'Blue Air'],
  ['\u2067Mina\u2069\n\u2028', 'Mina'],
  ['하늘빛 항공 👩‍✈️', '하늘빛 항공 👩‍✈️'],
  ['שלום', 'שלום'],
  [null, ''],
  ['\u3164\u200B\u2800', ''],
  ['   ', ''],
  [`a${'🛫'.repeat(70_000)}`, `a${'🛫'.repeat(79)}`],
])('a name is shown without hidden control characters: %j becomes %j', (name, plain) => expect(sanitiseName(name)).toBe(plain));
