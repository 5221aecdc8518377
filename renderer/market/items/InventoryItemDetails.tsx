import { useState } from 'react';
import { getSellPrice } from '../../../rules/market/itemShop.ts';
import type { ItemDefinition } from '../../../rules/records/items.ts';
import { toTintStyle } from '../../looks/tintStyle.ts';
import { dollars } from '../../texts/amounts.ts';
import { getItemDescription } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { InventoryItemName, ItemPicture } from './ItemPictureAndName.tsx';
import { findBlueprintCollectionProgress, ITEM_GRADE_COLOR, ITEM_TYPES } from './itemLook.ts';

/** An item's definition, with the quantity that the player has. */
export type InventoryEntry = ItemDefinition & { readonly quantity: number; readonly inv_id: number };

const BlueprintSet = ({ item, inventory }: { readonly item: InventoryEntry; readonly inventory: readonly InventoryEntry[] }) => {
  const set = findBlueprintCollectionProgress(item, inventory);
  if (!set) return null;
  const { baseName, owned, total } = set;
  return (
    <section className="blueprint-set">
      <h3>
        {baseName} {t('item_set_suffix')}
      </h3>
      <progress value={Math.min(owned, total)} max={total} />
      <p>
        {owned} / {total}
        {t('item_bp_owned_unit')} {owned >= total && t('item_bp_complete')}
      </p>
    </section>
  );
};

const Description = ({ item }: { readonly item: ItemDefinition }) =>
  item.effect_type ? (
    <dl>
      <dt>{t('item_effect')}</dt>
      <dd>{getItemDescription(item)}</dd>
    </dl>
  ) : (
    <p>{getItemDescription(item)}</p>
  );

const SellButton = ({ item, onSell }: Pick<Props, 'item' | 'onSell'>) => {
  const [isSelling, setIsSelling] = useState(false);
  const price = dollars(getSellPrice(item));
  const sell = async () => {
    setIsSelling(true);
    await onSell(item);
    setIsSelling(false);
  };
  return (
    <ServerButton className="primary" disabled={isSelling} onClick={() => void sell()}>
      {t('item_action_sell_prefix')}+{price}
    </ServerButton>
  );
};

interface Props {
  readonly item: InventoryEntry;
  /** All items that the player has. */
  readonly inventory: readonly InventoryEntry[];
  readonly onSell: (item: InventoryEntry) => Promise<unknown>;
}

/** Describes an item, and lets the player sell it. */
export const InvDetailPanel = ({ item, inventory, onSell }: Props) => {
  const price = getSellPrice(item);
  const { label, color } = ITEM_TYPES[item.item_type] ?? { ...ITEM_TYPES.GENERAL, color: '#888' };
  const grade = item.grade ?? 'C';
  return (
    <aside className="item-detail">
      <ItemPicture item={item} />
      <p className="item-chips">
        {item.item_type !== 'BLUEPRINT' && (
          <b style={toTintStyle(ITEM_GRADE_COLOR[grade])}>
            {grade} {t('item_grade_suffix')}
          </b>
        )}
        <b style={toTintStyle(color)}>{t(label)}</b>
      </p>
      <h2>
        <InventoryItemName item={item} />
      </h2>
      <Description item={item} />
      <BlueprintSet item={item} inventory={inventory} />
      <dl>
        <dt>{t('item_qty_owned')}</dt>
        <dd>{item.quantity}</dd>
        {price > 0 && (
          <>
            <dt>{t('item_sell_price')}</dt>
            <dd>
              {dollars(price)} {item.item_type === 'GENERAL' && item.sell_price === 0 && <small>{t('item_grade_basis')}</small>}
            </dd>
          </>
        )}
      </dl>
      {price > 0 && item.quantity > 0 ? (
        <SellButton item={item} onSell={onSell} />
      ) : (
        <p className="hint">{t('item_no_action')}</p>
      )}
    </aside>
  );
};
