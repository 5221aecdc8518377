import { useMissionStore } from '../state/missionStore.ts';
import { t } from '../texts/texts.ts';
import { currentStage } from './ownFlight.ts';

/** For whoever is about to leave the game: a take-off or landing that it hasn't seen costs him his flight. */
export const AwayWarning = () => {
  const isUnderWay = useMissionStore((store) => store.phase !== 'IDLE' && currentStage(store) === 'FLYING');
  return isUnderWay && <p className="error">{t('app_quit_in_flight')}</p>;
};
