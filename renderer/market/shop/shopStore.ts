/** What the shop here offers and what the player has in his bags. */
import { create } from 'zustand';
import { getSellPrice } from '../../../rules/market/itemShop.ts';
import type { InventoryRow, ItemDefinition } from '../../../rules/records/items.ts';
import type { ShopItem } from '../../../rules/records/server/marketCalls.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { dataOf } from '../../state/serverAnswers.ts';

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
  readonly isOpen: boolean;
  /** Null until the server has answered. */
  readonly offers: readonly Offer[] | null;
  readonly items: readonly ItemDefinition[];
  readonly inventory: readonly InventoryRow[];
  /** One purchase or sale at a time. */
  readonly isTrading: boolean;
}

const initial: Shop = { isOpen: false, offers: null, items: [], inventory: [], isTrading: false };
export const useShop = create<Shop>(() => initial);

export const leaveShop = (): void => useShop.setState({ isOpen: false, offers: null });

export const quantityOf = (inventory: readonly Pick<InventoryRow, 'item_id' | 'quantity'>[], itemId: string): number =>
  inventory.find(({ item_id }) => item_id === itemId)?.quantity ?? 0;

export const listGoods = ({ items, inventory }: Pick<Shop, 'items' | 'inventory'>): Good[] =>
  items
    .map((item) => ({ item, quantity: quantityOf(inventory, item.item_id), price: getSellPrice(item) }))
    .filter(({ quantity, price }) => quantity > 0 && price > 0);

/** Gives the inventory as the save has it now. */
export const readBags = async (): Promise<readonly InventoryRow[]> => {
  const [items, inventory] = await Promise.all([window.itemsAPI.getAll(), window.inventoryAPI.getAll()]);
  useShop.setState({ items, inventory });
  return inventory;
};

const showOffers = (icao: string, items: readonly ShopItem[]): void => {
  // The player may have left the shop, or for another airport.
  if (!useShop.getState().isOpen || usePlayerStore.getState().currentAirportIcao !== icao) return;
  const offers = items.flatMap((offer) => {
    const item = useShop.getState().items.find(({ item_id }) => item_id === offer.item_id);
    return item ? [{ ...offer, item }] : [];
  });
  useShop.setState({ offers });
};

/** Gives the inventory too. */
export const loadShop = async (): Promise<readonly InventoryRow[]> => {
  const icao = usePlayerStore.getState().currentAirportIcao;
  const inventory = await readBags();
  if (!useShop.getState().isOpen) return inventory;
  const shop = await dataOf(window.v1API.shopState(icao)).catch(() => null);
  showOffers(icao, shop?.items ?? []);
  return inventory;
};

export const enterShop = (): void => {
  useShop.setState({ isOpen: true });
  loadShop().catch((error) => console.error('[ShopTab]', error));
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
