import { expect, test } from 'vitest';
import { placeBeside } from './placeBeside.ts';

const map = { width: 800, height: 600 };
const flight = { right: 116, left: 16 };

test.each([
  ['on the right while there is room', { x: 100, y: 300 }, { width: 260, height: 210 }, { left: 216, top: 195 }],
  ['else on the left', { x: 700, y: 300 }, { width: 260, height: 210 }, { left: 424, top: 195 }],
  ['not above the map', { x: 100, y: 20 }, { width: 260, height: 210 }, { left: 216, top: 8 }],
  ['not below it', { x: 100, y: 590 }, { width: 260, height: 210 }, { left: 216, top: 382 }],
  ['with its head in view when it is too high', { x: 100, y: 300 }, { width: 260, height: 700 }, { left: 216, top: 8 }],
])('what tells of an aircraft stands %s', (_rule, at, box, place) => {
  expect(placeBeside(at, box, map, flight)).toEqual(place);
});
