/** The mechanics of a hub, and what their skills do for an aircraft. */
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from '../staff/skillEffectByLevelAndTier.ts';

type Post = Pick<HiredEmployee, 'role' | 'assigned_icao'>;

/**
 * Whether the employee is a mechanic of the hub. Without `Boolean(hubIcao)`, mechanics who work nowhere would match a missing
 * hub, because both codes are null.
 */
const worksAt = ({ role, assigned_icao }: Post, hubIcao: string | null | undefined): boolean =>
  role === 'MECHANIC' && Boolean(hubIcao) && assigned_icao === hubIcao;

/** Returns the mechanics of the hub whose skills count. A mechanic on strike isn't among them. */
export const getHubMechanicsNotOnStrike = <Employee extends Post & Pick<HiredEmployee, 'status'>>(
  employees: readonly Employee[],
  hubIcao: string | null | undefined,
): Employee[] => employees.filter((one) => one.status === 'ASSIGNED' && worksAt(one, hubIcao));

type SeatCandidate = Post & Pick<HiredEmployee, 'grade' | 'current_level'>;

/** Returns the mechanics of the hub, best first, including any on strike. */
export const getHubMechanicSeats = <Employee extends SeatCandidate>(
  employees: readonly Employee[],
  hubIcao: string | null,
): Employee[] =>
  employees
    .filter((one) => worksAt(one, hubIcao))
    .sort((a, b) => GRADE_ORDER.indexOf(b.grade) - GRADE_ORDER.indexOf(a.grade) || b.current_level - a.current_level);

/**
 * Returns the factor by which the mechanics' skills lower a cost or a time ("discount"), or extend the maintenance interval
 * ("extend").
 */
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
 * Returns the mechanic who finished the maintenance instantly: the one with the best chance to do so. `expectedChance` is the
 * chance that the server used. If the mechanic's chance differs, the staff has changed since, and the result is undefined.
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
