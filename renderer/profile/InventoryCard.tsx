import { useState } from 'react';
import type { InventoryEntry } from '../market/items/InventoryItemDetails.tsx';
import { InventoryItemName } from '../market/items/ItemPictureAndName.tsx';
import { t } from '../texts/texts.ts';
import { LongList } from '../widgets/LongList.tsx';
import { InventoryDialog } from './InventoryDialog.tsx';
import { ItemGradeAndKind } from './ItemGradeAndKind.tsx';
import { useInventory } from './inventory.ts';
import { ProfileCardDetailsButton } from './ProfileCardDetailsButton.tsx';

export const InventoryCard = () => {
  const { entries, load } = useInventory();
  const [isListed, setIsListed] = useState(false);
  /** Set while the dialog is open. `invId` is the clicked item stack's id, or null when the player views all items. */
  const [opened, setOpened] = useState<{ readonly invId: number | null } | null>(null);
  const open = (entry?: InventoryEntry) => {
    setOpened({ invId: entry?.inv_id ?? null });
    void load();
  };
  return (
    <>
      <section className="panel inventory-card">
        <h2>{t('mi_owned_items')}</h2>
        <span>
          <button type="button" className="quiet" onClick={() => open()}>
            {t('common_view_all')}
          </button>
          <ProfileCardDetailsButton of={t('mi_owned_items')} isOpen={isListed} onClick={() => setIsListed(!isListed)}>
            {isListed ? t('common_collapse') : `(${entries.length}) ▼`}
          </ProfileCardDetailsButton>
        </span>
        {isListed && entries.length === 0 && <p>{t('mi_no_items')}</p>}
        {isListed && entries.length > 0 && (
          <ul>
            <LongList rows={entries}>
              {(entry) => (
                <li key={entry.inv_id}>
                  <button type="button" onClick={() => open(entry)}>
                    <InventoryItemName item={entry} />
                    <ItemGradeAndKind item={entry} />
                  </button>
                </li>
              )}
            </LongList>
          </ul>
        )}
      </section>
      {opened && <InventoryDialog entries={entries} first={opened.invId} reload={load} onClose={() => setOpened(null)} />}
    </>
  );
};
