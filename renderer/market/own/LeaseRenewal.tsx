import { useState } from 'react';
import { hasLeaseBeenRenewed, isLeaseTermExpired } from '../../../rules/fleet/lease.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { LeaseRenewModal } from './LeaseRenewModal.tsx';

interface Props {
  readonly aircraft: OwnedAircraft;
  /**
   * The end of the lease, as it was when the dialog was opened. If `aircraft` has a later end now, the lease has already been
   * renewed.
   */
  readonly dueAt: string;
  /**
   * Returns null when the lease is renewed, otherwise the reason for the failure. The reason is empty when the player has already
   * read it.
   */
  readonly renew: (aircraftId: number, dueAt: string) => Promise<string | null>;
  readonly onClose: () => void;
}

export const LeaseRenewal = ({ aircraft, dueAt, renew, onClose }: Props) => {
  const [step, setStep] = useState<'asking' | 'sending' | 'renewed'>('asking');
  const [error, setError] = useState<string | null>(null);
  const balance = usePlayerStore((player) => player.balance);
  const confirm = async () => {
    setStep('sending');
    const reason = await renew(aircraft.id, dueAt).catch((cause) => {
      console.error('[lease]', cause);
      return t('mkt_lease_renew_failed');
    });
    setError(reason);
    setStep(reason === null ? 'renewed' : 'asking');
  };
  return (
    <LeaseRenewModal
      instanceId={aircraft.server_instance_id}
      aircraftName={`${aircraft.name} (${aircraft.registration || aircraft.reg})`}
      weeklyFee={aircraft.lease_weekly_fee}
      balance={balance}
      busy={step === 'sending'}
      expired={isLeaseTermExpired(aircraft, getUtcNow())}
      completed={step === 'renewed' || (step === 'asking' && hasLeaseBeenRenewed(aircraft, dueAt, getUtcNow()))}
      error={error}
      onConfirm={() => void confirm()}
      onCancel={onClose}
    />
  );
};
