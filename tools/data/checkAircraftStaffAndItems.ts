/** Checks that the aircraft, staff and items are as the rules of the game expect them. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { type AircraftRow, aircraft } from './aircraft.ts';
import { aircraftChecks } from './checks/aircraft.ts';
import { itemChecks } from './checks/items.ts';
import { skillChecks, staffChecks } from './checks/staff.ts';
import { type EmployeeRow, employees } from './employees.ts';
import { items } from './items.ts';
import { type SkillRow, skills } from './skills.ts';

export type AircraftStaffAndItems = Readonly<{
  aircraft: readonly AircraftRow[];
  employees: readonly EmployeeRow[];
  skills: Readonly<Record<EmployeeRole, readonly SkillRow[]>>;
  items: readonly ItemDefinition[];
}>;

export const allAircraftStaffAndItems: AircraftStaffAndItems = { aircraft, employees, skills, items };

/**
 * Returns one line for each fault, which names the row to correct. `regions` are those that have airports: ISO codes, and "AK"
 * for Alaska.
 */
export const checkAircraftStaffAndItems = (data: AircraftStaffAndItems, regions: readonly string[]): readonly string[] => [
  ...aircraftChecks.flatMap((check) => check(data.aircraft)),
  ...skillChecks.flatMap((check) => check(Object.values(data.skills).flat())),
  ...staffChecks(data.skills).flatMap((check) => check(data.employees)),
  ...itemChecks(regions).flatMap((check) => check(data.items)),
];
