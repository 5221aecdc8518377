import { useEffect, useState } from 'react';
import { t } from '../texts/texts.ts';
import { AirportFacilityModal } from './AirportDetailsDialog.tsx';

interface Props {
  readonly icao: string;
  /** Called when the dialog, which covers the whole window, opens or closes. */
  readonly onToggle?: (isOpen: boolean) => void;
}

/** Shows a button that opens a dialog with all that the simulator knows of the airport. */
export const AirportFacilityButton = ({ icao, onToggle }: Props) => {
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    if (!isOpen) return;
    onToggle?.(true);
    return () => onToggle?.(false);
  }, [isOpen, onToggle]);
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
