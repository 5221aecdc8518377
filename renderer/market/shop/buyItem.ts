/** Buys one piece of an item, and checks that the save shows what the server has booked. */

import type { V1Failure, V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { readRefusalCode } from '../../../rules/serverRefusalReason.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { bookCash } from '../../state/cashBook.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { tellPlayerIfAnswerPending } from '../../state/serverAnswers.ts';
import { settle } from '../../state/settle.ts';
import { getItemName } from '../../texts/staffAndItemNames.ts';
import { fill, t } from '../../texts/texts.ts';
import { findItem } from '../items/sellItems.ts';
import { showTradeNotice } from '../tradeNotices.ts';
import { loadShop, quantityInInventory, type ShopOffer } from './shopStore.ts';

type Phase = 'confirm' | 'blocked' | 'worker-result' | 'reload' | 'reload-error';

const trace = (phase: Phase, fields: object): void => window.v1API.diagMark(`shopBuy:${phase}:${JSON.stringify(fields)}`);

const refuse = ({ code, message, requestId }: Pick<V1Failure, 'code' | 'message' | 'requestId'>): void =>
  showTradeNotice(fill(t('item_buy_failed'), { code, message: message || '-', requestId: requestId || '-' }));

type Bought = ServerReplyData<'POST /v1/shop/buy'>;

const takeOver = async (data: Bought, { requestId }: Pick<V1Success, 'requestId'>): Promise<string> => {
  const { economy, purchase, inventory } = data;
  const { item_id } = purchase;
  usePlayerStore.getState().applyServerEconomy(economy);
  const item = await findItem(item_id);
  const description = (item && getItemName(item)) ?? item_id;
  await bookCash({ requestId, data }, { type: 'ITEM_BUY', amount: -purchase.price, description });
  const localQuantity = quantityInInventory(await loadShop(), item_id);
  const serverQuantity = quantityInInventory(inventory, item_id);
  const { balance, economyVersion } = usePlayerStore.getState();
  // If the server has booked something else since this answer, the page already shows newer numbers, which can't be compared with
  // those in the answer.
  const isOlder = (economyVersion ?? 0) > economy.version;
  const balanceProjected = isOlder || balance === economy.balance;
  const inventoryProjected = isOlder || localQuantity === serverQuantity;
  const seen = { balance, serverBalance: economy.balance, balanceProjected, localQuantity, serverQuantity, inventoryProjected };
  trace('reload', { icao: data.shop.icao, item_id, requestId: requestId ?? null, ...seen });
  if (balanceProjected && inventoryProjected) playSfx('/sounds/ui/sell_item.mp3');
  else {
    const message = `balanceProjected=${balanceProjected}, localQuantity=${localQuantity}, serverQuantity=${serverQuantity}`;
    refuse({ code: 'LOCAL_RELOAD_MISMATCH', message, requestId });
  }
  return description;
};

/**
 * Updates the page after a purchase, and returns the item's name. If that fails, tells the player and returns null. It never
 * throws, because the item is bought already.
 */
export const receiveBoughtItem = async (data: Bought, answer: V1Success<Bought>): Promise<string | null> => {
  try {
    return await takeOver(data, answer);
  } catch (error) {
    const failure = { code: 'LOCAL_RELOAD_FAILED', message: String(error), requestId: answer.requestId };
    trace('reload-error', { icao: data.shop.icao, item_id: data.purchase.item_id, ...failure });
    refuse(failure);
    return null;
  }
};

export const buyItem = async ({ item_id, price, quantity: stock }: ShopOffer): Promise<void> => {
  const { balance, currentAirportIcao: icao } = usePlayerStore.getState();
  const economyReady = economyEnabled(useAuthorityStore.getState().status);
  trace('confirm', { icao, item_id, price, stock, balance, economyReady });
  if (balance < price) return;
  if (!economyReady) {
    trace('blocked', { icao, item_id, reason: 'AUTHORITY_NOT_READY' });
    refuse({ code: 'AUTHORITY_NOT_READY', message: 'Economy authority is not ready' });
    return;
  }
  const traceFailure = ({ ok, status, code, message, requestId }: V1Failure): void =>
    trace('worker-result', { icao, item_id, ok, status, code, message: message ?? null, requestId: requestId ?? null });
  await settle(window.v1API.shopBuy(icao, item_id), {
    done: async (data, answer) => {
      const { ok, replayed, requestId = null } = answer;
      const { balance: serverBalance, version: economyVersion } = data.economy;
      const serverInventoryCount = data.inventory.length;
      trace('worker-result', { icao, item_id, ok, replayed, requestId, serverBalance, economyVersion, serverInventoryCount });
      await receiveBoughtItem(data, answer);
    },
    refused: async (refusal) => {
      traceFailure(refusal);
      const code = readRefusalCode(refusal);
      refuse({ ...refusal, code, message: code === 'OUT_OF_STOCK' ? t('sht_sold_out') : refusal.message });
      // If the server has refused the purchase, the shop's offers might have changed, so they are loaded again.
      await loadShop().catch((error) => console.error('[ShopTab]', error));
    },
    unanswered: (failure) => {
      traceFailure(failure);
      if (!tellPlayerIfAnswerPending(failure)) showTradeNotice(t('ans_not_now'));
    },
  });
};
