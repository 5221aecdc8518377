import { useMissionStore } from '../state/missionStore.ts';
import { t } from '../texts/texts.ts';
import { currentStage } from './ownFlight.ts';

/** Shows what it costs to leave the game now: a take-off or landing that the game doesn't see is lost. */
export const AwayWarning = () => {
  const isUnderWay = useMissionStore((store) => store.phase !== 'IDLE' && currentStage(store) === 'FLYING');
  return isUnderWay && <p className="error">{t('app_quit_in_flight')}</p>;
};
