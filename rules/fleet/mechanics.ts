/** The mechanics of a hub, and what their skills do for an aircraft. */
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from '../staff/skillValue.ts';

type Post = Pick<HiredEmployee, 'role' | 'assigned_icao'>;

/** Without a hub there are none: whoever has no workplace isn't there. */
const worksAt = ({ role, assigned_icao }: Post, hubIcao: string | null | undefined): boolean =>
  role === 'MECHANIC' && Boolean(hubIcao) && assigned_icao === hubIcao;

/** Whose skills count there: not those of a mechanic on strike. */
export const getMechanicsInPost = <Employee extends Post & Pick<HiredEmployee, 'status'>>(
  employees: readonly Employee[],
  hubIcao: string | null | undefined,
): Employee[] => employees.filter((one) => one.status === 'ASSIGNED' && worksAt(one, hubIcao));

type SeatCandidate = Post & Pick<HiredEmployee, 'grade' | 'current_level'>;

/** Best first. A mechanic on strike keeps his seat. */
export const getHubMechanicSeats = <Employee extends SeatCandidate>(
  employees: readonly Employee[],
  hubIcao: string | null,
): Employee[] =>
  employees
    .filter((one) => worksAt(one, hubIcao))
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
