/** Buys and sells items at an airport's shop. The page is told of a success only when the save shows the result. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerEconomy, ServerItem } from '../../rules/records/server/company.ts';
import { type EconomyMirror, localMirrorFailure } from '../mirror/economyMirror.ts';
import { applyInventoryMirror } from '../mirror/itemsAndVisitedAirports.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface ItemTradeServices extends Pick<EconomyMirror, 'applyEconomyMirrorOutcome'>, Pick<SharedServices, 'save' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
}

interface Traded {
  readonly economy: ServerEconomy;
  readonly inventory: readonly ServerItem[];
}

export const createItemTradeHandlers = (services: ItemTradeServices) => {
  const { v1Caller, save, clock } = services;
  const applyServerInventory = (items: readonly ServerItem[]): boolean => {
    try {
      const db = save.getGameStateDb();
      db.transaction(() => applyInventoryMirror(db, items, new Date(clock.serverNow()).toISOString()))();
      return true;
    } catch (error) {
      console.error('[inventory:mirror]', error);
      return false;
    }
  };

  const settle = async <Data extends Traded>(answer: Promise<V1Result<Data>>): Promise<V1Result<Data>> => {
    const result = await answer;
    if (!result.ok) return result;
    const { economy, inventory } = result.data;
    const outcome = services.applyEconomyMirrorOutcome(economy);
    // If the answer is older than the save, the save already holds everything in it.
    const isWritten = outcome === 'stale' || (outcome === 'applied' && applyServerInventory(inventory));
    return isWritten ? result : localMirrorFailure(result.requestId);
  };

  return {
    'v1:shop-state': (icao) => v1Caller.get('shopState', { icao }),
    'v1:shop-buy': (icao, item_id) => settle(v1Caller.mutate('shopBuy', { icao, item_id }, `shop-buy:${icao}:${item_id}`)),
    'v1:inventory-sell': (item_id, pieces) => {
      const quantity = Math.max(1, Math.floor(pieces));
      return settle(v1Caller.mutate('inventorySell', { item_id, quantity }, `sell:${item_id}:${quantity}`));
    },
    'v1:inventory-sell-all': async (item_ids) => {
      const isList = Array.isArray(item_ids) && item_ids.length > 0 && item_ids.every((id) => typeof id === 'string');
      if (!isList) return { ...localFailure('INVALID_REQUEST', false), status: 400 };
      return settle(v1Caller.mutate('inventorySellAll', { item_ids }, `sell-all:${item_ids.join(',')}`));
    },
  } satisfies Partial<PageCallHandlers>;
};
