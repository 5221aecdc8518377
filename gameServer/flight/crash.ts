/** Ends a flight that has crashed: nothing is paid, and the company loses reputation. */
import { reputationAfterChange } from '../../rules/company/reputation.ts';
import { LANDING_REP } from '../../rules/flight/landingGradeByAircraft.ts';
import { getDispatcherSkillVal, resolveMissionDispatcher } from '../../rules/missions/bestDispatcherForMission.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { giveBackContract } from '../contracts/claimedContract.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { conflict } from '../refusals.ts';
import { releaseReservedAircraft } from './acceptOrAbandonMission.ts';
import { offerStoreOf, readOffer } from './offers.ts';

export const failFlight = (context: EndpointContext, token: string): ServerReplyData<'POST /v1/missions/fail'> => {
  const { economy } = context.game;
  const offer = readOffer(context, token);
  const { offer_id, contract, status } = offer;
  if (status === 'COLLECTED') throw conflict('OFFER_ALREADY_SETTLED');

  const before = economy.reputation;
  if (status !== 'CANCELLED') {
    const dispatcher = resolveMissionDispatcher({ dispatcherSnapshot: offer.dispatcher }, []);
    const loss = Math.ceil(LANDING_REP.Crash * (1 - getDispatcherSkillVal(dispatcher, 'D12')));
    economy.reputation = reputationAfterChange(before, loss);
  }
  const released = contract && { contract_id: contract.contract_id, contract: giveBackContract(context, contract.contract_id) };
  const { price: _, ...unpaid } = offer;
  offerStoreOf(context).put(offer_id, { ...unpaid, status: 'CANCELLED' });
  return {
    economy,
    offer_id,
    failure_reason: 'CRASH',
    reputation_delta: economy.reputation - before,
    returned: releaseReservedAircraft(context, offer),
    ...(released && { competitive: released }),
  };
};
