import { calcCouponBreakEvenBill } from '../../../rules/market/itemShop.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { dollars } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { buyItem } from './buyItem.ts';
import { ItemCard } from './ItemCard.tsx';
import { quantityInInventory, runUnlessTrading, type ShopOffer, useShop } from './shopStore.ts';
import { TwoClickButton } from './TwoClickButton.tsx';

const OfferCard = ({ offer }: { readonly offer: ShopOffer }) => {
  const { item, item_id, quantity, price } = offer;
  const balance = usePlayerStore((player) => player.balance);
  const isTrading = useShop((shop) => shop.isTrading);
  const owned = useShop(({ inventory }) => quantityInInventory(inventory, item_id));
  const isSoldOut = quantity <= 0;
  const isShort = balance < price;
  const worthFrom = calcCouponBreakEvenBill(item, price);
  return (
    <ItemCard
      item={item}
      advice={worthFrom === null ? null : fill(t('sht_worth'), { price: dollars(worthFrom) })}
      count={
        <>
          <span className={isSoldOut ? 'error' : ''}>{fill(t('sht_stock'), { n: quantity })}</span>
          {owned > 0 && <span>{fill(t('sht_owned'), { n: owned })}</span>}
        </>
      }
      price={<b className={isShort ? 'error' : ''}>{dollars(price)}</b>}
      action={
        <TwoClickButton
          label={t(isSoldOut ? 'sht_sold_out' : isShort ? 'sht_buy_no_bal' : 'sht_buy_btn')}
          question={t('sht_buy_confirm')}
          disabled={isSoldOut || isShort || isTrading}
          onConfirm={() => void runUnlessTrading(() => buyItem(offer))}
        />
      }
    />
  );
};

export const BuyView = () => {
  const offers = useShop((shop) => shop.offers);
  const isOnline = useServerOnline();
  if (!offers) return null;
  return (
    <div className="trade-list">
      {offers.length === 0 && (
        <p className="trade-empty">
          <span aria-hidden>🏪</span>
          {t(isOnline ? 'sht_buy_empty' : 'srv_action_locked')}
        </p>
      )}
      <ul className="item-cards">
        {offers.map((offer) => (
          <OfferCard key={offer.item_id} offer={offer} />
        ))}
      </ul>
    </div>
  );
};
