/**
 * Tells whether there is room for another aircraft, whether the player is allowed to fly it, and which discounts the staff
 * brings.
 */
import { fleetCapacity } from '../../rules/company/fleetCapacity.ts';
import { canPlayerAcquireAircraft } from '../../rules/market/aircraftForSale.ts';
import { calculateLeaseWeeklyFee } from '../../rules/market/leaseFee.ts';
import { getUsedAircraftDiscount } from '../../rules/market/mechanicHelpWithAircraftPurchase.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getUtcNow } from '../time/utcTime.ts';

export const hangarCapacity = (): number =>
  fleetCapacity(usePlayerStore.getState().officeLevel, useStaffStore.getState().employees);

export const useIsHangarFull = (): boolean => {
  const employees = useStaffStore((staff) => staff.employees);
  return usePlayerStore(({ aircraft, officeLevel }) => aircraft.length >= fleetCapacity(officeLevel, employees));
};

export const useHasRequiredRating = (aircraft: Pick<CatalogueAircraft, 'category' | 'engine_count' | 'size'>): boolean =>
  usePlayerStore(({ pilotRatingIndex }) => canPlayerAcquireAircraft(pilotRatingIndex, aircraft));

/** Returns the function that computes a type's lease fee, in dollars a week. */
export const useLeaseFee = (): ((aircraft: Pick<CatalogueAircraft, 'aircraft_id' | 'price_new'>) => number) => {
  const discount = useStaffStore(({ employees }) => getAssignedHrSkillValue(employees, 'H11'));
  return ({ aircraft_id, price_new }) => calculateLeaseWeeklyFee(price_new, discount, aircraft_id, { now: getUtcNow() });
};

/** Returns the discount on used aircraft as a fraction, and the mechanic who brings it. */
export const useDiscountThanksToMechanic = () => {
  const employees = useStaffStore((staff) => staff.employees);
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  return getUsedAircraftDiscount(employees, hub);
};
