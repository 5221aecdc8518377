/** Sells items and books the money in the ledger, or tells the player why a sale failed. */
import type { ServerAnswerForSettle } from '../../../bridge/channelDeclarations.ts';
import type { ItemDefinition } from '../../../rules/records/items.ts';
import type { V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import type { ServerEconomy } from '../../../rules/records/server/company.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { bookCash } from '../../state/cashBook.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { getItemName } from '../../texts/staffAndItemNames.ts';
import { fill, t, textForCount } from '../../texts/texts.ts';
import { showNoticeIfTradeFailed } from '../tradeNotices.ts';

interface SoldItems {
  readonly economy: ServerEconomy;
  readonly sale: { readonly total: number };
}

/** Books a sale, and returns the description that the ledger shows for it. */
const receive = async (data: SoldItems, answer: V1Success<SoldItems>, description: string): Promise<string> => {
  usePlayerStore.getState().applyServerEconomy(data.economy);
  if (data.sale.total > 0) {
    await bookCash(answer, { type: 'ITEM_SELL', amount: data.sale.total, description });
    playSfx('/sounds/ui/sell_item.mp3');
  }
  return description;
};

type SoldItem = ServerReplyData<'POST /v1/inventory/sell'>;

export const receiveItemSaleAnswer = async (data: SoldItem, answer: V1Success<SoldItem>, quantity: number): Promise<string> => {
  const { item_id } = data.sale;
  const item = await findItem(item_id);
  const name = (item && getItemName(item)) ?? item_id;
  return receive(data, answer, quantity > 1 ? `${name} ×${quantity}` : name);
};

type SoldStacks = ServerReplyData<'POST /v1/inventory/sell-all'>;

export const receiveStackSaleAnswer = (data: SoldStacks, answer: V1Success<SoldStacks>): Promise<string> =>
  receive(data, answer, fill(textForCount('tx_item_sell_all', data.sale.items.length), { n: data.sale.items.length }));

export const findItem = async (itemId: string): Promise<ItemDefinition | undefined> =>
  (await window.itemsAPI.getAll()).find(({ item_id }) => item_id === itemId);

const refuse = ({ code }: { readonly code: string }): string => fill(t('item_sell_failed'), { code });

/** Sends a sale to the server. `kind`, `what` and `item` describe the sale in the diagnostic trace. */
const sell = async <Data extends SoldItems>(
  { kind, what, item = '' }: { readonly kind: 'single' | 'quantity' | 'all'; readonly what: string; readonly item?: string },
  send: () => ServerAnswerForSettle<Data>,
  done: (data: Data, answer: V1Success<Data>) => Promise<string>,
): Promise<boolean> => {
  const economyReady = economyEnabled(useAuthorityStore.getState().status);
  window.v1API.diagMark(`inventorySell:${kind}:confirm:${item}${what}:economyReady=${economyReady}`);
  if (!economyReady) window.v1API.diagMark(`inventorySell:${kind}:blocked:${item}reason=AUTHORITY_NOT_READY`);
  return showNoticeIfTradeFailed(
    economyReady ? await settleAndExplainFailure(send(), done, refuse) : refuse({ code: 'AUTHORITY_NOT_READY' }),
  );
};

/** Sells one piece, or as many as `chosen`. Returns true when they are sold. The caller then has to read the inventory again. */
export const sellItem = ({ item_id }: ItemDefinition, chosen?: number): Promise<boolean> => {
  const quantity = chosen ?? 1;
  return sell<SoldItem>(
    { kind: chosen === undefined ? 'single' : 'quantity', item: `item=${item_id}:`, what: `qty=${quantity}` },
    () => window.v1API.inventorySell(item_id, quantity),
    (data, answer) => receiveItemSaleAnswer(data, answer, quantity),
  );
};

/** Sells all pieces of each item. Returns true when they are sold. */
export const sellAllItems = (itemIds: readonly string[]): Promise<boolean> =>
  sell({ kind: 'all', what: `types=${itemIds.length}` }, () => window.v1API.inventorySellAll(itemIds), receiveStackSaleAnswer);
