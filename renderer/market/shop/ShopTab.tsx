import { useEffect, useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirport } from '../../state/referenceData.ts';
import { useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { dollars } from '../../texts/amounts.ts';
import { fill, t, textForCount } from '../../texts/texts.ts';
import { useCurrentMinute } from '../../time/useCurrentMinute.ts';
import { getAirportRoomBg } from '../../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../../weather/weatherScene.ts';
import { Trader } from '../room/Trader.tsx';
import { BuyView } from './BuyView.tsx';
import { SellView } from './SellView.tsx';
import './shop.css';
import { enterShop, leaveShop, listItemsPlayerCanSell, readPlayerInventory, useShop } from './shopStore.ts';
import { getRegionName, shopkeeperLinesWhenPlayerBuys, shopkeeperLinesWhenPlayerSells } from './shopTexts.ts';

const useShopHere = (icao: string): void => {
  const isOnline = useServerOnline();
  const balance = usePlayerStore((player) => player.balance);
  const day = new Date(useCurrentMinute()).toISOString().slice(0, 10);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these values only decide when the goods are loaded
  useEffect(() => {
    enterShop();
    return leaveShop;
  }, [icao, isOnline, day]);
  // If the balance has changed, items might have been bought or sold elsewhere, so the inventory is read again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `balance` only decides when the inventory is read
  useEffect(() => void readPlayerInventory().catch((error) => console.error('[ShopTab]', error)), [balance]);
};

const Header = ({ view, onView }: { readonly view: 'buy' | 'sell'; readonly onView: (view: 'buy' | 'sell') => void }) => {
  const shop = useShop();
  const balance = usePlayerStore((player) => player.balance);
  const goods = listItemsPlayerCanSell(shop).length;
  return (
    <header>
      <h1>{t('sht_title')}</h1>
      <output>
        <small>{t('sht_balance_lbl')}</small>
        {dollars(balance)}
      </output>
      <div className="tabs" role="tablist">
        <button type="button" role="tab" aria-selected={view === 'buy'} onClick={() => onView('buy')}>
          {t('sht_tab_buy')}
        </button>
        <button type="button" role="tab" aria-selected={view === 'sell'} onClick={() => onView('sell')}>
          {t('sht_tab_sell')} {goods > 0 && <b className="count">{goods}</b>}
        </button>
        {view === 'buy' && shop.offers && (
          <span>{fill(textForCount('sht_slots_info', shop.offers.length), { n: shop.offers.length })}</span>
        )}
      </div>
    </header>
  );
};

/** The item shop of the airport where the player is. */
const ShopTab = () => {
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const airport = useAirport(icao);
  const { current } = useWeatherScene();
  const [root, setRoot] = useState<HTMLElement | null>(null);
  const [view, setView] = useState<'buy' | 'sell'>('buy');
  useShopHere(icao);
  return (
    <main className="room-tab trade-room" ref={setRoot}>
      <img className="room" src={getAirportRoomBg('itemshop', current)} alt="" />
      {airport && (
        <Trader
          screen="shop"
          root={root}
          picture={`/images/CHARACTERS/general_npc/itemshop/${airport.type.replace('_', '')}_shop.png`}
          role={t('sht_npc_tag')}
          name={`${msfsAirportCode(icao)} · ${t(getRegionName(airport.iso_country, airport.continent))}`}
          occasion={`${icao} ${view}`}
          lines={(view === 'buy' ? shopkeeperLinesWhenPlayerBuys : shopkeeperLinesWhenPlayerSells)[airport.type]}
          talksOn
        />
      )}
      <section className="room-panel trade-panel shop-panel panel">
        <Header view={view} onView={setView} />
        {view === 'buy' ? <BuyView /> : <SellView />}
      </section>
    </main>
  );
};

export default ShopTab;
