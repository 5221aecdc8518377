import { useState } from 'react';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { RATING_DEFS, type RatingDefinition } from '../../rules/staff/playerLicenceRatings.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isWishOpen, useOpenRequests } from '../state/openRequests.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import { useIsMounted } from '../widgets/useIsMounted.ts';
import { ActiveRide } from './ActiveRide.tsx';
import { applyForCheckRide, dueFee, useCheckRideApplication } from './applyForCheckRide.ts';
import './checkRide.css';

interface NextProps {
  readonly rating: RatingDefinition;
  readonly isWorking: boolean;
  /** Null while a check ride is under way. */
  readonly onApply: (() => void) | null;
}

/**
 * Shows what the next check ride costs and requires. The first click on the button asks for confirmation, the second one pays the
 * fee.
 */
const NextRating = ({ rating, isWorking, onApply }: NextProps) => {
  const { level, balance, checkRidePaidRatings } = usePlayerStore();
  const [isArmed, setIsArmed] = useState(false);
  const isOnline = useServerOnline();
  const isAsked = useOpenRequests((open) => isWishOpen(open, 'POST /v1/operations/check-ride/pay'));
  const fee = dueFee(rating, checkRidePaidRatings);
  const hasLevel = level >= rating.requiredLevel;
  const isPoor = balance < fee;
  const isCutOff = isArmed && !isOnline;
  const hint =
    (isCutOff && t('srv_action_locked')) || (isAsked && t('ans_missing')) || (isPoor && t('crm_err_balance')) || undefined;
  const armed = fee > 0 ? fill(t('crm_confirm_fee'), { fee: formatNumber(fee) }) : t('crm_confirm_free');
  const click = () => {
    setIsArmed(!isArmed);
    if (isArmed) onApply?.();
  };
  return (
    <>
      <span className={hasLevel ? 'success' : 'error'}>{fill(t('crm_lv_need'), { lv: rating.requiredLevel })}</span>
      <span className="fee">{fee > 0 ? dollars(fee) : t('crm_free')}</span>
      {onApply && (
        <button
          // The question is a new button, which doesn't have the focus. So another press of Enter doesn't pay the fee.
          key={String(isArmed)}
          type="button"
          className="primary"
          disabled={isWorking || isAsked || !hasLevel || isPoor || isCutOff}
          title={hint}
          onClick={click}
        >
          {isArmed ? armed : t('crm_apply')}
        </button>
      )}
    </>
  );
};

interface Props {
  readonly onClose: () => void;
  /** Called when the player wants to go to the mission board, where the check ride can be accepted. */
  readonly onStartMission: (mission: CheckRideStatus['mission']) => void;
}

/** Shows all pilot ratings, and lets the player apply for the check ride to the next one. */
export const RatingCheckRideModal = ({ onClose, onStartMission }: Props) => {
  const { pilotRatingIndex, checkRideStatus } = usePlayerStore();
  const { isRunning: isWorking } = useCheckRideApplication();
  const [error, setError] = useState('');
  const isMounted = useIsMounted();
  const ride = checkRideStatus?.status === 'ACTIVE' ? checkRideStatus.mission : null;

  const go = (mission: CheckRideStatus['mission']) => {
    onStartMission(mission);
    onClose();
  };
  const apply = async (rating: RatingDefinition) => {
    setError('');
    const result = await applyForCheckRide(rating).catch(() => t('crm_err_generic'));
    if (typeof result === 'string') setError(result);
    // If the player has closed the dialog meanwhile, the page stays on the current screen. The check ride waits on the mission
    // board. While another mission is active, the mission tab would show that one, so the dialog stays open and says so.
    else if (isMounted.current && useMissionStore.getState().activeMission === null) go(result);
  };
  return (
    <Dialog label={t('crm_title')} className="check-ride-dialog" onDismiss={onClose}>
      <header>
        <h2>{t('crm_title')}</h2>
        <CloseButton aria-label={t('mas_ai_close')} onClick={onClose} />
      </header>
      {ride && <ActiveRide ride={ride} onGo={() => go(ride)} />}
      <ol>
        {RATING_DEFS.map((rating) => {
          const { index, name, requiredLevel } = rating;
          const isHeld = index <= pilotRatingIndex;
          const isNext = index === pilotRatingIndex + 1;
          return (
            <li key={name} className={isHeld ? 'held' : isNext ? 'next' : ''}>
              <strong>
                {name}
                {name === 'Airliner' && !isHeld && <small>{t('crm_airliner_aircraft')}</small>}
              </strong>
              {isHeld && <span className="success">✓ {t('crm_owned')}</span>}
              {isNext && <NextRating rating={rating} isWorking={isWorking} onApply={ride ? null : () => void apply(rating)} />}
              {!isHeld && !isNext && <span className="hint">🔒 {fill(t('crm_lv_locked'), { lv: requiredLevel })}</span>}
            </li>
          );
        })}
      </ol>
      {error && (
        <p className="error" role="alert">
          {error}
        </p>
      )}
      <p className="hint">{t('crm_note')}</p>
    </Dialog>
  );
};
