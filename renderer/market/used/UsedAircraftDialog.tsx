import { useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { usedAircraftLifeColor } from '../../../rules/market/aircraftLifeColors.ts';
import { canOperateAtAirport } from '../../../rules/missions/missionAirportsByAircraftClass.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useEconomyEnabled, useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fillDuration } from '../../texts/durations.ts';
import { fill, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { AircraftLifeBar } from '../AircraftLifeBar.tsx';
import { AircraftShowcase } from '../AircraftShowcase.tsx';
import { AircraftSpecs } from '../AircraftSpecs.tsx';
import { useDiscountThanksToMechanic, useHasRequiredRating, useIsHangarFull } from '../aircraftPurchaseLimitsAndDiscounts.ts';
import { aircraftAcquisitionRatingNotice, hubIncompatibleMessage } from '../aircraftPurchaseRefusalTexts.ts';
import { AcquisitionLockIcon, AcquisitionRatingNotice } from '../MissingLicenceRatingNotice.tsx';
import { useMarket } from '../marketStore.ts';
import { RentWithNewAircraft } from '../RentWithNewAircraft.tsx';
import { buyUsed, quoteOffer } from './buyUsed.ts';
import { MechanicDiscount } from './MechanicDiscount.tsx';
import type { UsedOffer } from './usedOffers.ts';

const Life = ({ offer: { life_ratio, aircraft } }: { readonly offer: UsedOffer }) => {
  const color = usedAircraftLifeColor(life_ratio);
  const total = aircraft.total_life_hours;
  return (
    <p className="life">
      {t('mkt_used_life')} <b style={{ color }}>{Math.round(life_ratio * 100)}%</b>
      {total !== null && ` · ${formatNumber(Math.round(total * life_ratio))}h / ${formatNumber(total)}h`}
      <AircraftLifeBar share={life_ratio} color={color} />
    </p>
  );
};

const Prices = ({ offer }: { readonly offer: UsedOffer }) => {
  const balance = usePlayerStore((player) => player.balance);
  const isFull = useIsHangarFull();
  const { discount } = useDiscountThanksToMechanic();
  const { aircraftPrice, delivery, total } = quoteOffer(offer, discount);
  return (
    <p className={`total ${balance < total ? 'short' : ''}`}>
      <b>{dollars(total)}</b>{' '}
      {discount > 0 && <small>{fill(t('mkt_m07_save'), { n: formatNumber(offer.price - aircraftPrice) })}</small>}
      {(discount > 0 || Boolean(delivery)) && (
        <small>
          {t('mkt_used_pickup_lbl')} {dollars(aircraftPrice)} + {t('mkt_delivery_name')} {dollars(delivery ?? 0)}
        </small>
      )}
      {isFull && <small>{t('mkt_hangar_full')}</small>}
    </p>
  );
};

interface Props {
  readonly offer: UsedOffer;
  readonly onClose: () => void;
}

export const UsedAircraftDialog = ({ offer, onClose }: Props) => {
  const { aircraft, icao, seller, expires_at } = offer;
  const { balance, pilotRatingIndex } = usePlayerStore();
  const hub = useMarket((market) => market.hub);
  const { discount } = useDiscountThanksToMechanic();
  const { total, delivery, durationMs } = quoteOffer(offer, discount);
  const mayFly = useHasRequiredRating(aircraft);
  const fitsHub = !hub || canOperateAtAirport(aircraft.allowed_airport_types, hub.type);
  const isFull = useIsHangarFull();
  const isReady = [useServerOnline(), useEconomyEnabled()].every(Boolean);
  /** The first click on the button asks, the second one buys. */
  const [step, setStep] = useState<'look' | 'armed' | 'buying'>('look');
  const left = Date.parse(expires_at) - Date.now();
  const isOpen = mayFly && fitsHub && !isFull && isReady && left > 0;

  const buy = async () => {
    setStep('buying');
    const isBought = await buyUsed(offer, discount).catch((error) => console.error('[MarketTab]', error));
    if (isBought) onClose();
    else setStep('look');
  };
  const label = () => {
    if (step === 'buying') return t('mkt_processing');
    if (isFull) return t('mkt_buy_full');
    if (balance < total) return t('mkt_buy_no_bal');
    return t(step === 'armed' ? 'mkt_buy_btn' : 'mkt_buy_btn_ok');
  };

  return (
    <Dialog label={aircraft.display_name} className="aircraft-dialog" onDismiss={step === 'buying' ? undefined : onClose}>
      <AircraftShowcase aircraft={aircraft} origin={t('mkt_used_badge')} />
      <p className="offer-place">
        <span>
          {t('mkt_pickup_lbl')} <b>{msfsAirportCode(icao)}</b> {seller?.name}
        </span>
        <span>⏱ {left > 0 ? fillDuration('mkt_expires_in', left / 60_000) : t('mkt_expired')}</span>
      </p>
      <Life offer={offer} />
      <AircraftSpecs aircraft={aircraft} />
      <MechanicDiscount />
      {!mayFly && <AcquisitionRatingNotice message={aircraftAcquisitionRatingNotice(pilotRatingIndex, aircraft, true)} />}
      {mayFly && !fitsHub && <AcquisitionRatingNotice message={hubIncompatibleMessage(aircraft.allowed_airport_types)} />}
      <p className="hint">
        ✈{' '}
        {durationMs === null || delivery === null
          ? t('mkt_calculating')
          : `${fillDuration('mkt_delivery_eta', durationMs / 60_000)} · ${fill(t('mkt_delivery_cost'), { cost: formatNumber(delivery) })}`}
      </p>
      <RentWithNewAircraft />
      <footer>
        <Prices offer={offer} />
        <button type="button" className="quiet" disabled={step === 'buying'} onClick={onClose}>
          {t('common_close')}
        </button>
        <button
          // The question is a new button, which doesn't have the focus. So another press of Enter doesn't buy the aircraft.
          key={String(step === 'look')}
          type="button"
          className="primary"
          disabled={!isOpen || balance < total || step === 'buying' || delivery === null}
          title={isReady ? undefined : t('srv_action_locked')}
          onClick={() => (step === 'armed' ? void buy() : setStep('armed'))}
        >
          {!mayFly && <AcquisitionLockIcon />}
          {label()}
        </button>
      </footer>
    </Dialog>
  );
};
