import { useState } from 'react';
import type { AirportType } from '../../rules/records/airports.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { fill, type TextKey, t, textForCount } from '../texts/texts.ts';
import { getAirportRoomBg } from '../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { AcquiredAircraftDialog } from './AcquiredAircraftDialog.tsx';
import { type MarketView, showView, useMarket } from './marketStore.ts';
import { NewAircraftView } from './new/NewAircraftView.tsx';
import { listNewAircraft } from './new/newAircraftAndSellerAirports.ts';
import { OwnAircraftView } from './own/OwnAircraftView.tsx';
import { Trader } from './room/Trader.tsx';
import { UsedAircraftView } from './used/UsedAircraftView.tsx';
import { useUsedOffers } from './used/usedOffers.ts';
import { useMarketData } from './useMarketData.ts';

const dealerNames = {
  large_airport: 'mkt_dealer_large',
  medium_airport: 'mkt_dealer_medium',
  small_airport: 'mkt_dealer_small',
} as const satisfies Record<AirportType, TextKey>;

const dealerLines: Readonly<Record<AirportType, readonly TextKey[]>> = {
  large_airport: [
    'mkt_dealer_large_0',
    'mkt_dealer_large_1',
    'mkt_dealer_large_2',
    'mkt_dealer_large_3',
    'mkt_dealer_large_4',
    'mkt_dealer_large_5',
    'mkt_dealer_large_6',
    'mkt_dealer_large_7',
  ],
  medium_airport: [
    'mkt_dealer_medium_0',
    'mkt_dealer_medium_1',
    'mkt_dealer_medium_2',
    'mkt_dealer_medium_3',
    'mkt_dealer_medium_5',
    'mkt_dealer_medium_6',
    'mkt_dealer_medium_7',
  ],
  small_airport: [
    'mkt_dealer_small_0',
    'mkt_dealer_small_1',
    'mkt_dealer_small_2',
    'mkt_dealer_small_3',
    'mkt_dealer_small_4',
    'mkt_dealer_small_5',
    'mkt_dealer_small_6',
    'mkt_dealer_small_7',
  ],
};

const views: readonly (readonly [MarketView, TextKey])[] = [
  ['buy', 'mkt_btn_catalog'],
  ['used', 'mkt_btn_used'],
  ['sell', 'mkt_btn_sell'],
];

const Subtitle = () => {
  const { view, catalogue, choices } = useMarket();
  const { all, shown } = useUsedOffers();
  const owned = usePlayerStore(({ aircraft }) => aircraft.length);
  if (view === 'buy') {
    const n = listNewAircraft(catalogue ?? [], choices.buy).length;
    return <p>{fill(textForCount('mkt_sub_catalog', n), { n })}</p>;
  }
  if (view === 'sell') return <p>{fill(t('mkt_sub_sell'), { n: owned })}</p>;
  return (
    <p>
      {fill(t('mkt_sub_used'), { n: shown.length })}{' '}
      {choices.used.category !== 'ALL' && fill(t('mkt_used_total_suffix'), { n: all.length })}
    </p>
  );
};

/** Shows the aircraft dealer at the player's airport, who sells new and used aircraft and buys those of the company. */
const MarketTab = () => {
  useMarketData();
  const view = useMarket((market) => market.view);
  const { current } = useWeatherScene();
  const { type, icao } = current.airport;
  const [root, setRoot] = useState<HTMLElement | null>(null);
  return (
    <main className="room-tab trade-room" ref={setRoot}>
      {type && (
        <>
          <img className="room" src={getAirportRoomBg('aircraftmarket', current)} alt="" />
          <Trader
            screen="market"
            root={root}
            picture={`/images/CHARACTERS/aircraftmarket/${type.replace('_airport', '')}_aircraft_dealer.png`}
            role={t('mkt_dealer_label')}
            name={t(dealerNames[type])}
            occasion={icao ?? ''}
            lines={dealerLines[type]}
          />
        </>
      )}
      <section className="room-panel trade-panel market-panel panel">
        <header>
          <h1>{t('mkt_title')}</h1>
          <Subtitle />
          <div className="tabs" role="tablist">
            {views.map(([each, label]) => (
              <button key={each} type="button" role="tab" aria-selected={view === each} onClick={() => showView(each)}>
                {t(label)}
              </button>
            ))}
          </div>
        </header>
        {view === 'buy' && <NewAircraftView />}
        {view === 'used' && <UsedAircraftView />}
        {view === 'sell' && <OwnAircraftView />}
      </section>
      <AcquiredAircraftDialog />
    </main>
  );
};

export default MarketTab;
