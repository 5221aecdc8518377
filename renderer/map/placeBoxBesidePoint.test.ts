import { expect, test } from 'vitest';
import { placeBoxBesidePoint } from './placeBoxBesidePoint.ts';

const map = { width: 800, height: 600 };
const flight = { right: 116, left: 16 };

test.each([
  ['on the right while there is room', { x: 100, y: 300 }, { width: 260, height: 210 }, { left: 216, top: 195 }],
  ['on the left when there is no room on the right', { x: 700, y: 300 }, { width: 260, height: 210 }, { left: 424, top: 195 }],
  ['below the upper edge of the map', { x: 100, y: 20 }, { width: 260, height: 210 }, { left: 216, top: 8 }],
  ['above the lower edge of the map', { x: 100, y: 590 }, { width: 260, height: 210 }, { left: 216, top: 382 }],
  [
    'with its top in view when it is too high for the map',
    { x: 100, y: 300 },
    { width: 260, height: 700 },
    { left: 216, top: 8 },
  ],
])('the card beside an aircraft on the map is placed where it fits (%s)', (_rule, at, box, place) => {
  expect(placeBoxBesidePoint(at, box, map, flight)).toEqual(place);
});
