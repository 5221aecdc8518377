/** Calls about the contracts that all companies compete for. */
import type { CompetitiveClaim, CompetitiveContract } from '../competitiveContracts.ts';
import type { EmptyRequest } from './accountCalls.ts';
import type { ServerEconomy } from './company.ts';

/**
 * Ties an HTTP method and path to the types of its request and reply, so that a typed caller finds
 * both under one key. A claim names an aircraft; starting or abandoning it then takes only the
 * contract's id.
 */
export interface CompetitiveContractCalls {
  'GET /v1/competitive-contracts': {
    request: EmptyRequest;
    reply: {
      contracts: readonly CompetitiveContract[];
      pending_batches: readonly Readonly<{ visible_from: string; contracts: readonly CompetitiveContract[] }>[];
    };
  };
  'GET /v1/competitive-contracts/active-claim': {
    request: EmptyRequest;
    /**
     * `claim` can be null in a successful reply, so test it before use. `economy` can be missing
     * altogether.
     */
    reply: { claim: CompetitiveClaim | null; economy?: ServerEconomy };
  };
  'POST /v1/competitive-contracts/{contract_id}/claim': {
    request: { contract_id: string; aircraft_instance_id: string };
    reply: CompetitiveClaim;
  };
  'POST /v1/competitive-contracts/{contract_id}/start': { request: { contract_id: string }; reply: CompetitiveClaim };
  'POST /v1/competitive-contracts/{contract_id}/abandon': {
    request: { contract_id: string };
    reply: { contract_id: string; contract: CompetitiveContract | null; economy: ServerEconomy };
  };
}
