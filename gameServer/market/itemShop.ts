/** Fills each airport's shop with new items every day, sells them to the player, and buys items from the player. */
import { resolveRegionCode } from '../../rules/flight/itemsFoundOnMission.ts';
import { getItemBuyPrice, getSellPrice } from '../../rules/market/itemShop.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { ShopItem } from '../../rules/records/server/marketCalls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { addItems, removeItems } from '../inventory.ts';
import { pickRandomByWeight } from '../randomPick.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';

interface Shop {
  /** The day in UTC on which these items are sold. */
  readonly day: string;
  readonly items: readonly ShopItem[];
}

const KINDS = 12;
const MOST_PIECES = 5;

/**
 * Picks the shop's items: first those of the region, then others at random. Leaves out what can't be sold again, such as
 * blueprints.
 */
const fillShelves = ({ reference, rng }: EndpointContext, { iso_country, iso_region }: Airport): ShopItem[] => {
  const known = reference.items.getAll().filter((item) => item.in_use === 1 && getSellPrice(item) > 0);
  const region = resolveRegionCode(iso_country, iso_region);
  const offered = known.filter(({ region_code }) => region_code !== null && region_code === region).slice(0, KINDS);
  while (offered.length < KINDS) {
    const rest = known.filter((item) => item.item_type !== 'REGIONAL' && !offered.includes(item));
    const next = pickRandomByWeight(rest, ({ drop_weight }) => drop_weight, rng);
    if (!next) break;
    offered.push(next);
  }
  return offered.map((item) => ({
    item_id: item.item_id,
    quantity: 1 + Math.floor(rng() * MOST_PIECES),
    price: getItemBuyPrice(item),
  }));
};

const openShop = (context: EndpointContext, airport: Airport): Shop => {
  const shops = context.recordStore<Shop>('shops');
  const day = context.time.slice(0, 10);
  const kept = shops.get(airport.icao);
  if (kept?.day === day) return kept;
  const shop = { day, items: fillShelves(context, airport) };
  shops.put(airport.icao, shop);
  return shop;
};

export const listShopItems = (context: EndpointContext, icao: string): ServerReplyData<'GET /v1/shop'> => {
  const airport = refuseIfMissing(context.reference.airports.getByIcao(icao), 'AIRPORT_NOT_FOUND');
  return { items: openShop(context, airport).items };
};

type Buy = 'POST /v1/shop/buy';

/** Buys one piece of the item. */
export const buyItemFromShop = (context: EndpointContext, { icao, item_id }: ServerRequest<Buy>): ServerReplyData<Buy> => {
  const { game, reference } = context;
  const airport = refuseIfMissing(reference.airports.getByIcao(icao), 'AIRPORT_NOT_FOUND');
  const at = game.company.current_airport_icao;
  if (at !== airport.icao) throw conflict('WRONG_LOCATION', { at });
  const { day, items } = openShop(context, airport);
  const { price, quantity } = refuseIfMissing(
    items.find((item) => item.item_id === item_id),
    'OUT_OF_STOCK',
  );
  if (quantity === 0) throw conflict('OUT_OF_STOCK');
  context.pay(price, 'ITEM');
  addItems(context, [item_id]);
  const left = items.map((item) => (item.item_id === item_id ? { ...item, quantity: quantity - 1 } : item));
  context.recordStore<Shop>('shops').put(airport.icao, { day, items: left });
  return {
    economy: game.economy,
    purchase: { price, item_id },
    shop: { icao: airport.icao, items: left },
    inventory: game.inventory,
  };
};

/** Sells all pieces of each item, unless `quantity` is given. */
export const sellItemsToShop = (context: EndpointContext, itemIds: readonly string[], quantity?: number) => {
  const { game, reference } = context;
  const catalogue = reference.items.getAll();
  const items = [...new Set(itemIds)].map((item_id) => {
    const pieces = quantity ?? game.inventory.find((item) => item.item_id === item_id)?.quantity ?? 0;
    const item = refuseIfMissing(catalogue.find((one) => one.item_id === item_id));
    const price = getSellPrice(item);
    if (pieces === 0) throw conflict('ITEM_NOT_OWNED');
    if (price === 0) throw conflict('ITEM_NOT_USABLE');
    removeItems(context, item_id, pieces);
    return { item_id, quantity: pieces, total: price * pieces };
  });
  const total = items.reduce((sum, item) => sum + item.total, 0);
  context.book(total, 'ITEM_SALE');
  return { items, total };
};
