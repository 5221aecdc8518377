import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { confirmLeaseReturn, useLeaseReturns } from './leaseReturns.ts';

/** One dialog for each. */
export const LeaseReturns = () => {
  const [lease] = useLeaseReturns(({ returned }) => returned);
  if (!lease) return null;
  return (
    <Dialog key={lease.eventId} label={t('mkt_lease_returned')} className="notice">
      <p>
        <b>{[lease.aircraftName, lease.registration].filter(Boolean).join(' · ')}</b>
        <br />
        {t('mkt_lease_returned')}
      </p>
      <footer>
        <button type="button" className="primary" onClick={confirmLeaseReturn}>
          {t('app_hire_alert_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
