/** Aircraft that the company has: leases, sales, moves, and those built from blueprints. */
import type { FleetCalls } from '../../rules/records/server/fleetCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const fleet: Area<FleetCalls> = {
  'POST /v1/aircraft/renew-lease': notBuilt,
  'POST /v1/aircraft/return-lease': notBuilt,
  'POST /v1/aircraft/sell': notBuilt,
  'POST /v1/operations/relocate': notBuilt,
  'POST /v1/operations/transit/arrive': notBuilt,
  'POST /v1/operations/craft': notBuilt,
  'POST /v1/operations/craft/grade': notBuilt,
};
