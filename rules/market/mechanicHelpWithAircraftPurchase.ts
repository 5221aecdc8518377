/**
 * What the hub's mechanics do when the company buys an aircraft: they negotiate a discount, inspect the aircraft, and gain
 * experience.
 */
import { getHubMechanicsNotOnStrike } from '../fleet/hubMechanicsAndSkillFactors.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { type SkilledEmployee, scaledSkillValue } from '../staff/skillEffectByLevelAndTier.ts';

type Mechanic = SkilledEmployee & Pick<HiredEmployee, 'status' | 'assigned_icao'>;

/**
 * Returns the discount on used aircraft as a fraction, and the mechanic who negotiates it: the one whose skill M07 is worth most,
 * or the one with the highest grade if several are equal.
 */
export const getUsedAircraftDiscount = <Employee extends Mechanic>(
  employees: readonly Employee[],
  hubIcao: string | null | undefined,
): { readonly discount: number; readonly mechanic: Employee | undefined } => {
  const [best] = getHubMechanicsNotOnStrike(employees, hubIcao)
    .map((mechanic) => ({ mechanic, discount: scaledSkillValue(mechanic, 'M07') }))
    .sort((a, b) => b.discount - a.discount || GRADE_ORDER.indexOf(b.mechanic.grade) - GRADE_ORDER.indexOf(a.mechanic.grade));
  return best ?? { discount: 0, mechanic: undefined };
};

const CHEAPEST = 25_000;
const DEAREST = 250_000_000;

/**
 * Returns the experience that a mechanic gains by inspecting an aircraft bought at this price. It is 10 to 200 points: for a
 * price ten times as high, it is 47.5 points more.
 */
export const calcMechInspectionXp = (price: number): number => {
  const xp = 10 + (190 * Math.log(price / CHEAPEST)) / Math.log(DEAREST / CHEAPEST);
  return Math.min(200, Math.max(10, Math.round(xp)));
};
