import { createPortal } from 'react-dom';
import { t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import './airportDetails.css';
import { FacilityView } from './AirportDetails.tsx';
import { useAirportDetails } from './useAirportDetails.ts';

interface Props {
  /** The airport's code in the game's data, which might differ from the code that the player reads. */
  readonly icao: string;
  readonly onClose: () => void;
}

/** Shows what the running simulator knows of an airport. */
export const AirportFacilityModal = ({ icao, onClose }: Props) => {
  const { state, facility, airport } = useAirportDetails(icao);
  // Even a hidden modal dialog blocks the whole page. So this one is drawn outside the screen that opened it, which can be hidden
  // while the dialog is open.
  return createPortal(
    <Dialog label={t('afm_title')} className="airport-facility" onDismiss={onClose}>
      <header>
        <h2>{t('afm_title')}</h2>
        <CloseButton onClick={onClose}>×</CloseButton>
      </header>
      {state === 'loading' && <p className="hint">{t('afm_loading')}</p>}
      {state === 'failed' && (
        <p className="error" role="alert">
          {t('afm_failed')}
        </p>
      )}
      {state === 'unavailable' && (
        <div className="unavailable">
          <p role="alert">{t('afm_start_msfs')}</p>
        </div>
      )}
      {facility && <FacilityView facility={facility} fallback={airport} />}
    </Dialog>,
    document.body,
  );
};
