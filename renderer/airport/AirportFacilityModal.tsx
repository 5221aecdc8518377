import { createPortal } from 'react-dom';
import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import './airportFacility.css';
import { FacilityView } from './FacilityView.tsx';
import { useAirportFacility } from './useAirportFacility.ts';

interface Props {
  /** As it is stored. */
  readonly icao: string;
  readonly onClose: () => void;
}

/** What the running simulator knows of an airport. */
export const AirportFacilityModal = ({ icao, onClose }: Props) => {
  const { state, facility, airport } = useAirportFacility(icao);
  // Over the whole window: hidden with the screen that opened it, a modal dialog would lock all others.
  return createPortal(
    <Dialog label={t('afm_title')} className="airport-facility" onDismiss={onClose}>
      <header>
        <h2>{t('afm_title')}</h2>
        <button type="button" aria-label={t('common_close')} onClick={onClose}>
          ×
        </button>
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
