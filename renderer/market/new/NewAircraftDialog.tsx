import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { onFleetChange } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { useAsyncResult } from '../../widgets/useAsyncResult.ts';
import { AircraftShowcase } from '../AircraftShowcase.tsx';
import { findCoupon } from '../items/useOwnedCoupons.ts';
import { useMarket } from '../marketStore.ts';
import { isAlreadyInFleet, type UnansweredDeal } from './buyOrLease.ts';
import { ConfirmStep } from './ConfirmStep.tsx';
import { DetailStep } from './DetailStep.tsx';
import { resolveSellerAp, type SellerAirport } from './newAircraftAndSellerAirports.ts';

/** Returns the airport that sells the aircraft. Returns null while it is being looked up, and when there is none. */
const useSeller = (aircraft: CatalogueAircraft): SellerAirport | null => {
  const hub = useMarket((market) => market.hub);
  const seller = useAsyncResult(
    () => resolveSellerAp(aircraft, hub),
    [aircraft, hub],
    null,
    '[MarketTab] Seller airport lookup failed',
  );
  return hub && seller;
};

interface Props {
  readonly aircraft: CatalogueAircraft;
  readonly onClose: () => void;
}

/** Shows a new aircraft, and lets the player buy or lease it. */
export const NewAircraftDialog = ({ aircraft, onClose }: Props) => {
  const seller = useSeller(aircraft);
  const [step, setStep] = useState<'detail' | 'purchase' | 'lease'>('detail');
  const [couponId, setCouponId] = useState<string | null>(null);
  const coupon = useMarket(({ coupons }) => findCoupon(coupons, couponId));
  const [isSending, setIsSending] = useState(false);
  const attempt = useRef<UnansweredDeal>({});
  const closeWhenHere = useEffectEvent(() => {
    if (isAlreadyInFleet(attempt.current)) onClose();
  });
  useEffect(() => {
    if (isSending) return;
    closeWhenHere();
    return onFleetChange(() => closeWhenHere());
  }, [isSending]);

  const settle = async (deal: Promise<boolean>) => {
    setIsSending(true);
    const isOver = await deal.catch((error) => {
      console.error('[MarketTab]', error);
      return false;
    });
    setIsSending(false);
    if (isOver) onClose();
  };

  return (
    <Dialog
      label={aircraft.display_name}
      className="aircraft-dialog"
      // While a request is under way the dialog can't be closed, because the answer decides what it shows next.
      onDismiss={isSending ? undefined : step === 'detail' ? onClose : () => setStep('detail')}
    >
      <AircraftShowcase aircraft={aircraft} origin={t('mkt_new_badge')} />
      {step === 'detail' || !seller ? (
        <DetailStep
          aircraft={aircraft}
          coupon={coupon}
          hasSeller={seller !== null}
          onCoupon={(chosen) => setCouponId(chosen?.itemId ?? null)}
          onProceed={setStep}
          onClose={onClose}
        />
      ) : (
        <ConfirmStep
          aircraft={aircraft}
          seller={seller}
          coupon={coupon}
          isSending={isSending}
          mode={step}
          attempt={attempt.current}
          onDeal={(deal) => void settle(deal)}
          onBack={() => setStep('detail')}
        />
      )}
    </Dialog>
  );
};
