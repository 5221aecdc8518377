import { useState } from 'react';
import type { ItemType } from '../../rules/records/items.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { InvDetailPanel, type InventoryEntry } from '../market/items/InventoryItemDetails.tsx';
import { InventoryItemName, ItemPicture } from '../market/items/ItemPictureAndName.tsx';
import { ITEM_GRADE_COLOR, ITEM_TYPES } from '../market/items/itemLook.ts';
import { sellItem } from '../market/items/sellItems.ts';
import { t, textForCount } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import { LongList } from '../widgets/LongList.tsx';
import { ItemGradeAndKind } from './ItemGradeAndKind.tsx';
import './inventory.css';

const filters: readonly (ItemType | 'ALL')[] = ['ALL', 'GENERAL', 'REGIONAL', 'BLUEPRINT', 'LIMITED'];

interface Props {
  readonly entries: readonly InventoryEntry[];
  /** The `inv_id` of the stack that is selected when the dialog opens. */
  readonly first: number | null;
  readonly reload: () => Promise<void>;
  readonly onClose: () => void;
}

/** Shows all items that the player owns, and the chosen one in detail. */
export const InventoryDialog = ({ entries, first, reload, onClose }: Props) => {
  const [filter, setFilter] = useState<ItemType | 'ALL'>('ALL');
  const [selectedId, setSelectedId] = useState(first);
  const of = (type: ItemType | 'ALL') => entries.filter(({ item_type }) => type === 'ALL' || item_type === type);
  const shown = of(filter);
  const selected = entries.find(({ inv_id }) => inv_id === selectedId);
  const sell = async (item: InventoryEntry) => {
    if (!(await sellItem(item))) return;
    await reload();
    setSelectedId(null);
  };
  return (
    <Dialog label={t('mi_owned_items')} className="inventory" onDismiss={onClose}>
      <header>
        <h2>{t('inv_title')}</h2>
        <p>
          {entries.length}
          {textForCount('inv_count_suffix', entries.length)}
        </p>
        <CloseButton onClick={onClose} />
      </header>
      <div className="tabs" role="tablist">
        {filters.map((type) => (
          <button
            key={type}
            type="button"
            role="tab"
            aria-selected={type === filter}
            style={type === 'ALL' ? undefined : toTintStyle(ITEM_TYPES[type].color)}
            onClick={() => {
              setFilter(type);
              setSelectedId(null);
            }}
          >
            {t(type === 'ALL' ? 'inv_filter_all' : ITEM_TYPES[type].label)} <small>{of(type).length}</small>
          </button>
        ))}
      </div>
      <div className="stacks">
        {shown.length === 0 && <p className="none">{t('inv_empty_category')}</p>}
        <ul>
          <LongList rows={shown}>
            {(entry) => (
              <li key={entry.inv_id}>
                <button
                  type="button"
                  aria-pressed={entry === selected}
                  style={toTintStyle(ITEM_GRADE_COLOR[entry.grade ?? 'C'])}
                  onClick={() => setSelectedId(entry === selected ? null : entry.inv_id)}
                >
                  <ItemPicture item={entry} />
                  <InventoryItemName item={entry} />
                  <ItemGradeAndKind item={entry} />
                </button>
              </li>
            )}
          </LongList>
        </ul>
      </div>
      <div className="chosen">
        {selected ? (
          <InvDetailPanel key={selected.inv_id} item={selected} inventory={entries} onSell={sell} />
        ) : (
          <p className="none">
            <span aria-hidden>👈</span>
            {t('inv_select_hint')}
          </p>
        )}
      </div>
    </Dialog>
  );
};
