import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { getBuyPrice } from '../../../rules/market/aircraftPrices.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useEconomyEnabled } from '../../state/serverAndSimulatorStatus.ts';
import { dollars } from '../../texts/amounts.ts';
import { fillDuration } from '../../texts/durations.ts';
import { fill, t } from '../../texts/texts.ts';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { useLeaseFee } from '../aircraftPurchaseLimitsAndDiscounts.ts';
import type { Coupon } from '../items/useOwnedCoupons.ts';
import { useMarket } from '../marketStore.ts';
import { RentWithNewAircraft } from '../RentWithNewAircraft.tsx';
import { buyNewAircraft, leaseNewAircraft, type UnansweredDeal } from './buyOrLease.ts';
import './delivery.css';
import { getDeliveryDurationMs, type SellerAirport } from './newAircraftAndSellerAirports.ts';

/** Shows the aircraft's route from the seller to the hub. */
const Delivery = ({ seller, cruiseSpeedKts }: { readonly seller: SellerAirport; readonly cruiseSpeedKts: number | null }) => {
  const hub = useMarket((market) => market.hub);
  const durationMs = getDeliveryDurationMs(seller, hub?.icao, cruiseSpeedKts);
  const from = (
    <div>
      <small>{t('mkt_seller_lbl')}</small>
      <b>{msfsAirportCode(seller.icao)}</b>
      <small>{seller.name}</small>
    </div>
  );
  if (durationMs === 0) {
    return (
      <section className="delivery">
        {from}
        <span />
        <div>
          <b>{t('mkt_pickup_at_hub')}</b>
          <small>{t('mkt_pickup_at_hub_desc')}</small>
        </div>
      </section>
    );
  }
  return (
    <section className="delivery">
      {from}
      <i />
      <div>
        <small>★ HUB</small>
        <b>{msfsAirportCode(hub?.icao)}</b>
        <small>{hub?.name}</small>
      </div>
    </section>
  );
};

interface Props {
  readonly mode: 'purchase' | 'lease';
  readonly aircraft: CatalogueAircraft;
  readonly seller: SellerAirport;
  readonly coupon: Coupon | null;
  readonly attempt: UnansweredDeal;
  readonly isSending: boolean;
  readonly onDeal: (deal: Promise<boolean>) => void;
  readonly onBack: () => void;
}

/** Shows the seller, the delivery time and the price, and asks the player to confirm the purchase or lease. */
export const ConfirmStep = ({ mode, aircraft, seller, coupon, attempt, isSending, onDeal, onBack }: Props) => {
  const balance = usePlayerStore((player) => player.balance);
  const hubIcao = useMarket((market) => market.hub?.icao);
  const isReady = useEconomyEnabled();
  const fee = useLeaseFee()(aircraft);
  const isLease = mode === 'lease';
  const amount = isLease ? fee : getBuyPrice(aircraft, coupon?.effect);
  const durationMs = getDeliveryDurationMs(seller, hubIcao, aircraft.cruise_speed_kts);
  const deal = { aircraft, seller, attempt };
  const label = isLease ? 'mkt_lease_confirm_btn' : 'mkt_buy_btn';
  return (
    <>
      <h3>{t(isLease ? 'mkt_lease_confirm_title' : 'mkt_purchase_confirm_title')}</h3>
      {isLease && <p>{fill(t('mkt_lease_confirm_question'), { price: dollars(fee) })}</p>}
      <Delivery seller={seller} cruiseSpeedKts={aircraft.cruise_speed_kts} />
      <p className="hint">
        {durationMs > 0 && `${fillDuration('mkt_delivery_eta', durationMs / 60_000)} · `}
        {t('mkt_delivery_free')}
      </p>
      <RentWithNewAircraft />
      <footer>
        <p className="total">
          <small>{t(isLease ? 'mkt_lease_weekly_fee' : 'mkt_total_price')}</small> <b>{dollars(amount)}</b>
        </p>
        <button type="button" className="quiet" disabled={isSending} onClick={onBack}>
          {t('common_cancel')}
        </button>
        <ServerButton
          className="primary"
          wish={isLease ? 'POST /v1/aircraft/lease' : 'POST /v1/aircraft/purchase'}
          whom={aircraft.aircraft_id}
          disabled={isSending || balance < amount || !isReady}
          title={isReady ? undefined : t('srv_action_locked')}
          onClick={() => onDeal(isLease ? leaseNewAircraft(deal, fee) : buyNewAircraft(deal, coupon))}
        >
          {t(isSending ? 'mkt_processing' : balance < amount ? 'mkt_buy_no_bal' : label)}
        </ServerButton>
      </footer>
    </>
  );
};
