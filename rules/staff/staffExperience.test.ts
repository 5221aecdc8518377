import { expect, test } from 'vitest';
import type { HiredEmployee } from '../records/staff.ts';
import { addEmployeeFlightHours, addEmployeeXp, grantPilotFlightXp, pilotFlightXp } from './staffExperience.ts';

type Trainee = Parameters<typeof grantPilotFlightXp>[0];
const trainee = (changes: Partial<HiredEmployee>): Trainee => ({
  role: 'PILOT',
  init_rating: 'Single',
  current_rating: 'Single',
  current_level: 1,
  current_xp: 0,
  total_flight_hours: 10,
  mission_count: 3,
  ...changes,
});

test("an employee's level never rises above the player's, but the experience is kept", () => {
  const { employee } = addEmployeeXp(trainee({ current_level: 6 }), { amount: 382 + 437, playerLevel: 7, hrBonus: 0 });
  expect(employee).toMatchObject({ current_level: 7, current_xp: 437 });
});

test("the HR staff's bonus raises the experience that an employee gains, but not the share of it that the player gets", () => {
  const grant = { amount: 14, source: 'OWN_ACTIVITY', playerLevel: 2, hrBonus: 0.25 } as const;
  const growth = addEmployeeXp(trainee({}), grant);
  expect([growth.employee.current_xp, growth.playerXp]).toEqual([18, 1]);
  expect(addEmployeeXp(trainee({}), { ...grant, source: 'FROM_USER' }).playerXp).toBe(0);
  // This employee reaches the player's level, so the player gains nothing.
  expect(addEmployeeXp(trainee({ current_xp: 190 }), grant).playerXp).toBe(0);
});

test.each([
  ['PILOT', 'Single', 'Single', 4, 'Multi'],
  ['PILOT', 'Jet', 'Jet', 4, 'Jet'],
  // In old saves, a rating can be lower than the level allows.
  ['PILOT', 'Single', 'Single', 24, 'Heavy'],
  ['MECHANIC', 'Piston', null, 4, 'Turboprop'],
  ['DISPATCHER', '국내선', '국내선', 4, '국내선'],
] as const)(
  'an employee can get a higher rating with a new level (role: %s, hired as: %s, rating before: %s, level before: %i, new rating: %s)',
  (role, init_rating, current_rating, level, next) => {
    const employee = trainee({ role, init_rating, current_rating, current_level: level });
    const grown = addEmployeeXp(employee, { amount: 5000, playerLevel: level + 1, hrBonus: 0 }).employee;
    expect(grown).toMatchObject({ current_level: level + 1, current_rating: next });
  },
);

test("a flight adds to a pilot's hours and missions, and gives experience for its length and weather", () => {
  const flight = { hours: 1.5, departureWeather: 'IFR', arrivalWeather: 'LIFR', ratio: 0.7 } as const;
  expect(pilotFlightXp(flight)).toBe(29);

  const { employee, playerXp } = grantPilotFlightXp(trainee({}), flight, { playerLevel: 5, hrBonus: 0.2 });
  expect(employee).toMatchObject({ current_xp: 35, total_flight_hours: 11.5, mission_count: 4 });
  expect(playerXp).toBe(3);
});

test.each([0, -1, Number.NaN, Number.POSITIVE_INFINITY])(
  "an invalid flight time of %d hours isn't added to an employee's flight hours",
  (hours) => {
    expect(addEmployeeFlightHours(trainee({}), hours)).toEqual(trainee({}));
  },
);
