import { useId } from 'react';
import { createPortal } from 'react-dom';
import type { FailureEvidence, MissionFailure } from '../flight/missionFailure.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import './failureNotice.css';

const reasons: Readonly<Record<FailureEvidence['cause'], TextKey>> = {
  CRASH: 'mas_mission_fail_crash',
  SIMULATOR: 'mas_mission_fail_simulator',
  IMPACT: 'mas_mission_fail_impact',
  TOUCHDOWN: 'mas_mission_fail_touchdown',
  SIM_DISCONNECT: 'mas_mission_fail_disconnect',
  CHECK_RIDE_G_FORCE: 'mas_cr_fail_1',
};

const isMeasured = (value: number | undefined): value is number => value !== undefined && Number.isFinite(value) && value > 0;

/** Returns lines that say why the mission failed, what was measured, and what the player loses. */
export const describeMissionFailure = ({ mission, evidence, reputationDelta }: MissionFailure): string[] => {
  const { cause, gForce, touchdownFpm } = evidence;
  // A crash that was stored by an older version of the game may have a cause that isn't listed here.
  const lines = [t(reasons[cause] ?? 'mas_mission_fail_crash')];
  if (isMeasured(gForce)) lines.push(fill(t('mas_mission_fail_g'), { value: gForce.toFixed(2) }));
  if (isMeasured(touchdownFpm)) lines.push(fill(t('mas_mission_fail_fpm'), { value: formatNumber(-Math.round(touchdownFpm)) }));
  if (!mission.isCheckRide && reputationDelta !== undefined && Number.isFinite(reputationDelta)) {
    lines.push(fill(t('mas_mission_fail_reputation'), { value: reputationDelta }));
  }
  if (!mission.isCheckRide) return [...lines, t('mas_mission_fail_no_reward')];
  return [...lines, t('mas_cr_fail_3'), t('mas_cr_fail_again')];
};

interface Props {
  readonly failure: MissionFailure;
  readonly onConfirm: () => void;
}

/** Shows why the flight failed, until the player presses the button. */
export default function MissionFailureNotice({ failure, onConfirm }: Props) {
  const title = t(failure.mission.isCheckRide ? 'mas_cr_fail_title' : 'mas_mission_fail_title');
  const [reason, ...details] = describeMissionFailure(failure);
  const text = useId();
  // The notice covers the whole window, whichever tab is open.
  return createPortal(
    <Dialog label={title} describedBy={text} className="failure-notice">
      <span className="sign" aria-hidden="true">
        ❌
      </span>
      <h2>{title}</h2>
      <div id={text} className="dialog-text">
        <p>{reason}</p>
        {details.map((line) => (
          <p key={line} className="detail">
            {line}
          </p>
        ))}
      </div>
      <footer>
        <button type="button" className="primary" onClick={onConfirm}>
          {t('mas_confirm')}
        </button>
      </footer>
    </Dialog>,
    document.body,
  );
}
