/** Sells items and tells the player when it can't be done. What was sold stands in the ledger by its name. */
import type { ItemDefinition } from '../../../rules/records/items.ts';
import type { ServerEconomy } from '../../../rules/records/server/company.ts';
import type { V1Result } from '../../../rules/records/server/result.ts';
import { playSfx } from '../../hub/soundEffects.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/statusStores.ts';
import { getItemName } from '../../texts/recordTexts.ts';
import { fill, t } from '../../texts/texts.ts';
import { showNotice } from '../Notice.tsx';
import { orFailure } from '../receiveAircraft.ts';

interface SoldItems {
  readonly economy: ServerEconomy;
  readonly sale: { readonly total: number };
}

/** `what` names the sale in the diagnostic trace, `describe` gives the line in the ledger. */
const sell = async <Data extends SoldItems>(
  what: string,
  send: () => Promise<V1Result<Data>>,
  describe: (data: Data) => string,
): Promise<boolean> => {
  const refuse = (code: string) => {
    showNotice(fill(t('item_sell_failed'), { code }));
    return false;
  };
  const economyReady = economyEnabled(useAuthorityStore.getState().status);
  window.v1API.diagMark(`inventorySell:${what}:economyReady=${economyReady}`);
  if (!economyReady) return refuse('AUTHORITY_NOT_READY');
  const result = await orFailure(send());
  if (!result.ok) return refuse(result.code);

  const { economy, sale } = result.data;
  usePlayerStore.getState().applyServerEconomy(economy);
  if (sale.total > 0) {
    const entry = { type: 'ITEM_SELL', amount: sale.total, balance_after: economy.balance, description: describe(result.data) };
    // The main process has booked it already, under the item's id.
    const source_key = result.requestId ? `request:${result.requestId}` : null;
    await window.flightLogAPI
      .addTransaction({ ...entry, source_key, created_at: new Date().toISOString() })
      .catch((error) => console.warn('[inventory:sell] local transaction log failed', error));
    playSfx('/sounds/ui/sell_item.mp3');
  }
  return true;
};

/** True when they are sold. The inventory has to be read again. */
export const sellItem = (item: ItemDefinition, quantity = 1): Promise<boolean> => {
  const name = getItemName(item) ?? item.item_id;
  return sell(
    `${quantity > 1 ? 'quantity' : 'single'}:confirm:item=${item.item_id}:qty=${quantity}`,
    () => window.v1API.inventorySell(item.item_id, quantity),
    () => (quantity > 1 ? `${name} ×${quantity}` : name),
  );
};

/** All pieces of each. */
export const sellAllItems = (itemIds: readonly string[]): Promise<boolean> =>
  sell(
    `all:confirm:types=${itemIds.length}`,
    () => window.v1API.inventorySellAll(itemIds),
    ({ sale }) => fill(t('tx_item_sell_all'), { n: sale.items.length }),
  );
