/**
 * Buys or leases new aircraft. If an answer was lost, the request is repeated with its first registration: with another one, the
 * player would get and pay for a second aircraft.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { LeaseRequestIdAndRegistration } from '../../bridge/v1/fleet.ts';
import { leaseWishFormat, purchaseWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { reserveLeaseConfirmation } from '../serverLink/requestIdOfWish.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { type AircraftDealLogServices, runAndLogAircraftDeal } from './aircraftDealAuditLog.ts';

interface NewAircraftServices extends AircraftDealLogServices, Pick<SharedServices, 'save' | 'requestContext' | 'reference'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'begin'>;
}

/** Whether the value can be part of a wish's fingerprint. Colons separate the parts, so a part can't contain any. */
const isPart = (value: unknown): value is string => typeof value === 'string' && value !== '' && !value.includes(':');

/** In characters. Real registrations are less than half as long. */
const longestRegistration = 20;

export const createNewAircraftHandlers = (services: NewAircraftServices) => {
  const { v1Caller, requestJournal, requestContext, save, reference } = services;

  const isInFleet = (registration: string): boolean =>
    save.getGameStateDb().prepare('SELECT 1 FROM owned_aircraft WHERE ? IN (registration, reg)').get(registration) !== undefined;

  /**
   * Returns the unanswered purchase that the player is repeating. If the aircraft of an unanswered purchase is already in the
   * save, only a request with the same registration repeats this purchase. Any other registration means a new purchase.
   */
  const findOpenPurchase = (typeId: string, pickupIcao: string, wished: string) => {
    const { accountId: account } = requestContext.capture();
    for (const { endpoint, fingerprint, accountId } of requestJournal.pending()) {
      if (endpoint !== V1_MUTATIONS.purchaseAircraft || accountId !== account) continue;
      const wish = purchaseWishFormat.read(fingerprint);
      if (wish?.typeId !== typeId || wish.pickupIcao !== pickupIcao) continue;
      if (wish.registration === wished || !isInFleet(wish.registration)) return wish;
    }
    return undefined;
  };

  const purchase = (typeId: string, pickup_icao: string, registration: string, coupon: string) => {
    const body = { aircraft_type_id: typeId, pickup_icao, registration, discount_item_id: coupon || null };
    const wish = purchaseWishFormat.write({ typeId, pickupIcao: pickup_icao, registration, coupon });
    return runAndLogAircraftDeal(services, {
      name: 'NEW_PURCHASE',
      about: { aircraft_id: typeId, acquisition_type: 'NEW_PURCHASE', acquisition_icao: pickup_icao },
      send: () => v1Caller.mutate('purchaseAircraft', body, wish),
      onSuccess: ({ aircraft, purchase: { price, breakdown } }) => ({ aircraft, amount: { price, breakdown } }),
    });
  };

  const lease = (typeId: string, pickup_icao: string, registration: string, requestId: string) => {
    const body = { aircraft_type_id: typeId, pickup_icao, registration };
    const wish = leaseWishFormat.write({ typeId, pickupIcao: pickup_icao, registration });
    return runAndLogAircraftDeal(services, {
      name: 'LEASE',
      about: { aircraft_id: typeId, acquisition_type: 'LEASE', acquisition_icao: pickup_icao },
      send: () => v1Caller.mutate('leaseAircraft', body, wish, { requestId }),
      onSuccess: ({ aircraft, lease: { weekly_fee, lease_due_at } }) => ({ aircraft, amount: { weekly_fee, lease_due_at } }),
    });
  };

  const handlers = {
    'v1:aircraft-purchase': async (typeId, { pickupIcao, registration, discountItemId }) => {
      const isWhole = [typeId, pickupIcao, registration].every(isPart) && (!discountItemId || isPart(discountItemId));
      if (!isWhole) return { ...localFailure('INVALID_REQUEST', false), status: 400 };
      const open = findOpenPurchase(typeId, pickupIcao, registration);
      return purchase(typeId, pickupIcao, open?.registration ?? registration, open?.coupon ?? discountItemId ?? '');
    },

    'v1:reserve-aircraft-lease': (typeId, pickup, registration): LeaseRequestIdAndRegistration => {
      // Invalid values are refused first, because a reservation stays in the request journal until the player confirms the lease,
      // which might never happen.
      const isOffered = isPart(registration) && registration.length <= longestRegistration && isPart(typeId) && isPart(pickup);
      if (!isOffered || !reference.aircraft.getById(typeId) || !reference.airports.getByIcao(pickup)) {
        throw new Error('INVALID_LEASE_CONFIRMATION');
      }
      const { accountId } = requestContext.capture();
      return reserveLeaseConfirmation(requestJournal, accountId, typeId, pickup, registration, isInFleet);
    },

    'v1:aircraft-lease': async (typeId, { requestId, registration, pickupIcao }) =>
      typeof requestId === 'string'
        ? lease(typeId, pickupIcao, registration, requestId)
        : localFailure('INVALID_LEASE_CONFIRMATION', false),
  } satisfies Partial<PageCallHandlers>;
  return handlers;
};
