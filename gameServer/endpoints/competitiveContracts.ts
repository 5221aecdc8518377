/** Answers the calls about the contracts that all companies compete for. */
import type { CompetitiveContractCalls } from '../../rules/records/server/competitiveContractCalls.ts';
import { nonEmptyText } from '../../rules/valueShapes.ts';
import { updateBoard } from '../contracts/board.ts';
import { findClaimedContract } from '../contracts/claimedContract.ts';
import { abandonContract, claimContract, startContractFlight, toCompetitiveClaim } from '../contracts/claimOrAbandonContract.ts';
import { defineMutation, defineQueryEmptyWithoutGame, type EndpointGroup } from '../endpointDefinition.ts';

const named = { contract_id: nonEmptyText };

export const competitiveContracts: EndpointGroup<CompetitiveContractCalls> = {
  'GET /v1/competitive-contracts': defineQueryEmptyWithoutGame({}, { contracts: [], pending_batches: [] }, (context) => {
    updateBoard(context);
    const { contracts } = context.world;
    // The board shows the newest contracts first, and leaves out those whose flight has begun.
    const visible = contracts
      .filter(({ visibleFrom, shown }) => visibleFrom <= context.now && shown.status !== 'STARTED')
      .reverse();
    const coming = contracts.filter(({ visibleFrom }) => visibleFrom > context.now);
    const visible_from = new Date(coming[0]?.visibleFrom ?? 0).toISOString();
    return {
      contracts: visible.map(({ shown }) => shown),
      pending_batches: coming.length > 0 ? [{ visible_from, contracts: coming.map(({ shown }) => shown) }] : [],
    };
  }),

  'GET /v1/competitive-contracts/active-claim': defineQueryEmptyWithoutGame({}, { claim: null }, (context) => {
    const held = findClaimedContract(context);
    return { claim: held && toCompetitiveClaim(held) };
  }),

  'POST /v1/competitive-contracts/{contract_id}/claim': defineMutation(
    { contract_id: nonEmptyText, aircraft_instance_id: nonEmptyText },
    (context, { contract_id, aircraft_instance_id }) => claimContract(context, contract_id, aircraft_instance_id),
  ),

  'POST /v1/competitive-contracts/{contract_id}/start': defineMutation(named, (context, { contract_id }) =>
    startContractFlight(context, contract_id),
  ),

  'POST /v1/competitive-contracts/{contract_id}/abandon': defineMutation(named, (context, { contract_id }) => {
    const contract = abandonContract(context, contract_id);
    return { contract_id, contract, economy: context.game.economy };
  }),
};
