import { useState } from 'react';
import { isLeaseRenewed, isLeaseTermExpired } from '../../../rules/fleet/lease.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { renewLease } from './disposal.ts';
import { LeaseRenewModal } from './LeaseRenewModal.tsx';

interface Props {
  readonly aircraft: OwnedAircraft;
  /** Of the lease that the player was asked about. */
  readonly dueAt: string;
  readonly onClose: () => void;
}

export const RenewLease = ({ aircraft, dueAt, onClose }: Props) => {
  const [step, setStep] = useState<'asking' | 'sending' | 'renewed'>('asking');
  const balance = usePlayerStore((player) => player.balance);
  const renew = async () => {
    setStep('sending');
    const isRenewed = await renewLease(aircraft.id, dueAt).catch((error) => {
      console.error('[MarketTab]', error);
      return false;
    });
    setStep(isRenewed ? 'renewed' : 'asking');
  };
  return (
    <LeaseRenewModal
      instanceId={aircraft.server_instance_id}
      aircraftName={`${aircraft.name} (${aircraft.registration || aircraft.reg})`}
      weeklyFee={aircraft.lease_weekly_fee}
      balance={balance}
      busy={step === 'sending'}
      expired={isLeaseTermExpired(aircraft, getUtcNow())}
      completed={step === 'renewed' || (step === 'asking' && isLeaseRenewed(aircraft, dueAt, getUtcNow()))}
      onConfirm={() => void renew()}
      onCancel={onClose}
    />
  );
};
