import { expect, test } from 'vitest';
import { findLabelShifts, type Label } from './mapLabels.ts';

/** Creates a label above its point, to the right. */
const label = (text: string, x: number, y: number): Label => ({ text, point: [x, y], left: 8, top: -18, width: 40, height: 12 });

test.each<[string, readonly Label[], ReturnType<typeof findLabelShifts>]>([
  [
    'stay where there is room',
    [label('C172', 0, 0), label('DA62', 100, 0)],
    [
      [0, 0],
      [0, 0],
    ],
  ],
  [
    'move around their point, until there is no room',
    ['C172', 'DA62', 'PC12', 'B738', 'A320'].map((text) => label(text, 0, 0)),
    [[0, 0], [0, 24], [-56, 0], [-56, 24], null],
  ],
  [
    'are shown once for neighbours with the same name',
    [label('C172', 0, 0), label('C172', 3, 3), label('C172', 200, 0)],
    [[0, 0], null, [0, 0]],
  ],
])('labels on a map never cover each other (they %s)', (_, labels, shifts) => {
  expect(findLabelShifts(labels)).toEqual(shifts);
});
