/** The mechanics of a hub, and what their skills do for an aircraft. */
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from '../staff/skillValue.ts';

type SeatCandidate = Pick<HiredEmployee, 'role' | 'grade' | 'current_level' | 'assigned_icao'>;

/** Best first. A mechanic on strike keeps his seat. Without a hub there are none: whoever has no workplace isn't there. */
export const getHubMechanicSeats = <Employee extends SeatCandidate>(
  employees: readonly Employee[],
  hubIcao: string | null,
): Employee[] =>
  employees
    .filter(({ role, assigned_icao }) => role === 'MECHANIC' && hubIcao !== null && assigned_icao === hubIcao)
    .sort((a, b) => GRADE_ORDER.indexOf(b.grade) - GRADE_ORDER.indexOf(a.grade) || b.current_level - a.current_level);

/** The factor on a cost or a time ("discount"), or on the hours between maintenances ("extend"). */
export const getMechanicSkillProduct = (
  mechanics: readonly SkilledEmployee[],
  skillId: string,
  mode: 'discount' | 'extend' = 'discount',
): number =>
  mechanics.reduce((factor, mechanic) => {
    const value = scaledSkillValue(mechanic, skillId);
    return factor * (mode === 'discount' ? 1 - value : 1 + value);
  }, 1);

/**
 * Who gets the credit when the server finished a maintenance at once: the best at it. Nobody when the server
 * reckoned with another chance, since the crew must have changed meanwhile.
 */
export const selectInstantMaintenanceMechanic = <Mechanic extends SkilledEmployee & Pick<HiredEmployee, 'server_instance_id'>>(
  mechanics: readonly Mechanic[],
  expectedChance?: number,
): Mechanic | undefined => {
  let best: Mechanic | undefined;
  let chance = 0;
  for (const mechanic of mechanics) {
    const value = mechanic.server_instance_id ? employeeSkillValue(mechanic, 'M06') : 0;
    if (value > chance) [best, chance] = [mechanic, value];
  }
  return expectedChance !== undefined && Math.abs(expectedChance - chance) > 0.000001 ? undefined : best;
};
