/** Finds the contract that a company holds, and ends the claim when the flight is paid or the contract is given back. */
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { type Offer, offerStoreOf } from '../flight/offers.ts';
import { type BoardContract, type ContractClaim, findContract, removeContract, reopenContract } from './board.ts';

export type ClaimedContract = BoardContract & { readonly claim: ContractClaim };

/** Returns the company's contract, whether its flight has started or not. A company holds only one at a time. */
export const findClaimedContract = ({ world, account }: Pick<EndpointContext, 'world' | 'account'>): ClaimedContract | null =>
  world.contracts.find((contract): contract is ClaimedContract => contract.claim?.userId === account.userId) ?? null;

/** Cancels the flight that was signed for this claim, so that it can't be paid any more. */
const cancelFlight = (context: EndpointContext, { offerId }: ContractClaim): void => {
  const offer = offerId && offerStoreOf(context).get(offerId);
  if (!offer) return;
  const { price: _, ...unpaid } = offer;
  offerStoreOf(context).put(offer.offer_id, { ...unpaid, status: 'CANCELLED' });
};

/** Gives the contract back without a penalty. Returns the contract if the board still shows it, otherwise null. */
export const giveBackContract = (context: EndpointContext, contractId: string): CompetitiveContract | null => {
  const held = findClaimedContract(context);
  if (held?.contract_id !== contractId) {
    const shown = findContract(context, contractId)?.shown;
    return shown && shown.status !== 'STARTED' ? shown : null;
  }
  cancelFlight(context, held.claim);
  const contract = reopenContract(context, held);
  context.announce('competitive_contract_released', { contract_id: contractId, contract });
  return contract;
};

/** Removes the contract whose flight has been paid. */
export const removePaidContract = (context: EndpointContext, { offer_id }: Offer): void => {
  const held = findClaimedContract(context);
  if (held?.claim.offerId !== offer_id) return;
  removeContract(context, held.contract_id);
  context.announce('competitive_contract_settled', { contract_id: held.contract_id });
};
