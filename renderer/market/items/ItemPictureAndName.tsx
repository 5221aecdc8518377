import type { ItemDefinition } from '../../../rules/records/items.ts';
import { regionalFlagSrc } from '../../looks/countryFlagsAndNames.ts';
import { toTintStyle } from '../../looks/tintStyle.ts';
import { t } from '../../texts/texts.ts';
import { getBlueprintInventoryLabels, ITEM_GRADE_COLOR, itemIcon, itemPicture, shownItemName } from './itemLook.ts';
import './items.css';

const RegionalItemFlag = ({ regionCode }: { readonly regionCode: string | null }) => {
  const flag = regionalFlagSrc(regionCode);
  return flag ? <img className="item-flag" src={flag} alt="" aria-hidden /> : <span aria-hidden>🌍</span>;
};

/** Shows an item's picture on a background in the colour of its grade. */
export const ItemPicture = ({ item }: { readonly item: ItemDefinition }) => {
  const picture = itemPicture(item);
  return (
    <span className="item-picture" style={toTintStyle(ITEM_GRADE_COLOR[item.grade ?? 'C'])}>
      {picture && <img src={picture} alt="" />}
      {!picture && item.item_type === 'REGIONAL' && <RegionalItemFlag regionCode={item.region_code} />}
      {!picture && item.item_type !== 'REGIONAL' && <span aria-hidden>{itemIcon(item)}</span>}
    </span>
  );
};

/** Shows an item's name. A blueprint's name takes two lines: the aircraft and the part. */
export const InventoryItemName = ({ item }: { readonly item: ItemDefinition }) => {
  const labels = getBlueprintInventoryLabels(item);
  if (!labels) return <span className={`item-name ${item.grade === 'S' ? 'best' : ''}`}>{shownItemName(item)}</span>;
  return (
    <span className="item-name">
      {labels.aircraftName} {t('item_type_blueprint')}
      <small>{labels.partName}</small>
    </span>
  );
};
