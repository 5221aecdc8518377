import { useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { ALL_CAT_ORDER, getMarketCategory } from '../../../rules/market/aircraftForSale.ts';
import { usedAircraftLifeColor } from '../../../rules/market/aircraftLifeColors.ts';
import { twoDigits } from '../../../rules/times.ts';
import { countryName } from '../../looks/countryFlagsAndNames.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fillDuration, splitMinutes } from '../../texts/durations.ts';
import { fill, t } from '../../texts/texts.ts';
import { LongList } from '../../widgets/LongList.tsx';
import { AircraftCard } from '../AircraftCard.tsx';
import { AircraftLifeBar } from '../AircraftLifeBar.tsx';
import { highestFiguresAmongAircraft } from '../aircraftKeyFigures.ts';
import { useDiscountThanksToMechanic, useIsHangarFull } from '../aircraftPurchaseLimitsAndDiscounts.ts';
import { CataloguePlaceholder } from '../CataloguePlaceholder.tsx';
import { MarketFilterBar } from '../MarketFilterBar.tsx';
import { useMarket } from '../marketStore.ts';
import { quoteOffer } from './buyUsed.ts';
import { MechanicDiscount } from './MechanicDiscount.tsx';
import './used.css';
import { UsedAircraftDialog } from './UsedAircraftDialog.tsx';
import { loadUsedMarket, type UsedOffer, useUsedMarket, useUsedOffers } from './usedOffers.ts';

/** Shows where a used aircraft is, how long it is on sale, and how much of its life is left. */
const Condition = ({ offer }: { readonly offer: UsedOffer }) => {
  const { icao, seller, life_ratio, expires_at } = offer;
  const { durationMs } = quoteOffer(offer, 0);
  const color = usedAircraftLifeColor(life_ratio);
  const left = Date.parse(expires_at) - Date.now();
  const { h, m } = splitMinutes(left / 60_000);
  return (
    <span className="condition">
      <span className="place-of-sale">
        📍 {msfsAirportCode(icao)} · {countryName(seller?.iso_country)}
      </span>
      <span>⏱ {left > 0 ? `${h}h ${twoDigits(m)}m` : t('mkt_expired')}</span>
      {durationMs !== null && <span className="delivery-time">{fillDuration('mkt_delivery_eta', durationMs / 60_000)}</span>}
      <span className="life">
        {t('mkt_used_life')} <b style={{ color }}>{Math.round(life_ratio * 100)}%</b>
        <AircraftLifeBar share={life_ratio} color={color} />
      </span>
    </span>
  );
};

const Price = ({ offer }: { readonly offer: UsedOffer }) => {
  const balance = usePlayerStore((player) => player.balance);
  const isFull = useIsHangarFull();
  const { discount } = useDiscountThanksToMechanic();
  const { aircraftPrice } = quoteOffer(offer, discount);
  const isShort = balance < aircraftPrice;
  return (
    <span className="price">
      <b className={isShort ? 'short' : ''}>{dollars(aircraftPrice)}</b>
      <small>
        {discount > 0 && (
          <>
            <s>{dollars(offer.price)}</s> -{Math.round(discount * 100)}%
          </>
        )}
        {discount === 0 && !isFull && fill(t('mkt_used_price_ref'), { price: formatNumber(offer.price_new) })}
        {isFull && ` ${t('mkt_buy_full')}`}
      </small>
    </span>
  );
};

const NoOffers = () => (
  <div className="trade-empty">
    <span aria-hidden>🔧</span>
    {t('mkt_used_none')}
    <small>{t('mkt_used_none_sub')}</small>
    <button type="button" className="quiet" onClick={() => void loadUsedMarket()}>
      {t('mkt_used_refresh')}
    </button>
  </div>
);

export const UsedAircraftView = () => {
  useUsedMarket();
  const { offers, all, shown } = useUsedOffers();
  const { category, sort } = useMarket(({ choices }) => choices.used);
  const [selectedId, setSelectedId] = useState<number | null>(null);
  // An offer that expires while its dialog is open is still found here, so that the dialog can report the expiry.
  const selected = offers?.find(({ id }) => id === selectedId);
  const headings = ALL_CAT_ORDER.filter((heading) =>
    all.some(({ aircraft }) => getMarketCategory(aircraft.category, aircraft.engine_count ?? 1) === heading),
  );
  const best = highestFiguresAmongAircraft(shown.map(({ aircraft }) => aircraft));
  return (
    <>
      {all.length > 0 && <MarketFilterBar view="used" categories={headings} sorts={['price', 'life', 'dist']} />}
      <MechanicDiscount />
      <div key={`${category} ${sort}`} className="trade-list">
        {!offers && <CataloguePlaceholder text={t('mkt_used_loading')} />}
        {offers && all.length === 0 && <NoOffers />}
        {all.length > 0 && shown.length === 0 && <p className="trade-empty">{t('mkt_used_no_cat')}</p>}
        <div className="aircraft-cards">
          <LongList rows={shown} step={10}>
            {(offer) => (
              <AircraftCard key={offer.id} aircraft={offer.aircraft} best={best} onOpen={() => setSelectedId(offer.id)}>
                <Condition offer={offer} />
                <Price offer={offer} />
              </AircraftCard>
            )}
          </LongList>
        </div>
      </div>
      {selected && <UsedAircraftDialog key={selected.id} offer={selected} onClose={() => setSelectedId(null)} />}
    </>
  );
};
