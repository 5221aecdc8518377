/** Holds the catalogue to what the rules of the game take for granted. Each fault names the row to mend. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { type AircraftRow, aircraft } from './aircraft.ts';
import { type EmployeeRow, employees } from './employees.ts';
import { items } from './items.ts';
import { type SkillRow, skills } from './skills.ts';

export type Catalogue = Readonly<{
  aircraft: readonly AircraftRow[];
  employees: readonly EmployeeRow[];
  skills: Readonly<Record<EmployeeRole, readonly SkillRow[]>>;
  items: readonly ItemDefinition[];
}>;

export const catalogue: Catalogue = { aircraft, employees, skills, items };

/** One line for each fault; none when the data is sound. */
export function checkData(data: Catalogue): readonly string[] {
  const faults: string[] = [];
  for (const row of data.aircraft) if (!(row.price_new > 0)) faults.push(`${row.aircraft_id}: a price`);
  return faults;
}
