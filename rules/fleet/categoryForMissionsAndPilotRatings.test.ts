import { expect, test, vi } from 'vitest';
import { getEffectiveCategory, isSameMatchGroup } from './categoryForMissionsAndPilotRatings.ts';

test('a turboprop belongs to the class "Single" or "Multi", depending on its number of engines', () => {
  expect([1, 2, undefined].map((engines) => getEffectiveCategory('Turboprop', engines))).toEqual(['Single', 'Multi', 'Multi']);
  expect(isSameMatchGroup('Turboprop', 1, 'Turbine', 'Single Piston', 1, 'Turbine')).toBe(true);
  expect(isSameMatchGroup('Jet', 2, 'Piston', 'Jet', 2, null)).toBe(false);
});

test('an unknown aircraft category is returned unchanged, with a warning', () => {
  const warn = vi.fn();
  expect(getEffectiveCategory('Airship', 2, warn)).toBe('Airship');
  expect(warn).toHaveBeenCalledWith(expect.stringMatching(/^\[getEffectiveCategory\] 알 수 없는 category: "Airship"/));
});
