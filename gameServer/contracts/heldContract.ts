/** Finds the contract that a company holds, and ends the claim when the flight is paid or the contract is given back. */
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import type { RequestTurn } from '../endpoint.ts';
import { type Offer, offerStoreOf } from '../flight/offers.ts';
import { type BoardContract, type Claim, findContract, removeContract, reopenContract } from './board.ts';

export type HeldContract = BoardContract & { readonly claim: Claim };

/** Returns the company's contract, whether its flight has started or not. A company holds only one at a time. */
export const findHeldContract = ({ world, account }: Pick<RequestTurn, 'world' | 'account'>): HeldContract | null =>
  world.contracts.find((contract): contract is HeldContract => contract.claim?.userId === account.userId) ?? null;

/** Cancels the flight that was signed for this claim, so that it can't be paid any more. */
const cancelFlight = (turn: RequestTurn, { offerId }: Claim): void => {
  const offer = offerId && offerStoreOf(turn).get(offerId);
  if (!offer) return;
  const { price: _, ...unpaid } = offer;
  offerStoreOf(turn).put(offer.offer_id, { ...unpaid, status: 'CANCELLED' });
};

/** Gives the contract back without a penalty. Returns the contract if the board still shows it, otherwise null. */
export const giveBackContract = (turn: RequestTurn, contractId: string): CompetitiveContract | null => {
  const held = findHeldContract(turn);
  if (held?.contract_id !== contractId) {
    const shown = findContract(turn, contractId)?.shown;
    return shown && shown.status !== 'STARTED' ? shown : null;
  }
  cancelFlight(turn, held.claim);
  const contract = reopenContract(turn, held);
  turn.announce('competitive_contract_released', { contract_id: contractId, contract });
  return contract;
};

/** Removes the contract whose flight has been paid. */
export const removePaidContract = (turn: RequestTurn, { offer_id }: Offer): void => {
  const held = findHeldContract(turn);
  if (held?.claim.offerId !== offer_id) return;
  removeContract(turn, held.contract_id);
  turn.announce('competitive_contract_settled', { contract_id: held.contract_id });
};
