/** Answers the calls about the contracts that all companies compete for. */
import type { CompetitiveCalls } from '../../rules/records/server/competitiveCalls.ts';
import { fields, noParameters, text } from '../checks.ts';
import { updateBoard } from '../contracts/board.ts';
import { abandonContract, claimContract, claimRecord, startContract } from '../contracts/claims.ts';
import { findHeldContract } from '../contracts/heldContract.ts';
import { type EndpointGroup, listQuery, mutation } from '../endpoint.ts';

const named = fields({ contract_id: text });

export const competitive: EndpointGroup<CompetitiveCalls> = {
  'GET /v1/competitive-contracts': listQuery(noParameters, { contracts: [], pending_batches: [] }, (turn) => {
    updateBoard(turn);
    const { contracts } = turn.world;
    // The board shows the newest contracts first, and leaves out those whose flight has begun.
    const visible = contracts.filter(({ visibleFrom, shown }) => visibleFrom <= turn.now && shown.status !== 'STARTED').reverse();
    const coming = contracts.filter(({ visibleFrom }) => visibleFrom > turn.now);
    const visible_from = new Date(coming[0]?.visibleFrom ?? 0).toISOString();
    return {
      contracts: visible.map(({ shown }) => shown),
      pending_batches: coming.length > 0 ? [{ visible_from, contracts: coming.map(({ shown }) => shown) }] : [],
    };
  }),

  'GET /v1/competitive-contracts/active-claim': listQuery(noParameters, { claim: null }, (turn) => {
    const held = findHeldContract(turn);
    return { claim: held && claimRecord(held) };
  }),

  'POST /v1/competitive-contracts/{contract_id}/claim': mutation(
    fields({ contract_id: text, aircraft_instance_id: text }),
    (turn, { contract_id, aircraft_instance_id }) => claimContract(turn, contract_id, aircraft_instance_id),
  ),

  'POST /v1/competitive-contracts/{contract_id}/start': mutation(named, (turn, { contract_id }) =>
    startContract(turn, contract_id),
  ),

  'POST /v1/competitive-contracts/{contract_id}/abandon': mutation(named, (turn, { contract_id }) => {
    const contract = abandonContract(turn, contract_id);
    return { contract_id, contract, economy: turn.game.economy };
  }),
};
