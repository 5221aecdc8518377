/** Ends a flight that has crashed: nothing is paid, and the company loses reputation. */
import { reputationAfterChange } from '../../rules/company/reputation.ts';
import { LANDING_REP } from '../../rules/flight/landingGrade.ts';
import { getDispatcherSkillVal, resolveMissionDispatcher } from '../../rules/missions/dispatcher.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { giveBackContract } from '../contracts/heldContract.ts';
import type { RequestTurn } from '../endpoint.ts';
import { conflict } from '../refusals.ts';
import { releaseReservedAircraft } from './acceptance.ts';
import { offerStoreOf, readOffer } from './offers.ts';

export const failFlight = (turn: RequestTurn, token: string): ServerReplyData<'POST /v1/missions/fail'> => {
  const { economy } = turn.game;
  const offer = readOffer(turn, token);
  const { offer_id, contract, status } = offer;
  if (status === 'COLLECTED') throw conflict('OFFER_ALREADY_SETTLED');

  const before = economy.reputation;
  if (status !== 'CANCELLED') {
    const dispatcher = resolveMissionDispatcher({ dispatcherSnapshot: offer.dispatcher }, []);
    const loss = Math.ceil(LANDING_REP.Crash * (1 - getDispatcherSkillVal(dispatcher, 'D12')));
    economy.reputation = reputationAfterChange(before, loss);
  }
  const released = contract && { contract_id: contract.contract_id, contract: giveBackContract(turn, contract.contract_id) };
  const { price: _, ...unpaid } = offer;
  offerStoreOf(turn).put(offer_id, { ...unpaid, status: 'CANCELLED' });
  return {
    economy,
    offer_id,
    failure_reason: 'CRASH',
    reputation_delta: economy.reputation - before,
    returned: releaseReservedAircraft(turn, offer),
    ...(released && { competitive: released }),
  };
};
