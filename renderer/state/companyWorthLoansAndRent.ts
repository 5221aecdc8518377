/** Computes what the company is worth, what it can borrow, and what its office costs. */
import { useMemo } from 'react';
import { calcLocalLoanTerms, type LoanTerms } from '../../rules/company/loans.ts';
import { weeklyOfficeRent } from '../../rules/company/officeUpgrade.ts';
import { calcAircraftAssetValue } from '../../rules/company/valuation.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { dollars } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { usePlayerStore } from './playerStore.ts';
import { useAircraftCatalogue, useAirport } from './referenceData.ts';
import { useStaffStore } from './staffStore.ts';

/** Returns what the company's aircraft are worth, or 0 until the aircraft types are loaded. */
export const useFleetValue = (): number => {
  const fleet = usePlayerStore(({ aircraft }) => aircraft);
  const types = useAircraftCatalogue((catalogue) => catalogue.types);
  return useMemo(() => {
    const byId = new Map(types?.map((type) => [type.aircraft_id, type]));
    return calcAircraftAssetValue((id) => byId.get(id), fleet);
  }, [fleet, types]);
};

export const useNetWorth = (): number => {
  const fleetValue = useFleetValue();
  const isKnown = useAircraftCatalogue(({ types }) => types !== null);
  const owned = usePlayerStore(({ balance, loanAmount }) => balance - loanAmount);
  return isKnown ? owned + fleetValue : 0;
};

export const useLoanTerms = (): LoanTerms => {
  const fleetValue = useFleetValue();
  const { balance, loanAmount, reputation } = usePlayerStore();
  return calcLocalLoanTerms(balance, fleetValue, loanAmount, reputation);
};

/** A planned move or purchase, which changes the rent. */
interface Plan {
  /** The airport to which the hub will move. */
  readonly newHub?: string;
  readonly newAircraft?: number;
}

/** Returns a function that computes the weekly rent of an office of any level, now or after the plan is carried out. */
export const useOfficeRent = ({ newHub, newAircraft = 0 }: Plan = {}) => {
  const { aircraft, hubIcaos, level } = usePlayerStore();
  const employees = useStaffStore((staff) => staff.employees);
  const hubType = useAirport(newHub ?? hubIcaos[0])?.type ?? null;
  const h08 = getAssignedHrSkillValue(employees, 'H08');
  const tenant = { aircraftCount: aircraft.length + newAircraft, hubType, playerLevel: level, h08 };
  return (officeLevel: number): number => weeklyOfficeRent(officeLevel, tenant);
};

/** Says how the plan changes the weekly rent, such as "$4,000 → $8,000/wk". Returns null if the rent stays the same. */
export const useRentChange = (plan: Plan): string | null => {
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const rent = useOfficeRent()(officeLevel);
  const newRent = useOfficeRent(plan)(officeLevel);
  return newRent === rent ? null : `${dollars(rent)} → ${dollars(newRent)}/${t('cp_per_week_unit')}`;
};
