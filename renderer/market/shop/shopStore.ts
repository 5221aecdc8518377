/** The offers of the shop at the player's airport, and the items that the player has. */
import { create } from 'zustand';
import { getSellPrice } from '../../../rules/market/itemShop.ts';
import type { InventoryRow, ItemDefinition } from '../../../rules/records/items.ts';
import type { ShopItem } from '../../../rules/records/server/marketCalls.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { readAnswerData } from '../../state/serverAnswers.ts';

export interface ShopOffer extends ShopItem {
  readonly item: ItemDefinition;
}

/** An item that the player can sell to the shop. */
export interface SellableItem {
  readonly item: ItemDefinition;
  readonly quantity: number;
  /** The price of one piece. */
  readonly price: number;
}

interface Shop {
  readonly isOpen: boolean;
  /** Null until the server has answered. */
  readonly offers: readonly ShopOffer[] | null;
  readonly items: readonly ItemDefinition[];
  readonly inventory: readonly InventoryRow[];
  /** Whether a purchase or sale is under way. Until it is done, no other can begin. */
  readonly isTrading: boolean;
}

const initial: Shop = { isOpen: false, offers: null, items: [], inventory: [], isTrading: false };
export const useShop = create<Shop>(() => initial);

export const leaveShop = (): void => useShop.setState({ isOpen: false, offers: null });

export const quantityInInventory = (inventory: readonly Pick<InventoryRow, 'item_id' | 'quantity'>[], itemId: string): number =>
  inventory.find(({ item_id }) => item_id === itemId)?.quantity ?? 0;

export const listItemsPlayerCanSell = ({ items, inventory }: Pick<Shop, 'items' | 'inventory'>): SellableItem[] =>
  items
    .map((item) => ({ item, quantity: quantityInInventory(inventory, item.item_id), price: getSellPrice(item) }))
    .filter(({ quantity, price }) => quantity > 0 && price > 0);

/** Reads the player's items from the save into the store, and returns them. */
export const readPlayerInventory = async (): Promise<readonly InventoryRow[]> => {
  const [items, inventory] = await Promise.all([window.itemsAPI.getAll(), window.inventoryAPI.getAll()]);
  useShop.setState({ items, inventory });
  return inventory;
};

const showOffers = (icao: string, items: readonly ShopItem[]): void => {
  // If the player has left the shop or the airport meanwhile, these offers are no longer needed.
  if (!useShop.getState().isOpen || usePlayerStore.getState().currentAirportIcao !== icao) return;
  const offers = items.flatMap((offer) => {
    const item = useShop.getState().items.find(({ item_id }) => item_id === offer.item_id);
    return item ? [{ ...offer, item }] : [];
  });
  useShop.setState({ offers });
};

/** Reads the player's items and the shop's offers into the store, and returns the player's items. */
export const loadShop = async (): Promise<readonly InventoryRow[]> => {
  const icao = usePlayerStore.getState().currentAirportIcao;
  const inventory = await readPlayerInventory();
  if (!useShop.getState().isOpen) return inventory;
  const shop = await readAnswerData(window.v1API.shopState(icao)).catch(() => null);
  showOffers(icao, shop?.items ?? []);
  return inventory;
};

export const enterShop = (): void => {
  useShop.setState({ isOpen: true });
  loadShop().catch((error) => console.error('[ShopTab]', error));
};

/** Runs `work`, unless another purchase or sale is under way. */
export const runUnlessTrading = async (work: () => Promise<unknown>): Promise<void> => {
  if (useShop.getState().isTrading) return;
  useShop.setState({ isTrading: true });
  try {
    await work();
  } finally {
    useShop.setState({ isTrading: false });
  }
};
