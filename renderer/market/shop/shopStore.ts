/** What the shop here offers and what the player has in his bags. */
import { create } from 'zustand';
import { getSellPrice } from '../../../rules/market/itemShop.ts';
import type { InventoryRow, ItemDefinition } from '../../../rules/records/items.ts';
import type { ShopItem } from '../../../rules/records/server/marketCalls.ts';
import { usePlayerStore } from '../../state/playerStore.ts';

export interface Offer extends ShopItem {
  readonly item: ItemDefinition;
}

/** What the shop would take from the player. */
export interface Good {
  readonly item: ItemDefinition;
  readonly quantity: number;
  /** For one piece. */
  readonly price: number;
}

interface Shop {
  /** Null until the server has answered. */
  readonly offers: readonly Offer[] | null;
  readonly items: readonly ItemDefinition[];
  readonly inventory: readonly InventoryRow[];
  /** One purchase or sale at a time. */
  readonly isTrading: boolean;
}

const initial: Shop = { offers: null, items: [], inventory: [], isTrading: false };
export const useShop = create<Shop>(() => initial);
export const leaveShop = (): void => useShop.setState({ offers: null });

export const quantityOf = (inventory: readonly Pick<InventoryRow, 'item_id' | 'quantity'>[], itemId: string): number =>
  inventory.find(({ item_id }) => item_id === itemId)?.quantity ?? 0;

export const listGoods = ({ items, inventory }: Pick<Shop, 'items' | 'inventory'>): Good[] =>
  items
    .map((item) => ({ item, quantity: quantityOf(inventory, item.item_id), price: getSellPrice(item) }))
    .filter(({ quantity, price }) => quantity > 0 && price > 0);

/** Gives the inventory as the save has it now. */
export const loadShop = async (): Promise<readonly InventoryRow[]> => {
  const icao = usePlayerStore.getState().currentAirportIcao;
  const [items, inventory] = await Promise.all([window.itemsAPI.getAll(), window.inventoryAPI.getAll()]);
  useShop.setState({ items, inventory });
  const state = await window.v1API.shopState(icao);
  // The player may have left for another airport meanwhile.
  if (usePlayerStore.getState().currentAirportIcao !== icao) return inventory;
  const offers = (state.ok ? state.data.items : []).flatMap((offer) => {
    const item = items.find(({ item_id }) => item_id === offer.item_id);
    return item ? [{ ...offer, item }] : [];
  });
  useShop.setState({ offers });
  return inventory;
};

/** Nothing happens while another trade is under way. */
export const trade = async (work: () => Promise<unknown>): Promise<void> => {
  if (useShop.getState().isTrading) return;
  useShop.setState({ isTrading: true });
  try {
    await work();
  } finally {
    useShop.setState({ isTrading: false });
  }
};
