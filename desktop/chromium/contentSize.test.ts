import { expect, test } from 'vitest';
import type { Size } from '../desktop.ts';
import { chooseAllowedSize, isAllowedSize } from './contentSize.ts';

const rules = { minimumSize: { width: 1366, height: 768 }, aspectRatio: 16 / 9 };
const size = (width: number, height: number): Size => ({ width, height });

test.each([
  { what: 'a wider window grows down', dragged: size(1920, 900), allowed: size(1920, 1080) },
  { what: 'a lower window gets narrower', dragged: size(1600, 810), allowed: size(1440, 810) },
  { what: 'a corner follows the edge that moved further', dragged: size(1500, 760), allowed: size(1366, 768) },
  { what: 'a window never gets smaller than its minimum', dragged: size(400, 300), allowed: size(1366, 768) },
  { what: 'a window that would leave the screen stays on it', dragged: size(3000, 900), allowed: size(2489, 1400) },
])('$what', ({ dragged, allowed }) => {
  expect(isAllowedSize(dragged, rules)).toBe(false);
  expect(chooseAllowedSize(dragged, size(1600, 900), size(2560, 1400), rules)).toEqual(allowed);
  expect(isAllowedSize(allowed, rules)).toBe(true);
});
