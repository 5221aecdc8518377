import { expect, test } from 'vitest';
import { approachLightPoints, listGlidePathLamps } from './runwayLightLayout.ts';

test.each([
  // The type of approach lights, then how many of its lamps are white, red and green.
  ['ALSF-2', 24, 18, 11],
  ['ALSF-1', 21, 13, 11],
  ['MALSF', 17, 0, 11],
  ['SALSF', 16, 13, 11],
  ['SSALS', 15, 0, 11],
  ['calvert ii', 34, 18, 11],
  ['ODALS', 7, 0, 0],
  ['None', 0, 0, 0],
  [undefined, 0, 0, 0],
])('approach lights of the type %s have %i white, %i red and %i green lamps', (name, ...counts) => {
  const lamps = approachLightPoints(name);
  expect((['white', 'red', 'green'] as const).map((color) => lamps.filter((lamp) => lamp.color === color).length)).toEqual(
    counts,
  );
});

test.each([
  ['papi 4', 'RRWW'],
  ['VASI 2-2', 'RRWW'],
  ['VASI 3-3', 'RRWWWWWW'],
  ['PVASI', 'W'],
  ['Tri-Color', undefined],
  ['constructor', undefined],
])(
  'on the correct glide path, a pilot sees guidance lights of the type %s in these colours: %s (R: red, W: white)',
  (type, colors) => {
    expect(
      listGlidePathLamps(type)
        ?.map(({ isRed }) => (isRed ? 'R' : 'W'))
        .join(''),
    ).toBe(colors);
  },
);
