/**
 * Asks the server to offer a check ride, to charge the player for it, and to grant the rating. The request for the rating is
 * repeated until it is answered.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { classifySettlementFailure } from '../serverLink/durableOperations.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import type { MutationBody, MutationReplyData } from '../serverLink/serverCalls.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { recordCheckRideRatingRefused } from './completedFlightPriceInSave.ts';

type CheckRideServices = Pick<GameServerClient, 'v1Caller' | 'runDurableGameplayMutation' | 'pushPendingSettlementCount'> &
  Pick<SharedServices, 'save' | 'requestContext' | 'pushToWindow'>;

interface CheckRides {
  readonly handlers: Pick<PageCallHandlers, 'v1:check-ride-offer' | 'v1:check-ride-pay' | 'v1:check-ride-grant'>;
  readonly retryGrant: RetrySender;
}

type Grant = MutationBody<'checkRideGrant'>;

export const createCheckRideCallHandlers = (services: CheckRideServices): CheckRides => {
  const { v1Caller } = services;

  const grant = (accountId: string, wish: Grant): Promise<V1Result<MutationReplyData<'checkRideGrant'>>> =>
    services.runDurableGameplayMutation({
      type: 'RATING_CHECKRIDE_GRANT',
      accountId,
      payload: wish,
      operationId: wishIdBuilders.checkRideGrant(wish.offer_token),
      send: async ({ id, payload }) => {
        services.pushPendingSettlementCount();
        const result = await v1Caller.mutate('checkRideGrant', payload, id);
        const isRefused = !result.ok && classifySettlementFailure(result) === 'permanent';
        if (isRefused) recordCheckRideRatingRefused(services.save.getGameStateDb(), payload.offer_token);
        return result;
      },
      localFailureCode: 'LOCAL_CHECK_RIDE_GRANT_FAILED',
    });

  return {
    handlers: {
      'v1:check-ride-offer': (rating_index) => v1Caller.query('checkRideOffer', { rating_index }),
      'v1:check-ride-pay': (rating_index, next) =>
        v1Caller.mutate('checkRidePay', { rating_index }, `check-ride-pay:${rating_index}`, { next }),
      'v1:check-ride-grant': async (offer_token, flightSeconds) => {
        const { accountId } = services.requestContext.capture();
        if (accountId === null) return localFailure('ACCOUNT_ID_UNCONFIRMED', true);
        const isCounted = Number.isSafeInteger(flightSeconds) && Number(flightSeconds) >= 0;
        return grant(accountId, { offer_token, flight_seconds: isCounted ? Number(flightSeconds) : 0 });
      },
    },
    retryGrant: async ({ accountId, payload }) => {
      const wish = payload as Grant;
      const result = await grant(accountId, wish);
      if (result.ok) {
        const { data, projection } = result;
        const granted = { offerToken: wish.offer_token, result: data, ...(projection && { projection }) };
        services.pushToWindow('v1:check-ride-grant-completed', granted);
      }
      return result;
    },
  };
};
