/** Items, bought at an airport's shop and sold there. The page hears of success only when the save shows it. */
import type { Database } from 'better-sqlite3';
import type { Handlers } from '../../bridge/objects.ts';
import type { ServerEconomy, ServerItem } from '../../rules/records/server/company.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import type { AuthorityState } from '../authority/authorityState.ts';
import { type EconomyMirror, localMirrorFailure } from '../authority/economyMirror.ts';
import { applyInventoryMirror } from '../authority/possessions.ts';
import type { Clock } from '../clock.ts';
import type { RequestContextService } from '../server/requestContext.ts';
import type { RequestJournal } from '../server/requestJournal.ts';
import { type MutationName, V1_MUTATIONS } from '../server/serverCalls.ts';
import type { V1Caller } from '../server/v1Caller.ts';
import { localFailure } from '../server/v1Response.ts';

export interface ItemTradeServices
  extends Pick<EconomyMirror, 'applyEconomyMirrorOutcome'>,
    Pick<AuthorityState, 'authorityStatus'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
  readonly save: { readonly getGameStateDb: () => Database };
  readonly requestJournal: Pick<RequestJournal, 'findPending' | 'complete'>;
  readonly requestContext: Pick<RequestContextService, 'capture'>;
  readonly clock: Pick<Clock, 'now'>;
}

type ItemChannel = 'v1:shop-state' | 'v1:shop-buy' | 'v1:inventory-sell' | 'v1:inventory-sell-all';

interface Traded {
  readonly economy: ServerEconomy;
  readonly inventory: readonly ServerItem[];
}

export const createItemTradeHandlers = (services: ItemTradeServices): Pick<Handlers, ItemChannel> => {
  const { v1Caller, save, clock, requestJournal, requestContext } = services;
  /** By the wish. What an earlier run has sent is older than any state of the company that this one has read. */
  const sentAt = new Map<string, number>();

  /**
   * While an answer is missing, the same wish is the same request. Once the company has been read anew the player has
   * seen what became of it, and means another piece.
   */
  const begin = (name: MutationName, wish: string): string => {
    const open = requestJournal.findPending(V1_MUTATIONS[name], wish, requestContext.capture().accountId);
    const isShown = Date.parse(services.authorityStatus().syncedAt ?? '') > (sentAt.get(wish) ?? 0);
    if (open && isShown) requestJournal.complete(open.requestId);
    sentAt.set(wish, clock.now());
    return wish;
  };

  const applyServerInventory = (items: readonly ServerItem[]): boolean => {
    try {
      const db = save.getGameStateDb();
      db.transaction(() => applyInventoryMirror(db, items, new Date(clock.now()).toISOString()))();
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
    // An economy that is older than the save's is in it already.
    const isWritten = services.applyEconomyMirrorOutcome(economy) !== 'failed' && applyServerInventory(inventory);
    return isWritten ? result : localMirrorFailure(result.requestId);
  };

  return {
    'v1:shop-state': (icao) => v1Caller.get('shopState', { icao }),
    'v1:shop-buy': (icao, item_id) =>
      settle(v1Caller.mutate('shopBuy', { icao, item_id }, begin('shopBuy', `shop-buy:${icao}:${item_id}`))),
    'v1:inventory-sell': (item_id, pieces) => {
      const quantity = Math.max(1, Math.floor(pieces));
      const wish = begin('inventorySell', `sell:${item_id}:${quantity}`);
      return settle(v1Caller.mutate('inventorySell', { item_id, quantity }, wish));
    },
    'v1:inventory-sell-all': async (item_ids) => {
      const isList = Array.isArray(item_ids) && item_ids.length > 0 && item_ids.every((id) => typeof id === 'string');
      if (!isList) return { ...localFailure('INVALID_REQUEST', false), status: 400 };
      const wish = begin('inventorySellAll', `sell-all:${item_ids.join(',')}`);
      return settle(v1Caller.mutate('inventorySellAll', { item_ids }, wish));
    },
  };
};
