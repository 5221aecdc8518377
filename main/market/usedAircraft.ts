/**
 * Buys used aircraft from the listings in the save. A purchase is queued before it is sent, so that no crash can lose it. Its
 * listing is deleted once the server has agreed.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { UsedPurchase } from '../../bridge/v1/fleet.ts';
import type { UsedAircraftRow } from '../../rules/records/aircraft.ts';
import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import type { UsedMarket } from '../save/market/usedMarket.ts';
import type { RunDurableGameplayMutation } from '../serverLink/durableOperations.ts';
import type { PendingQueue } from '../serverLink/pendingQueue.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import type { MutationBody, MutationReplyData } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure, signedOutFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { type AircraftDealLogServices, runAndLogAircraftDeal } from './aircraftDealAuditLog.ts';

interface UsedAircraftServices
  extends AircraftDealLogServices,
    Pick<SharedServices, 'requestContext' | 'pushToWindow' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
  readonly runDurableGameplayMutation: RunDurableGameplayMutation;
  readonly pendingQueue: Pick<PendingQueue, 'has'>;
  readonly usedMarket: Pick<UsedMarket, 'refreshLocalUsedMarketPrices' | 'excludedAircraftSalesIcaos'>;
}

type Payload = MutationBody<'marketUsedPurchase'> & { readonly local_listing_id: number };

export const createUsedAircraftPurchases = (services: UsedAircraftServices) => {
  const { v1Caller, usedMarket, save, clock } = services;

  const purchase = (
    accountId: string,
    stored: Payload,
    isAwaited: boolean,
  ): Promise<V1Result<MutationReplyData<'marketUsedPurchase'>>> => {
    const { local_listing_id: listingId, ...mutationBody } = stored;
    return runAndLogAircraftDeal(services, {
      name: 'USED_PURCHASE',
      about: {
        acquisition_type: 'USED_MARKET',
        acquisition_icao: mutationBody.pickup_icao,
        delivery_destination_icao: mutationBody.destination_icao,
        registration: mutationBody.registration,
      },
      send: () =>
        services.runDurableGameplayMutation({
          type: 'USED_MARKET_PURCHASE',
          accountId,
          payload: stored,
          mutationBody,
          operationId: wishIdBuilders.usedPurchase(accountId, listingId),
          isAwaited,
          send: ({ id }) => v1Caller.mutate('marketUsedPurchase', mutationBody, id),
          finalize: (payload) => {
            save.getGameStateDb().prepare('DELETE FROM used_aircraft_market WHERE id = ?').run(payload.local_listing_id);
          },
          localFailureCode: 'LOCAL_USED_LISTING_FINALIZE_FAILED',
        }),
      onSuccess: ({ aircraft, breakdown }) => ({ aircraft, amount: breakdown }),
    });
  };

  /** Returns why the purchase is refused, or undefined when the listing is still as the player sees it. */
  const refuseListing = ({ listingId, aircraftTypeId, pickupIcao, lifeRatio }: UsedPurchase): V1Failure | undefined => {
    usedMarket.refreshLocalUsedMarketPrices();
    const listing = save
      .getGameStateDb()
      .prepare<[number, string], UsedAircraftRow>('SELECT * FROM used_aircraft_market WHERE id = ? AND expires_at > ?')
      .get(listingId, new Date(clock.now()).toISOString());
    if (!listing) return localFailure('USED_LISTING_NOT_FOUND', false);
    if (usedMarket.excludedAircraftSalesIcaos().has(listing.icao)) return localFailure('AIRPORT_NOT_SELLER', false);
    const isShown = listing.aircraft_id === aircraftTypeId && listing.icao === pickupIcao && listing.life_ratio === lifeRatio;
    return isShown ? undefined : localFailure('USED_LISTING_MISMATCH', false);
  };

  const handlers = {
    'v1:market-used-list': (region) => v1Caller.get('marketUsedList', { region }),
    'v1:market-used-purchase': async (wish) => {
      const { listingId } = wish;
      if (!Number.isSafeInteger(listingId) || listingId <= 0) return localFailure('INVALID_USED_LISTING_ID', false);
      const { accountId } = services.requestContext.capture();
      if (accountId === null) return signedOutFailure();
      // A queued purchase isn't checked again: the server may already have sold the aircraft to the player.
      const isQueued = services.pendingQueue.has(wishIdBuilders.usedPurchase(accountId, listingId));
      const refusal = isQueued ? undefined : refuseListing(wish);
      if (refusal) return refusal;
      const stored = {
        local_listing_id: listingId,
        aircraft_type_id: wish.aircraftTypeId,
        pickup_icao: wish.pickupIcao,
        life_ratio: wish.lifeRatio,
        destination_icao: wish.destinationIcao,
        registration: wish.registration,
        reg_country: wish.regCountry,
      };
      return purchase(accountId, stored, true);
    },
  } satisfies Partial<PageCallHandlers>;

  const retryPurchase: RetrySender = async ({ accountId, payload }) => {
    const stored = payload as Payload;
    const result = await purchase(accountId, stored, false);
    if (result.ok) {
      const { data, requestId } = result;
      const news = { kind: 'USED_MARKET_PURCHASE', listingId: stored.local_listing_id, result: data } as const;
      services.pushToWindow('v1:durable-gameplay-completed', { ...news, ...(requestId && { requestId }) });
    }
    return result;
  };
  return { handlers, retryPurchase };
};
