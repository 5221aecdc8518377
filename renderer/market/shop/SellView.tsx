import { useState } from 'react';
import { economyEnabled, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { LongList } from '../../widgets/LongList.tsx';
import { sellAllItems, sellItem } from '../items/sellItems.ts';
import { ItemCard } from './ItemCard.tsx';
import { QuantityDialog } from './QuantityDialog.tsx';
import { listItemsPlayerCanSell, loadShop, runUnlessTrading, type SellableItem, useShop } from './shopStore.ts';
import { type PlayerItemKindFilter, playerItemKindFilters } from './shopTexts.ts';
import { TwoClickButton } from './TwoClickButton.tsx';

const sell = (sale: () => Promise<boolean>): Promise<void> =>
  runUnlessTrading(async () => {
    if (await sale()) await loadShop();
  });

const GoodCard = ({ good, onAsk }: { readonly good: SellableItem; readonly onAsk: () => void }) => {
  const { item, quantity, price } = good;
  const isTrading = useShop((shop) => shop.isTrading);
  return (
    <ItemCard
      item={item}
      count={<span>{fill(t('sht_qty_label'), { n: quantity })}</span>}
      price={<b>💰 {dollars(price)}</b>}
      action={
        quantity > 1 ? (
          <button type="button" className="quiet" disabled={isTrading} onClick={onAsk}>
            {t('sht_sell_btn')}
          </button>
        ) : (
          <TwoClickButton
            label={t('sht_sell_btn')}
            question={t('sht_sell_confirm')}
            disabled={isTrading}
            onConfirm={() => void sell(() => sellItem(item))}
          />
        )
      }
    />
  );
};

export const SellView = () => {
  const shop = useShop();
  const [filter, setFilter] = useState<PlayerItemKindFilter>('all');
  const [askedId, setAskedId] = useState<string | null>(null);
  const goods = listItemsPlayerCanSell(shop);
  const of = (name: PlayerItemKindFilter) => goods.filter(({ item }) => playerItemKindFilters[name].takes(item));
  const shown = of(filter);
  const asked = goods.find(({ item }) => item.item_id === askedId);
  const total = shown.reduce((sum, { price, quantity }) => sum + price * quantity, 0);
  return (
    <>
      <div className="trade-bar">
        {(Object.keys(playerItemKindFilters) as PlayerItemKindFilter[]).map((name) => (
          <button key={name} type="button" aria-pressed={filter === name} onClick={() => setFilter(name)}>
            {t(playerItemKindFilters[name].label)} {of(name).length || ''}
          </button>
        ))}
      </div>
      <div className="trade-list">
        {shown.length === 0 && (
          <p className="trade-empty">
            <span aria-hidden>🎒</span>
            {t('sht_sell_empty')}
            <small>{t('sht_sell_empty_hint')}</small>
          </p>
        )}
        <ul className="item-cards">
          <LongList rows={shown}>
            {(good) => <GoodCard key={good.item.item_id} good={good} onAsk={() => setAskedId(good.item.item_id)} />}
          </LongList>
        </ul>
      </div>
      {shown.length > 1 && (
        <footer className="sell-all">
          <TwoClickButton
            key={filter}
            label={fill(t('sht_sell_all'), { total: formatNumber(total) })}
            question={t('sht_sell_all_confirm')}
            disabled={shop.isTrading}
            onConfirm={() => void sell(() => sellAllItems(shown.map(({ item }) => item.item_id)))}
          />
        </footer>
      )}
      {asked && (
        <QuantityDialog
          good={asked}
          onSell={async (quantity) => {
            // Until the save is synced with the server, nothing can be sold. The dialog then stays open for another attempt.
            const canSell = economyEnabled(useAuthorityStore.getState().status);
            await sell(() => sellItem(asked.item, quantity));
            if (canSell) setAskedId(null);
          }}
          onClose={() => setAskedId(null)}
        />
      )}
    </>
  );
};
