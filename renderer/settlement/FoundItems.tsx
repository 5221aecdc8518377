import type { ItemDefinition } from '../../rules/records/items.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { InventoryItemName, ItemPicture } from '../market/items/ItemPictureAndName.tsx';
import { ITEM_GRADE_COLOR } from '../market/items/itemLook.ts';
import { formatNumber } from '../texts/amounts.ts';
import { getItemDescription } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';

const WITHOUT_GRADE = '#2ecc71';

const Card = ({ item }: { readonly item: ItemDefinition }) => {
  const { item_type, grade, sell_price, effect_value } = item;
  return (
    <li style={toTintStyle(grade ? ITEM_GRADE_COLOR[grade] : WITHOUT_GRADE)}>
      <ItemPicture item={item} />
      <div>
        <InventoryItemName item={item} /> {grade && <b className="grade">{grade}</b>}
        {item_type !== 'BLUEPRINT' && <small>{getItemDescription(item)}</small>}
        {item_type === 'REGIONAL' && (sell_price ?? 0) > 0 && (
          <small>
            {t('mas_modal_sell')}
            {formatNumber(sell_price ?? 0)}
          </small>
        )}
        {item_type === 'LIMITED' && effect_value && (
          <small>
            {t('mas_modal_scenic')}
            {effect_value}
          </small>
        )}
      </div>
    </li>
  );
};

/** Shows the items that were found at the end of a flight. */
export const FoundItems = ({ items }: { readonly items: readonly ItemDefinition[] }) => (
  <section className="item-drops">
    <h3>{t('mas_modal_drops')}</h3>
    <ul>
      {items.map((item) => (
        <Card key={item.item_id} item={item} />
      ))}
    </ul>
  </section>
);
