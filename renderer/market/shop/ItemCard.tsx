import type { ReactNode } from 'react';
import type { ItemDefinition } from '../../../rules/records/items.ts';
import { toTintStyle } from '../../looks/tintStyle.ts';
import { getItemDescription } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { LabelledGroup } from '../../widgets/LabelledGroup.tsx';
import { InventoryItemName, ItemPicture } from '../items/ItemPictureAndName.tsx';
import { ITEM_GRADE_COLOR, shownItemName } from '../items/itemLook.ts';
import { itemTypeLook } from './shopTexts.ts';

interface Props {
  readonly item: ItemDefinition;
  /** The number of pieces that the shop or the player has. */
  readonly count: ReactNode;
  readonly price: ReactNode;
  readonly action: ReactNode;
  /** A hint for buyers, which follows the item's description. */
  readonly advice?: string | null;
}

export const ItemCard = ({ item, count, price, action, advice }: Props) => {
  const { label, color } = itemTypeLook(item);
  return (
    <li className="item-card">
      <ItemPicture item={item} />
      <div>
        <strong>
          <InventoryItemName item={item} />
        </strong>
        <p className="item-chips">
          {item.grade && <b style={toTintStyle(ITEM_GRADE_COLOR[item.grade])}>{item.grade}</b>}
          <b style={toTintStyle(color)}>{t(label)}</b>
          {count}
        </p>
        <p>{[getItemDescription(item), advice].filter(Boolean).join(' ')}</p>
      </div>
      <LabelledGroup name={shownItemName(item)} className="deal">
        {price}
        {action}
      </LabelledGroup>
    </li>
  );
};
