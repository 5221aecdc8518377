import { toTintStyle } from '../looks/tintStyle.ts';
import type { InventoryEntry } from '../market/items/InventoryItemDetails.tsx';
import { ITEM_GRADE_COLOR, ITEM_TYPES } from '../market/items/itemLook.ts';
import { t } from '../texts/texts.ts';

/** Shows the grade and the kind of an item, and how many of it the player has. */
export const ItemGradeAndKind = ({ item: { item_type, grade, quantity } }: { readonly item: InventoryEntry }) => {
  const { label, color } = ITEM_TYPES[item_type] ?? { ...ITEM_TYPES.GENERAL, color: '#888' };
  return (
    <span className="item-chips">
      {item_type !== 'BLUEPRINT' && <b style={toTintStyle(ITEM_GRADE_COLOR[grade ?? 'C'])}>{grade ?? 'C'}</b>}
      <b style={toTintStyle(color)}>{t(label)}</b>
      <span>×{quantity}</span>
    </span>
  );
};
