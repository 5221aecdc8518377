/** What the mechanics at the hub do when the company buys an aircraft: they haggle, inspect it, and learn by that. */
import { getMechanicsInPost } from '../fleet/mechanics.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { type SkilledEmployee, scaledSkillValue } from '../staff/skillValue.ts';

type Mechanic = SkilledEmployee & Pick<HiredEmployee, 'status' | 'assigned_icao'>;

/** The discount on used aircraft, a fraction, and who gets it: the best at M07, of equals the one of higher grade. */
export const getUsedDiscount = <Employee extends Mechanic>(
  employees: readonly Employee[],
  hubIcao: string | null | undefined,
): { readonly discount: number; readonly mechanic: Employee | undefined } => {
  const [best] = getMechanicsInPost(employees, hubIcao)
    .map((mechanic) => ({ mechanic, discount: scaledSkillValue(mechanic, 'M07') }))
    .sort((a, b) => b.discount - a.discount || GRADE_ORDER.indexOf(b.mechanic.grade) - GRADE_ORDER.indexOf(a.mechanic.grade));
  return best ?? { discount: 0, mechanic: undefined };
};

const CHEAPEST = 25_000;
const DEAREST = 250_000_000;

/** Experience for inspecting an aircraft bought at this price: 10 to 200, and 47.5 more for each tenfold price. */
export const calcMechInspectionXp = (price: number): number => {
  const xp = 10 + (190 * Math.log(price / CHEAPEST)) / Math.log(DEAREST / CHEAPEST);
  return Math.min(200, Math.max(10, Math.round(xp)));
};
