import { getBuyPrice } from '../../../rules/market/aircraftPrices.ts';
import { canOperateAtAirport } from '../../../rules/missions/missionAirportsByAircraftClass.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { formatCompactCurrency } from '../../../rules/roundAndFormatDollars.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { AircraftSpecs } from '../AircraftSpecs.tsx';
import { useHasRequiredRating, useIsHangarFull, useLeaseFee } from '../aircraftPurchaseLimitsAndDiscounts.ts';
import { aircraftAcquisitionRatingNotice, hubIncompatibleMessage } from '../aircraftPurchaseRefusalTexts.ts';
import type { Coupon } from '../items/useOwnedCoupons.ts';
import { AcquisitionLockIcon, AcquisitionRatingNotice } from '../MissingLicenceRatingNotice.tsx';
import { useMarket } from '../marketStore.ts';

interface CouponChoice {
  readonly aircraft: CatalogueAircraft;
  readonly coupon: Coupon | null;
  readonly onCoupon: (coupon: Coupon | null) => void;
}

/** Shows only the coupons for this aircraft's category, since no others are valid for it. */
const Coupons = ({ aircraft, coupon, onCoupon }: CouponChoice) => {
  const all = useMarket((market) => market.coupons);
  const prefix = `ITM_DISC_${aircraft.category.toUpperCase().replaceAll(' ', '_')}_`;
  const usable = all.filter(({ itemId }) => itemId.startsWith(prefix));
  if (usable.length === 0) return null;
  return (
    <fieldset className="coupons">
      <legend>{t('mkt_coupon_label')}</legend>
      <button type="button" aria-pressed={coupon === null} onClick={() => onCoupon(null)}>
        {t('mkt_coupon_none')}
      </button>
      {usable.map((each) => (
        <button key={each.itemId} type="button" aria-pressed={coupon?.itemId === each.itemId} onClick={() => onCoupon(each)}>
          {each.name} (-{Math.round(each.effect * 100)}%)
          {coupon?.itemId !== each.itemId && ` ×${each.quantity}`}
        </button>
      ))}
    </fieldset>
  );
};

interface Props extends CouponChoice {
  readonly hasSeller: boolean;
  readonly onProceed: (mode: 'purchase' | 'lease') => void;
  readonly onClose: () => void;
}

export const DetailStep = ({ aircraft, coupon, hasSeller, onCoupon, onProceed, onClose }: Props) => {
  const balance = usePlayerStore((player) => player.balance);
  const ratingIndex = usePlayerStore((player) => player.pilotRatingIndex);
  const hub = useMarket((market) => market.hub);
  const mayFly = useHasRequiredRating(aircraft);
  const isFull = useIsHangarFull();
  const fee = useLeaseFee()(aircraft);
  const price = getBuyPrice(aircraft, coupon?.effect);
  const fitsHub = !hub || canOperateAtAirport(aircraft.allowed_airport_types, hub.type);
  const isOpen = mayFly && fitsHub && !isFull && hasSeller;
  const buyLabel = isFull ? 'mkt_buy_full' : balance < price ? 'mkt_buy_no_bal' : 'mkt_buy_btn_ok';
  return (
    <>
      <AircraftSpecs aircraft={aircraft} />
      <Coupons aircraft={aircraft} coupon={coupon} onCoupon={onCoupon} />
      {!mayFly && <AcquisitionRatingNotice message={aircraftAcquisitionRatingNotice(ratingIndex, aircraft)} />}
      {mayFly && !fitsHub && <AcquisitionRatingNotice message={hubIncompatibleMessage(aircraft.allowed_airport_types)} />}
      <footer>
        <p className={`total ${balance < price && balance < fee ? 'short' : ''}`}>
          <b>{dollars(price)}</b>{' '}
          {coupon && <small>{fill(t('mkt_orig_price'), { price: formatNumber(getBuyPrice(aircraft)) })}</small>}
          {isFull && <small>{t('mkt_hangar_full')}</small>}
        </p>
        <button type="button" className="quiet" onClick={onClose}>
          {t('common_close')}
        </button>
        <button type="button" className="quiet" disabled={!isOpen || balance < fee} onClick={() => onProceed('lease')}>
          {!mayFly && <AcquisitionLockIcon />}
          {fill(t('mkt_lease_btn'), { price: formatCompactCurrency(fee) })}
        </button>
        <button type="button" className="primary" disabled={!isOpen || balance < price} onClick={() => onProceed('purchase')}>
          {!mayFly && <AcquisitionLockIcon />}
          {t(buyLabel)}
        </button>
      </footer>
    </>
  );
};
