/** What is bought, leased and sold: aircraft and items. */
import type { MarketCalls } from '../../rules/records/server/marketCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const market: Area<MarketCalls> = {
  'POST /v1/aircraft/purchase': notBuilt,
  'POST /v1/aircraft/lease': notBuilt,
  'GET /v1/market/used': notBuilt,
  'POST /v1/market/used/purchase': notBuilt,
  'GET /v1/shop': notBuilt,
  'POST /v1/shop/buy': notBuilt,
  'POST /v1/inventory/sell': notBuilt,
  'POST /v1/inventory/sell-all': notBuilt,
};
