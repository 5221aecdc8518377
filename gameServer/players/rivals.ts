/** Lets simulated players claim some of the contracts that all companies compete for, and fly them. */
import { type BoardContract, isContractOpen, removeContract, updateBoard } from '../contracts/board.ts';
import { storeClaim } from '../contracts/claimOrAbandonContract.ts';
import type { ServerStateAndServices } from '../endpointDefinition.ts';
import { refuseIfMissing } from '../refusals.ts';

/** Out of ten contracts, simulated players claim this many. */
const WANTED = 4;
const DEPARTURE_MS = 25 * 60_000;

/** Returns a number from 0 to below 1, always the same for the same contract. */
const chanceOf = (contractId: string): number => Number.parseInt(contractId.slice(0, 8), 16) / 2 ** 32;

const letSomebodyClaim = (context: ServerStateAndServices, contract: BoardContract): void => {
  const { players } = context.world;
  const player = players[Math.floor(chanceOf(contract.contract_id) * 997) % players.length];
  if (!player) return;
  const { user_id: userId, company_name: companyName, captain_name: nickname } = player;
  storeClaim(context, contract, { userId, companyName, nickname, aircraftId: contract.contract_id });
};

export const letRivalsClaimContracts = (context: ServerStateAndServices): void => {
  const { world, now } = context;
  if (world.players.length === 0) return;
  const simulated = new Set(world.players.map(({ user_id }) => user_id));
  for (const contract of world.contracts) {
    const { contract_id, visibleFrom, shown, claim } = contract;
    const chance = (chanceOf(contract_id) * 10) / WANTED;
    const claimsAt = visibleFrom + chance * (Date.parse(shown.expires_at) - visibleFrom);
    if (chance < 1 && claimsAt <= now && isContractOpen(contract, now)) letSomebodyClaim(context, contract);
    else if (claim && simulated.has(claim.userId) && Date.parse(claim.claimedAt) + DEPARTURE_MS <= now) {
      removeContract(context, contract_id);
      context.announce('competitive_contract_started', { contract_id });
    }
  }
};

/** For tests: lets a simulated player claim an open contract at once, and returns the contract's id. */
export const forceRivalToClaimContract = (context: ServerStateAndServices): string => {
  updateBoard(context);
  const contract = refuseIfMissing(context.world.contracts.find((one) => isContractOpen(one, context.now)));
  letSomebodyClaim(context, contract);
  return contract.contract_id;
};
