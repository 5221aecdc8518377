import { useId } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { dismissLeaseReturnNotice, useLeaseReturns } from './leaseReturns.ts';

/** Shows a dialog for each leased aircraft that was taken back, one after the other. */
export const LeaseReturns = () => {
  const [lease, next] = useLeaseReturns(({ returned }) => returned);
  const isFleetEmpty = usePlayerStore(({ aircraft }) => aircraft.length === 0);
  const aircraftId = useId();
  if (!lease) return null;
  const reason = t(lease.requiredFee === 0 ? 'mkt_lease_worn_out' : 'mkt_lease_returned');
  return (
    <Dialog key={lease.eventId} label={reason} describedBy={aircraftId} className="notice">
      <p>
        <b id={aircraftId}>{[lease.aircraftName, lease.registration].filter(Boolean).join(' · ')}</b>
        <br />
        {reason}
      </p>
      {isFleetEmpty && !next && <p>{t('mkt_lease_was_last')}</p>}
      <footer>
        <button type="button" className="primary" onClick={dismissLeaseReturnNotice}>
          {t('app_hire_alert_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
