/** The contracts that all companies compete for. */
import type { CompetitiveCalls } from '../../rules/records/server/competitiveCalls.ts';
import { type Area, notBuilt } from '../endpoint.ts';

export const competitive: Area<CompetitiveCalls> = {
  'GET /v1/competitive-contracts': notBuilt,
  'GET /v1/competitive-contracts/active-claim': notBuilt,
  'POST /v1/competitive-contracts/{contract_id}/claim': notBuilt,
  'POST /v1/competitive-contracts/{contract_id}/start': notBuilt,
  'POST /v1/competitive-contracts/{contract_id}/abandon': notBuilt,
};
