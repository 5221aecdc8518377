import { useState } from 'react';
import type { StaffRecord } from '../../state/employeeRecord.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName } from '../../texts/recordTexts.ts';
import { afterWord, t } from '../../texts/texts.ts';
import { useIsOpen } from '../../widgets/useIsOpen.ts';
import { useFireObstacle, useIsLeaving } from '../dismissal.ts';
import { fireEmployee } from '../training.ts';
import './fireZone.css';

interface Props {
  readonly employee: StaffRecord;
  readonly onFired: () => void;
}

/** The way out of the company, with a question before it. */
export const FireZone = ({ employee, onFired }: Props) => {
  const { hired_id } = employee;
  const [isAsking, setIsAsking] = useState(false);
  const [isRefused, setIsRefused] = useState(false);
  // The server works on it whether or not the question is still open.
  const isBusy = useStaffStore(({ enhancementPendingIds }) => enhancementPendingIds.includes(hired_id));
  const isPending = useIsLeaving(employee) || isBusy;
  const isOpen = useIsOpen();
  const obstacle = useFireObstacle(employee);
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
    // By now the player may look at somebody else.
    if (!isOpen.current) return;
    if (outcome === 'fired') onFired();
    else setIsRefused(outcome === 'refused');
  };
  const name = getEmpName(employee) ?? '';
  return (
    <div className="fire-zone asking">
      <p>
        {t('stf_fire_pre')}
        <b>{name}</b>
        {afterWord(name, t('stf_fire_suf'))} <small>{t('stf_fire_warning')}</small>
        {refusal}
      </p>
      <button type="button" className="quiet" disabled={isPending} onClick={fire}>
        {t('stf_fire_confirm')}
      </button>
      <button type="button" className="quiet" onClick={() => setIsAsking(false)}>
        {t('stf_fire_cancel')}
      </button>
    </div>
  );
};
