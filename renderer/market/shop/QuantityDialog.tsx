import { useState } from 'react';
import { dollars } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { InventoryItemName, ItemPicture } from '../items/ItemPictureAndName.tsx';
import { type SellableItem, useShop } from './shopStore.ts';

interface Props {
  readonly good: SellableItem;
  readonly onSell: (quantity: number) => Promise<void>;
  readonly onClose: () => void;
}

/** Asks how many pieces of an item to sell. */
export const QuantityDialog = ({ good: { item, quantity: owned, price }, onSell, onClose }: Props) => {
  const [quantity, setQuantity] = useState(1);
  const isTrading = useShop((shop) => shop.isTrading);
  return (
    <Dialog label={t('item_sell_qty_title')} className="quantity" onDismiss={isTrading ? undefined : onClose}>
      <h2>{t('item_sell_qty_title')}</h2>
      <p className="item">
        <ItemPicture item={item} />
        <InventoryItemName item={item} />
      </p>
      <p className="stepper">
        <button type="button" className="quiet" disabled={isTrading || quantity <= 1} onClick={() => setQuantity(quantity - 1)}>
          −
        </button>
        <output>
          {quantity} <small>/ {owned}</small>
        </output>
        <button
          type="button"
          className="quiet"
          disabled={isTrading || quantity >= owned}
          onClick={() => setQuantity(quantity + 1)}
        >
          +
        </button>
      </p>
      <p className="sum">
        {t('item_sell_qty_total')} <b>{dollars(quantity * price)}</b>
      </p>
      <footer>
        <button type="button" className="quiet" disabled={isTrading} onClick={onClose}>
          {t('item_sell_qty_cancel')}
        </button>
        <ServerButton className="primary" disabled={isTrading} onClick={() => void onSell(quantity)}>
          {t('item_sell_qty_confirm')}
        </ServerButton>
      </footer>
    </Dialog>
  );
};
