/** Answers the calls for buying and leasing aircraft, and for buying and selling items. */
import type { MarketCalls } from '../../rules/records/server/marketCalls.ts';
import { listOf, nonEmptyText, nullIfAbsent, number, positiveWholeNumber } from '../../rules/valueShapes.ts';
import {
  defineMutation,
  defineQueryEmptyWithoutGame,
  defineQueryNeedingNoGame,
  type EndpointGroup,
  unusedField,
} from '../endpointDefinition.ts';
import { buyUsed, lease, purchaseNewAircraft } from '../market/aircraftAcquisition.ts';
import { buyItemFromShop, listShopItems, sellItemsToShop } from '../market/itemShop.ts';

const newAircraft = { aircraft_type_id: nonEmptyText, pickup_icao: nonEmptyText, registration: nonEmptyText };

export const market: EndpointGroup<MarketCalls> = {
  'POST /v1/aircraft/purchase': defineMutation(
    { ...newAircraft, discount_item_id: nullIfAbsent(nonEmptyText) },
    purchaseNewAircraft,
  ),
  'POST /v1/aircraft/lease': defineMutation(newAircraft, lease),

  // The list is always empty, because the client makes up the offers of used aircraft itself.
  'GET /v1/market/used': defineQueryNeedingNoGame({ region: unusedField }, () => ({ listings: [] })),
  'POST /v1/market/used/purchase': defineMutation(
    { ...newAircraft, life_ratio: number, destination_icao: nonEmptyText, reg_country: nullIfAbsent(nonEmptyText) },
    buyUsed,
  ),

  'GET /v1/shop': defineQueryEmptyWithoutGame({ icao: nonEmptyText }, { items: [] }, (context, { icao }) =>
    listShopItems(context, icao),
  ),
  'POST /v1/shop/buy': defineMutation({ icao: nonEmptyText, item_id: nonEmptyText }, buyItemFromShop),

  'POST /v1/inventory/sell': defineMutation(
    { item_id: nonEmptyText, quantity: positiveWholeNumber },
    (context, { item_id, quantity }) => {
      const { total } = sellItemsToShop(context, [item_id], quantity);
      return { economy: context.game.economy, sale: { item_id, total }, inventory: context.game.inventory };
    },
  ),
  'POST /v1/inventory/sell-all': defineMutation({ item_ids: listOf(nonEmptyText) }, (context, { item_ids }) => {
    const sale = sellItemsToShop(context, item_ids);
    return { economy: context.game.economy, sale, inventory: context.game.inventory };
  }),
};
