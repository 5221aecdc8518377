import { expect, test } from 'vitest';
import type { EmployeeLicenceRating, EmployeeRole } from '../records/staff.ts';
import { canPilotFly, categoryToRequiredRating, getUnlockedRating } from './licenceRatings.ts';

test.each<
  [role: EmployeeRole, hiredAs: EmployeeLicenceRating, level: number, current: EmployeeLicenceRating | undefined, rating: string]
>([
  ['MECHANIC', 'Piston', 4, undefined, 'Piston'],
  ['MECHANIC', 'Piston', 5, undefined, 'Turboprop'],
  ['MECHANIC', 'Turboprop', 9, undefined, 'Jet'],
  ['MECHANIC', 'Turboprop', 50, undefined, 'Airliner'],
  ['PILOT', 'Single', 19, undefined, 'Jet'],
  ['PILOT', 'Single', 25, undefined, 'Heavy'],
  ['PILOT', 'Jet', 5, 'Single', 'Jet'],
  ['PILOT', 'Single', 5, 'Airliner', 'Airliner'],
  ['DISPATCHER', '국내선', 50, undefined, '국내선'],
])(
  "an employee's rating rises with the level (role: %s, rating when hired: %s, level: %i, rating before: %s, rating now: %s)",
  (role, hiredAs, level, current, rating) => {
    expect(getUnlockedRating(hiredAs, level, role, current)).toBe(rating);
  },
);

test.each([
  ['Single Piston', 1, 'small', 'Single'],
  ['Turboprop', 1, 'small', 'Single'],
  ['Turboprop', 2, 'small', 'Multi'],
  ['Turboprop', 1.5, 'small', null],
  ['Turboprop', null, 'small', null],
  ['Airliner', 2, 'large', 'Airliner'],
  ['Airliner', 4, 'heavy', 'Heavy'],
  ['Military', 1, 'small', null],
])(
  'the pilot rating that an aircraft requires depends on its category, engines and size (category: %s, engines: %s, size: "%s", rating: %s)',
  (category, engines, size, rating) => {
    expect(categoryToRequiredRating(category, engines, size)).toBe(rating);
  },
);

test.each([
  ['Jet', 'Multi Piston', true],
  ['Jet', 'Jet', true],
  ['Jet', 'Airliner', false],
  ['Heavy', 'Military', false],
  ['Single Piston', 'Single Piston', false],
  [null, 'Single Piston', false],
])(
  "a pilot can fly only the aircraft that the pilot's rating covers (rating: %s, aircraft category: %s, allowed: %s)",
  (rating, category, allowed) => {
    expect(canPilotFly(rating, category, 2, 'large')).toBe(allowed);
  },
);
