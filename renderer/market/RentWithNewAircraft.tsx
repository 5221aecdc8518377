import { useRentChange } from '../state/companyWorthLoansAndRent.ts';
import { t } from '../texts/texts.ts';

/** Shows how one more aircraft raises the office's rent. Shows nothing if the rent stays the same, as at a small airport. */
export const RentWithNewAircraft = () => {
  const change = useRentChange({ newAircraft: 1 });
  if (change === null) return null;
  return (
    <p className="hint">
      {t('weekly_settlement_rent')} {change}
    </p>
  );
};
