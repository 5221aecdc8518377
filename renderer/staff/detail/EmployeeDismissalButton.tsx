import { useState } from 'react';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { adaptKoreanParticle, t } from '../../texts/texts.ts';
import { useIsMounted } from '../../widgets/useIsMounted.ts';
import { useDismissalObstacle, useIsBeingDismissed } from '../dismissal.ts';
import { fireEmployee } from '../serverRequestsAboutStaff.ts';
import './fireZone.css';

interface Props {
  readonly employee: StaffRecord;
  readonly onFired: () => void;
}

/** Shows the button that dismisses an employee, and asks the player to confirm. */
export const FireZone = ({ employee, onFired }: Props) => {
  const { hired_id } = employee;
  const [isAsking, setIsAsking] = useState(false);
  const [isRefused, setIsRefused] = useState(false);
  // Whether a request about this employee is still open. It might have begun before the player opened these details.
  const isBusy = useStaffStore(({ enhancementPendingIds }) => enhancementPendingIds.includes(hired_id));
  const isPending = useIsBeingDismissed(employee) || isBusy;
  const isMounted = useIsMounted();
  const obstacle = useDismissalObstacle(employee);
  if (obstacle && !isPending) return <p className="fire-zone hint">{t(obstacle)}</p>;

  const refusal = isRefused && (
    <small className="error" role="alert">
      {t('stf_fire_failed')}
    </small>
  );
  if (!isAsking) {
    return (
      <div className="fire-zone">
        <p>{refusal}</p>
        <button type="button" className="small" disabled={isPending} onClick={() => setIsAsking(true)}>
          {t('stf_fire_btn')}
        </button>
      </div>
    );
  }
  const fire = async () => {
    setIsRefused(false);
    const outcome = await fireEmployee(hired_id).catch(() => 'refused' as const);
    // If the player has left the employee's details by now, the outcome isn't shown.
    if (!isMounted.current) return;
    if (outcome === 'fired') onFired();
    else setIsRefused(outcome === 'refused');
  };
  const name = getEmpName(employee) ?? '';
  return (
    <div className="fire-zone asking">
      <p>
        {t('stf_fire_pre')}
        <b>{name}</b>
        {adaptKoreanParticle(name, t('stf_fire_suf'))} <small>{t('stf_fire_warning')}</small>
        {refusal}
      </p>
      <button type="button" className="quiet" disabled={isPending} onClick={fire}>
        {t('stf_fire_confirm')}
      </button>
      {/* biome-ignore lint/a11y/noAutofocus: the focus begins on the safe choice, which is to cancel */}
      <button type="button" className="quiet" autoFocus onClick={() => setIsAsking(false)}>
        {t('stf_fire_cancel')}
      </button>
    </div>
  );
};
