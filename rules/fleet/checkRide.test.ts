import { expect, test } from 'vitest';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import { getCheckRideEligibleShortNames, isCheckRideAircraftEligible } from './checkRide.ts';

type TypeRow = Parameters<typeof getCheckRideEligibleShortNames>[0][number];
const row = (short_name: string, category: CatalogueAircraft['category'], size: TypeRow['size'] = 'small', engine_count = 2) => ({
  short_name,
  category,
  size,
  engine_count,
});
const catalogue: TypeRow[] = [
  row('PC12', 'Turboprop', 'small', 1),
  row('B350', 'Turboprop'),
  row('DA62', 'Multi Piston'),
  row('A320', 'Airliner', 'large'),
  row('A310', 'Airliner', 'large'),
  row('B748', 'Airliner', 'heavy', 4),
  row('', 'Multi Piston'),
];

test.each([
  ['Single', 0, ['PC12']],
  ['Multi', 1, ['B350', 'DA62']],
  ['Airliner', 3, ['A320']],
  ['Airliner', 4, ['B748']],
])(
  'the pilot rating decides which aircraft types can be flown in a check ride (aircraft category: %s, index of the rating: %i, aircraft types: %j)',
  (category, ratingIndex, shortNames) => {
    expect(getCheckRideEligibleShortNames(catalogue, category, ratingIndex)).toEqual(shortNames);
  },
);

test("a check ride can't be flown in an aircraft that the game hasn't recognised", () => {
  expect(isCheckRideAircraftEligible('A320', ['A320'])).toBe(true);
  expect(isCheckRideAircraftEligible('', [''])).toBe(false);
});
