import { expect, test } from 'vitest';
import { findScreen, placeOnScreen } from './screens.ts';

const main = { isPrimary: true, availLeft: 0, availTop: 0, availWidth: 1920, availHeight: 1040 };
const second = { isPrimary: false, availLeft: 1920, availTop: 0, availWidth: 1280, availHeight: 720 };
const size = { width: 1000, height: 600 };

test.each([
  { last: { left: 2000, top: 50 }, screen: second, place: { left: 2000, top: 50 } },
  { last: { left: 1500, top: 50 }, screen: second, place: { left: 1920, top: 50 } },
  { last: { left: -7, top: 700 }, screen: main, place: { left: 0, top: 440 } },
])('a window that was closed at position $last opens again at $place, completely visible', ({ last, screen, place }) => {
  expect(findScreen([main, second], { ...last, ...size })).toBe(screen);
  expect(placeOnScreen(size, screen, last)).toEqual(place);
});

test('a window whose screen is no longer connected opens in the middle of another screen', () => {
  expect(findScreen([main], { left: 2000, top: 50, ...size })).toBeUndefined();
  expect(placeOnScreen(size, main)).toEqual({ left: 460, top: 220 });
});
