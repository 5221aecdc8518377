import { useState } from 'react';
import { useIsOpen } from '../../shell/useIsOpen.ts';
import { getEmpName } from '../../texts/recordTexts.ts';
import { t } from '../../texts/texts.ts';
import { useFireObstacle } from '../dismissal.ts';
import type { StaffRecord } from '../employeeRecord.ts';
import { useStaffStore } from '../staffStore.ts';
import { fireEmployee, type Undone } from '../training.ts';
import './fireZone.css';

interface Props {
  readonly employee: StaffRecord;
  readonly onFired: () => void;
}

const undoneTexts = { refused: 'stf_fire_failed', unanswered: 'ans_missing' } as const;

/** The way out of the company, with a question before it. */
export const FireZone = ({ employee, onFired }: Props) => {
  const { hired_id } = employee;
  const [isAsking, setIsAsking] = useState(false);
  const [undone, setUndone] = useState<Undone | null>(null);
  // The server works on it whether or not the question is still open.
  const isPending = useStaffStore(({ enhancementPendingIds }) => enhancementPendingIds.includes(hired_id));
  const isOpen = useIsOpen();
  const obstacle = useFireObstacle(employee);
  if (obstacle && !isPending) return <p className="fire-zone hint">{t(obstacle)}</p>;

  const news = undone && (
    <small className="error" role="alert">
      {t(undoneTexts[undone])}
    </small>
  );
  if (!isAsking) {
    return (
      <div className="fire-zone">
        <p>{news}</p>
        <button type="button" className="small" disabled={isPending} onClick={() => setIsAsking(true)}>
          {t('stf_fire_btn')}
        </button>
      </div>
    );
  }
  const fire = async () => {
    setUndone(null);
    const outcome = await fireEmployee(hired_id).catch(() => 'refused' as const);
    // By now the player may look at somebody else.
    if (!isOpen.current) return;
    if (outcome === 'fired') onFired();
    else setUndone(outcome);
  };
  return (
    <div className="fire-zone asking">
      <p>
        {t('stf_fire_pre')}
        <b>{getEmpName(employee)}</b>
        {t('stf_fire_suf')} <small>{t('stf_fire_warning')}</small>
        {news}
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
