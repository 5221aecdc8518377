import { useEffect, useState } from 'react';
import type { ReturnedLease } from '../../../bridge/v1/fleet.ts';
import { Dialog } from '../../shell/Dialog.tsx';
import { useAuthorityStore } from '../../state/statusStores.ts';
import { t } from '../../texts/texts.ts';

/** Its lessor has taken an aircraft back because the fee wasn't covered. One dialog for each. */
export const LeaseReturns = () => {
  const [returned, setReturned] = useState<readonly ReturnedLease[]>([]);
  const isSignedOut = useAuthorityStore(({ status }) => status.phase === 'OFFLINE');
  useEffect(() => window.v1API.onLeaseReturned((lease) => setReturned((before) => [...before, lease])), []);
  useEffect(() => {
    if (isSignedOut) setReturned([]);
  }, [isSignedOut]);
  const [lease] = returned;
  if (!lease) return null;
  return (
    <Dialog key={lease.eventId} label={t('mkt_lease_returned')} className="notice">
      <p>
        <b>{[lease.aircraftName, lease.registration].filter(Boolean).join(' · ')}</b>
        <br />
        {t('mkt_lease_returned')}
      </p>
      <footer>
        <button type="button" className="primary" onClick={() => setReturned((before) => before.slice(1))}>
          {t('app_hire_alert_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
