/** Answers the calls for buying and leasing aircraft, and for buying and selling items. */
import type { MarketCalls } from '../../rules/records/server/marketCalls.ts';
import {
  defineMutation,
  defineQueryEmptyWithoutGame,
  defineQueryNeedingNoGame,
  type EndpointGroup,
} from '../endpointDefinition.ts';
import { buyUsed, lease, purchaseNewAircraft } from '../market/aircraftAcquisition.ts';
import { buyItemFromShop, listShopItems, sellItemsToShop } from '../market/itemShop.ts';
import { arrayOf, noParameters, nullable, number, objectWithFields, positiveWholeNumber, text } from '../requestValueChecks.ts';

const newAircraft = { aircraft_type_id: text, pickup_icao: text, registration: text };

export const market: EndpointGroup<MarketCalls> = {
  'POST /v1/aircraft/purchase': defineMutation(
    objectWithFields({ ...newAircraft, discount_item_id: nullable(text) }),
    purchaseNewAircraft,
  ),
  'POST /v1/aircraft/lease': defineMutation(objectWithFields(newAircraft), lease),

  // The list is always empty, because the client makes up the offers of used aircraft itself.
  'GET /v1/market/used': defineQueryNeedingNoGame(noParameters, () => ({ listings: [] })),
  'POST /v1/market/used/purchase': defineMutation(
    objectWithFields({ ...newAircraft, life_ratio: number, destination_icao: text, reg_country: nullable(text) }),
    buyUsed,
  ),

  'GET /v1/shop': defineQueryEmptyWithoutGame(objectWithFields({ icao: text }), { items: [] }, (context, { icao }) =>
    listShopItems(context, icao),
  ),
  'POST /v1/shop/buy': defineMutation(objectWithFields({ icao: text, item_id: text }), buyItemFromShop),

  'POST /v1/inventory/sell': defineMutation(
    objectWithFields({ item_id: text, quantity: positiveWholeNumber }),
    (context, { item_id, quantity }) => {
      const { total } = sellItemsToShop(context, [item_id], quantity);
      return { economy: context.game.economy, sale: { item_id, total }, inventory: context.game.inventory };
    },
  ),
  'POST /v1/inventory/sell-all': defineMutation(objectWithFields({ item_ids: arrayOf(text) }), (context, { item_ids }) => {
    const sale = sellItemsToShop(context, item_ids);
    return { economy: context.game.economy, sale, inventory: context.game.inventory };
  }),
};
