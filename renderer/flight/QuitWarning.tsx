import { useMissionStore } from '../state/missionStore.ts';
import { t } from '../texts/texts.ts';
import { currentFlightStage } from './currentFlightStage.ts';

/**
 * Warns a player who is about to leave the game during a flight: a flight only counts if the game sees both the take-off and the
 * landing.
 */
export const QuitWarning = () => {
  const isUnderWay = useMissionStore((store) => store.phase !== 'IDLE' && currentFlightStage(store) === 'FLYING');
  return isUnderWay && <p className="error">{t('app_quit_in_flight')}</p>;
};
