import { expect, test } from 'vitest';
import type { Size } from '../desktop.ts';
import { chooseAllowedSize, choosePageScale } from './contentSize.ts';

const rules = { minimumSize: { width: 1366, height: 768 }, aspectRatio: 16 / 9 };
const size = (width: number, height: number): Size => ({ width, height });

test.each([
  { what: 'a window that is dragged wider also gets higher', dragged: size(1920, 900), allowed: size(1920, 1080) },
  { what: 'a window that is dragged lower also gets narrower', dragged: size(1600, 810), allowed: size(1440, 810) },
  { what: 'when a corner is dragged, the side that changed more decides', dragged: size(1500, 760), allowed: size(1366, 768) },
  { what: 'a window never gets smaller than its minimum', dragged: size(400, 300), allowed: size(1366, 768) },
  { what: 'a window wider than the screen is shrunk to fit', dragged: size(3000, 900), allowed: size(2489, 1400) },
  { what: 'a window larger than the screen keeps its shape', dragged: size(2880, 1620), allowed: size(2489, 1400) },
])('a resized window keeps its aspect ratio, and stays within the allowed sizes ($what)', ({ dragged, allowed }) => {
  const choose = (from: Size) => chooseAllowedSize(from, size(1600, 900), size(2560, 1400), rules);
  expect(choose(dragged)).toEqual(allowed);
  expect(choose(allowed)).toBe(allowed);
});

test.each([
  { screen: '1920 × 1080 at 125 %', room: size(1536, 785), window: size(1366, 768) },
  { screen: '1920 × 1080 at 150 %', room: size(1280, 641), window: size(1140, 641) },
  { screen: '1920 × 1080 at 175 %', room: size(1097, 538), window: size(956, 538) },
  { screen: '1366 × 768', room: size(1366, 689), window: size(1225, 689) },
])('the whole page is visible even on a small screen ($screen)', ({ room, window }) => {
  const chosen = chooseAllowedSize(size(1366, 768), size(1366, 768), room, rules);
  expect(chosen).toEqual(window);
  const scale = choosePageScale(chosen, rules);
  expect(Math.round(chosen.width / scale)).toBeGreaterThanOrEqual(1366);
  expect(Math.round(chosen.height / scale)).toBeGreaterThanOrEqual(768);
  expect(chooseAllowedSize(chosen, chosen, room, rules)).toBe(chosen);
});
