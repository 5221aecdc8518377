/** Buys one piece, and looks whether the save shows what the server has booked. */
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import type { V1Failure } from '../../../rules/records/server/result.ts';
import { playSfx } from '../../hub/soundEffects.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/statusStores.ts';
import { getItemName } from '../../texts/recordTexts.ts';
import { fill, t } from '../../texts/texts.ts';
import { showNotice } from '../Notice.tsx';
import { orFailure } from '../receiveAircraft.ts';
import { loadShop, type Offer, quantityOf } from './shopStore.ts';

type Phase = 'confirm' | 'blocked' | 'worker-result' | 'reload' | 'reload-error';

const trace = (phase: Phase, fields: object): void => window.v1API.diagMark(`shopBuy:${phase}:${JSON.stringify(fields)}`);

const refuse = ({ code, message, requestId }: Pick<V1Failure, 'code' | 'message' | 'requestId'>): void =>
  showNotice(fill(t('item_buy_failed'), { code, message: message || '-', requestId: requestId || '-' }));

/** The money is gone: whatever fails from here on, the item is the player's. */
const takeOver = async (
  { item, item_id }: Offer,
  icao: string,
  { economy, purchase, inventory }: ServerReplyData<'POST /v1/shop/buy'>,
  requestId: string | undefined,
): Promise<void> => {
  const about = { icao, item_id, requestId: requestId ?? null };
  usePlayerStore.getState().applyServerEconomy(economy);
  await window.flightLogAPI.addTransaction({
    source_key: requestId ? `request:${requestId}` : null,
    type: 'ITEM_BUY',
    amount: -purchase.price,
    balance_after: economy.balance,
    description: getItemName(item) ?? item_id,
    created_at: new Date().toISOString(),
  });
  const localQuantity = quantityOf(await loadShop(), item_id);
  const serverQuantity = quantityOf(inventory, item_id);
  const { balance, economyVersion } = usePlayerStore.getState();
  const balanceProjected = (economyVersion ?? 0) > economy.version || balance === economy.balance;
  const inventoryProjected = localQuantity === serverQuantity;
  const seen = { balance, serverBalance: economy.balance, balanceProjected, localQuantity, serverQuantity, inventoryProjected };
  trace('reload', { ...about, ...seen });
  if (balanceProjected && inventoryProjected) playSfx('/sounds/ui/sell_item.mp3');
  else {
    const message = `balanceProjected=${balanceProjected}, localQuantity=${localQuantity}, serverQuantity=${serverQuantity}`;
    refuse({ code: 'LOCAL_RELOAD_MISMATCH', message, ...(requestId !== undefined && { requestId }) });
  }
};

export const buyItem = async (offer: Offer): Promise<void> => {
  const { item_id, price, quantity: stock } = offer;
  const { balance, currentAirportIcao: icao } = usePlayerStore.getState();
  const economyReady = economyEnabled(useAuthorityStore.getState().status);
  trace('confirm', { icao, item_id, price, stock, balance, economyReady });
  if (balance < price) return;
  if (!economyReady) {
    trace('blocked', { icao, item_id, reason: 'AUTHORITY_NOT_READY' });
    refuse({ code: 'AUTHORITY_NOT_READY', message: 'Economy authority is not ready' });
    return;
  }
  const result = await orFailure(window.v1API.shopBuy(icao, item_id));
  const requestId = result.requestId ?? null;
  if (!result.ok) {
    const { ok, status, code, message = null } = result;
    trace('worker-result', { icao, item_id, ok, status, code, message, requestId });
    refuse(result);
    return;
  }
  const { ok, replayed, data } = result;
  const { balance: serverBalance, version: economyVersion } = data.economy;
  const serverInventoryCount = data.inventory.length;
  trace('worker-result', { icao, item_id, ok, replayed, requestId, serverBalance, economyVersion, serverInventoryCount });
  try {
    await takeOver(offer, icao, data, result.requestId);
  } catch (error) {
    const failure = { code: 'LOCAL_RELOAD_FAILED', message: String(error) };
    trace('reload-error', { icao, item_id, ...failure, requestId });
    refuse({ ...failure, ...(result.requestId !== undefined && { requestId: result.requestId }) });
  }
};
