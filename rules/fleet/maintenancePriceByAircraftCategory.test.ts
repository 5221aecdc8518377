/*
 * Checks the price and duration of maintenance, the mechanics' part in both, and the wear from bad
 * landings. The helpers build mechanics with chosen grades and skills, which go into
 * `quoteMaintenance` or directly into the functions that multiply skills, sort the hub's mechanics
 * and credit an instant finish. The landing table at the end needs no staff.
 */
import { expect, test } from 'vitest';
import type { EmployeeGrade, EmployeeSkill } from '../records/staff.ts';
import { employeeSkillValue } from '../staff/skillEffectByLevelAndTier.ts';
import { getHubMechanicSeats, getMechanicSkillProduct, selectInstantMaintenanceMechanic } from './hubMechanicsAndSkillFactors.ts';
import { addHardLandingToUsedHours, quoteMaintenance } from './maintenancePriceByAircraftCategory.ts';

/** `value` is only used for an id that isn't in the skill tables, such as "X". */
const skill = (skill_id: string, value: number, val_cap: number | null = value): EmployeeSkill => ({
  slot: 1,
  name: '',
  description: '',
  value,
  skill_id,
  val_c: value,
  val_cap,
});
/**
 * All mechanics made here share one `server_instance_id`, so the tests below tell them apart by
 * object identity with `toBe`.
 */
const mechanic = (grade: EmployeeGrade, ...skills: EmployeeSkill[]) => ({
  role: 'MECHANIC' as const,
  grade,
  current_level: 50,
  skills,
  assigned_icao: 'RKSI',
  server_instance_id: 'm1',
});

const jet = { category: 'Jet', maintenance_cost: null } as const;

test('mechanics and coupons lower the price of maintenance, but never below 0', () => {
  expect(quoteMaintenance(jet, [])).toEqual({ baseCost: 8000, cost: 8000, minutes: 45 });
  // The aircraft's own price replaces the 8000 of its category: 10,000 × 0.75 = 7500, which the
  // coupon halves. The time is 45 × 0.8 = 36.
  expect(quoteMaintenance({ ...jet, maintenance_cost: 10_000 }, [mechanic('SR')], { cost: 0.5, time: 0.2 })).toMatchObject({
    baseCost: 7500,
    cost: 3750,
    minutes: 36,
  });
  // M01 saves 12.8 % of the cost, and M0P 17.8 % of the time. Because this is a jet, M10 saves another 8.4 % of both.
  const skilled = mechanic('SR', skill('M01', 0), skill('M10', 0), skill('M0P', 0));
  // The cost is 8000 × 0.75 × 0.872 × 0.916 ≈ 4792.5, rounded down. The time is 45 × 0.916 × 0.822
  // ≈ 33.9, rounded to 34; the grade doesn't shorten it.
  expect(quoteMaintenance(jet, [skilled])).toEqual({ baseCost: 4792, cost: 4792, minutes: 34 });
  // Three discounts of 0.35 add up to 1.05, so the factor is held at 0.
  expect(quoteMaintenance(jet, [mechanic('SSR'), mechanic('SSR'), mechanic('SSR')]).cost).toBe(0);
});

test("the effects of several mechanics' skills are multiplied, not added", () => {
  const crew = [
    mechanic('C', skill('X', 0.1)),
    mechanic('C', skill('X', 0.2)),
    mechanic('C', skill('X', 0.5, null)),
    mechanic('C'),
  ];
  // 0.9 × 0.8 = 0.72. The skill without a cap and the mechanic without skills each count as a
  // factor of 1.
  expect(getMechanicSkillProduct(crew, 'X')).toBeCloseTo(0.72);
  expect(getMechanicSkillProduct(crew, 'X', 'extend')).toBeCloseTo(1.32);
});

test('the mechanics of a hub are sorted by grade, then by level', () => {
  const seat = (name: string, grade: EmployeeGrade, current_level: number) => ({ ...mechanic(grade), name, current_level });
  const staff = [
    seat('a', 'SR', 12),
    seat('b', 'SR', 30),
    seat('c', 'SSR', 1),
    seat('d', 'SR', 30),
    { ...seat('e', 'SSR', 50), assigned_icao: 'RJTT' },
    { ...seat('idle', 'SSR', 50), assigned_icao: null },
  ];
  // Grade outranks level, so "c" leads with level 1. "b" and "d" tie and keep their order in the
  // list.
  expect(getHubMechanicSeats(staff, 'RKSI').map(({ name }) => name)).toEqual(['c', 'b', 'd', 'a']);
  // "idle" has no workplace either, but a missing hub must not match a missing workplace.
  expect(getHubMechanicSeats(staff, null)).toEqual([]);
});

test('if maintenance finishes instantly, the mechanic with the best skill for instant maintenance gets the credit', () => {
  const weak = mechanic('C', skill('M06', 0));
  const strong = mechanic('SSR', skill('M06', 0));
  const twin = mechanic('SSR', skill('M06', 0));
  const unknownToServer = { ...mechanic('SSR', skill('M06', 0)), server_instance_id: null };
  // The mechanic without a server id comes first and is as skilled as the best, so the test fails
  // if he isn't passed over.
  const crew = [unknownToServer, weak, strong, twin];

  const chance = employeeSkillValue(strong, 'M06');
  // `strong` and `twin` have the same chance; the earlier one wins because only a higher chance
  // replaces the best so far.
  expect(selectInstantMaintenanceMechanic(crew)).toBe(strong);
  expect(selectInstantMaintenanceMechanic(crew, chance + 0.0000004)).toBe(strong);
  // A chance that differs by more than a tiny rounding error means that nobody gets the credit.
  expect(selectInstantMaintenanceMechanic(crew, chance + 0.001)).toBeUndefined();
  expect(selectInstantMaintenanceMechanic([unknownToServer])).toBeUndefined();
});

// "Severe" adds 10 % of the 25 hours: 10 becomes 12.5, while 24 stops at 25. Hours already beyond
// the interval, such as 31, are never reduced.
test.each([
  ['Severe', 10, 12.5],
  ['Severe', 24, 25],
  ['Severe', 31, 31],
  ['Structural', 5, 25],
  ['Crash', 31, 31],
  ['Hard', 10, 10],
] as const)(
  'a landing worse than "Hard" makes the next maintenance due sooner (landing grade: %s, hours since the last maintenance: %i, counted after the landing as: %i)',
  (grade, used, after) => {
    expect(addHardLandingToUsedHours(used, 25, grade)).toBe(after);
  },
);
