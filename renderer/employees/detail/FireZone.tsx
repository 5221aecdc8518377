import { useState } from 'react';
import { getEmpName } from '../../texts/recordTexts.ts';
import { t } from '../../texts/texts.ts';
import { useFireObstacle } from '../dismissal.ts';
import type { StaffRecord } from '../employeeRecord.ts';
import { fireEmployee } from '../training.ts';
import './fireZone.css';

interface Props {
  readonly employee: StaffRecord;
  readonly onFired: () => void;
}

type Stage = 'closed' | 'asking' | 'firing' | 'refused';

/** The way out of the company, with a question before it. */
export const FireZone = ({ employee, onFired }: Props) => {
  const [stage, setStage] = useState<Stage>('closed');
  const obstacle = useFireObstacle(employee);
  if (obstacle && stage !== 'firing') return <p className="fire-zone hint">{t(obstacle)}</p>;
  if (stage === 'closed') {
    return (
      <p className="fire-zone">
        <button type="button" className="small" onClick={() => setStage('asking')}>
          {t('stf_fire_btn')}
        </button>
      </p>
    );
  }
  const fire = async () => {
    setStage('firing');
    const isFired = await fireEmployee(employee.hired_id).catch(() => false);
    if (isFired) onFired();
    else setStage('refused');
  };
  return (
    <div className="fire-zone asking">
      <p>
        {t('stf_fire_pre')}
        <b>{getEmpName(employee)}</b>
        {t('stf_fire_suf')} <small>{t('stf_fire_warning')}</small>
        {stage === 'refused' && (
          <small className="error" role="alert">
            {t('stf_fire_failed')}
          </small>
        )}
      </p>
      <button type="button" className="quiet" disabled={stage === 'firing'} onClick={fire}>
        {t('stf_fire_confirm')}
      </button>
      <button type="button" className="quiet" onClick={() => setStage('closed')}>
        {t('stf_fire_cancel')}
      </button>
    </div>
  );
};
