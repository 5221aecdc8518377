import { useState } from 'react';
import { t } from '../../texts/texts.ts';
import { AirportFacilityModal } from './AirportFacilityModal.tsx';

/** Stands beside an airport's code, and opens what the simulator knows of the airport. */
export const AirportFacilityButton = ({ icao }: { readonly icao: string }) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        className="open-facility"
        aria-label={t('afm_open')}
        title={t('afm_open')}
        onClick={() => setIsOpen(true)}
      >
        ⌕
      </button>
      {isOpen && <AirportFacilityModal icao={icao} onClose={() => setIsOpen(false)} />}
    </>
  );
};
