/** Aircraft, their market and maintenance, and items. */
import type { FleetCalls } from '../../rules/records/server/fleetCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const fleet: Area<FleetCalls> = {
  'POST /v1/aircraft/purchase': notBuilt,
  'POST /v1/aircraft/lease': notBuilt,
  'POST /v1/aircraft/renew-lease': notBuilt,
  'POST /v1/aircraft/return-lease': notBuilt,
  'POST /v1/aircraft/sell': notBuilt,
  'GET /v1/market/used': notBuilt,
  'POST /v1/market/used/purchase': notBuilt,
  'POST /v1/operations/relocate': notBuilt,
  'POST /v1/operations/transit/arrive': notBuilt,
  'POST /v1/operations/craft': notBuilt,
  'POST /v1/operations/craft/grade': notBuilt,
  'POST /v1/maintenance/start': notBuilt,
  'POST /v1/maintenance/complete': notBuilt,
  'POST /v1/maintenance/cancel': notBuilt,
  'GET /v1/shop': notBuilt,
  'POST /v1/shop/buy': notBuilt,
  'POST /v1/inventory/sell': notBuilt,
  'POST /v1/inventory/sell-all': notBuilt,
};
