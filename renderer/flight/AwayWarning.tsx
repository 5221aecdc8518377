import { useMissionStore } from '../state/missionStore.ts';
import { t } from '../texts/texts.ts';
import { currentStage } from './ownFlight.ts';

/**
 * Warns a player who is about to leave the game during a flight: a flight only counts if the game sees both the take-off and the
 * landing.
 */
export const AwayWarning = () => {
  const isUnderWay = useMissionStore((store) => store.phase !== 'IDLE' && currentStage(store) === 'FLYING');
  return isUnderWay && <p className="error">{t('app_quit_in_flight')}</p>;
};
