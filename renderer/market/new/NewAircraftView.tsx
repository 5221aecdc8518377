import { useState } from 'react';
import { ALL_CAT_ORDER } from '../../../rules/market/aircraftForSale.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dollars } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { LongList } from '../../widgets/LongList.tsx';
import { AircraftCard } from '../AircraftCard.tsx';
import { highestFiguresAmongAircraft } from '../aircraftKeyFigures.ts';
import { useLeaseFee } from '../aircraftPurchaseLimitsAndDiscounts.ts';
import { CataloguePlaceholder } from '../CataloguePlaceholder.tsx';
import { MarketFilterBar } from '../MarketFilterBar.tsx';
import { useMarket } from '../marketStore.ts';
import { NewAircraftDialog } from './NewAircraftDialog.tsx';
import { listNewAircraft } from './newAircraftAndSellerAirports.ts';

const Price = ({ aircraft }: { readonly aircraft: CatalogueAircraft }) => {
  const balance = usePlayerStore((player) => player.balance);
  const fee = useLeaseFee()(aircraft);
  const isShort = balance < aircraft.price_new && balance < fee;
  return (
    <span className="price">
      <b className={isShort ? 'short' : ''}>{dollars(aircraft.price_new)}</b>
      <small>{fill(t('mkt_lease_btn'), { price: dollars(fee) })}</small>
    </span>
  );
};

export const NewAircraftView = () => {
  const catalogue = useMarket((market) => market.catalogue);
  const choice = useMarket(({ choices }) => choices.buy);
  const fleet = usePlayerStore((player) => player.aircraft);
  const [selectedId, setSelectedId] = useState<string | null>(null);
  const selected = catalogue?.find(({ aircraft_id }) => aircraft_id === selectedId);
  const shown = listNewAircraft(catalogue ?? [], choice);
  const best = highestFiguresAmongAircraft(shown);
  return (
    <>
      <MarketFilterBar view="buy" categories={ALL_CAT_ORDER} sorts={['price']} />
      {/* After a change of category or order, the new `key` makes the list begin at its top again. */}
      <div key={`${choice.category} ${choice.sort}`} className="trade-list">
        {!catalogue && <CataloguePlaceholder text={t('mkt_loading')} />}
        {catalogue && shown.length === 0 && <p className="trade-empty">{t('mkt_no_cat')}</p>}
        <div className="aircraft-cards">
          <LongList rows={shown} step={10}>
            {(aircraft) => {
              const owned = fleet.filter(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id).length;
              return (
                <AircraftCard
                  key={aircraft.aircraft_id}
                  aircraft={aircraft}
                  best={best}
                  badge={owned > 0 && <small className="owned">{fill(t('mkt_owned_badge'), { n: owned })}</small>}
                  onOpen={() => setSelectedId(aircraft.aircraft_id)}
                >
                  <Price aircraft={aircraft} />
                </AircraftCard>
              );
            }}
          </LongList>
        </div>
      </div>
      {selected && <NewAircraftDialog aircraft={selected} onClose={() => setSelectedId(null)} />}
    </>
  );
};
