/** Answers the calls for buying and leasing aircraft, and for buying and selling items. */
import type { MarketCalls } from '../../rules/records/server/marketCalls.ts';
import { count, fields, list, noParameters, nullable, number, text } from '../checks.ts';
import { accountQuery, type EndpointGroup, listQuery, mutation } from '../endpoint.ts';
import { buyUsed, lease, purchaseNewAircraft } from '../market/aircraftAcquisition.ts';
import { buyItem, listShopItems, sellItems } from '../market/itemShop.ts';

const newAircraft = { aircraft_type_id: text, pickup_icao: text, registration: text };

export const market: EndpointGroup<MarketCalls> = {
  'POST /v1/aircraft/purchase': mutation(fields({ ...newAircraft, discount_item_id: nullable(text) }), purchaseNewAircraft),
  'POST /v1/aircraft/lease': mutation(fields(newAircraft), lease),

  // The list is always empty, because the client makes up the offers of used aircraft itself.
  'GET /v1/market/used': accountQuery(noParameters, () => ({ listings: [] })),
  'POST /v1/market/used/purchase': mutation(
    fields({ ...newAircraft, life_ratio: number, destination_icao: text, reg_country: nullable(text) }),
    buyUsed,
  ),

  'GET /v1/shop': listQuery(fields({ icao: text }), { items: [] }, (turn, { icao }) => listShopItems(turn, icao)),
  'POST /v1/shop/buy': mutation(fields({ icao: text, item_id: text }), buyItem),

  'POST /v1/inventory/sell': mutation(fields({ item_id: text, quantity: count }), (turn, { item_id, quantity }) => {
    const { total } = sellItems(turn, [item_id], quantity);
    return { economy: turn.game.economy, sale: { item_id, total }, inventory: turn.game.inventory };
  }),
  'POST /v1/inventory/sell-all': mutation(fields({ item_ids: list(text) }), (turn, { item_ids }) => {
    const sale = sellItems(turn, item_ids);
    return { economy: turn.game.economy, sale, inventory: turn.game.inventory };
  }),
};
