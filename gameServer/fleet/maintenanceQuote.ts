/** Computes what maintenance costs, how long it takes, and how much each skill of the mechanics saves. */
import { getCategorySkillId } from '../../rules/fleet/categoryForMissionsAndPilotRatings.ts';
import { selectInstantMaintenanceMechanic } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import { getMaintenanceKey, quoteMaintenance } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { MaintenanceQuote } from '../../rules/records/server/aircraftMaintenanceCalls.ts';
import { employeeSkillValue } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import type { StaffMember } from '../staff/staffMembers.ts';

/** Returns the price and the duration of maintenance. `coupons` holds the discounts on both, as fractions. */
export const createMaintenanceQuote = (
  { category, maintenance_cost }: CatalogueAircraft,
  mechanics: readonly StaffMember[],
  coupons: Readonly<{ cost: number; time: number }>,
): MaintenanceQuote => {
  const aircraft = { category: getMaintenanceKey(category), maintenance_cost };
  // Computes the price without mechanics, then with the mechanics' grades alone, and then with one more skill each time. The
  // differences show how much the grades and each skill save.
  const specialist = getCategorySkillId(category);
  const sources = ['GRADE', 'M01', ...(specialist ? [specialist] : []), 'M0P'];
  const base = quoteMaintenance(aircraft, []);
  let served = base;
  const effects = sources.map((source, last) => {
    const joined = sources.slice(1, last + 1);
    const skilled = mechanics.map((one) => ({
      ...one,
      skills: one.skills.filter(({ skill_id = '' }) => joined.includes(skill_id)),
    }));
    const before = served;
    served = quoteMaintenance(aircraft, skilled);
    return { source, costSaved: before.cost - served.cost, timeSavedSec: (before.minutes - served.minutes) * 60 };
  });
  const final = quoteMaintenance(aircraft, mechanics, coupons);
  const quickest = selectInstantMaintenanceMechanic(mechanics);
  return {
    cost: final.cost,
    durationSec: final.minutes * 60,
    baseCost: base.cost,
    costBeforeCoupon: served.cost,
    baseDurationSec: base.minutes * 60,
    durationBeforeCouponSec: served.minutes * 60,
    mechanicEffects: effects.filter(({ costSaved, timeSavedSec }) => costSaved > 0 || timeSavedSec > 0),
    instantChance: quickest ? employeeSkillValue(quickest, 'M06') : 0,
  };
};
