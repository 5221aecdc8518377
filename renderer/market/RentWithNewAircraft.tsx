import { useOfficeRent } from '../state/companyWorthLoansAndRent.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { dollars } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';

/** Shows how one more aircraft raises the office's rent. Shows nothing if the rent stays the same, as at a small airport. */
export const RentWithNewAircraft = () => {
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const rent = useOfficeRent()(officeLevel);
  const newRent = useOfficeRent({ newAircraft: 1 })(officeLevel);
  if (newRent === rent) return null;
  return (
    <p className="hint">
      {t('weekly_settlement_rent')} {dollars(rent)} → {dollars(newRent)}/{t('cp_per_week_unit')}
    </p>
  );
};
