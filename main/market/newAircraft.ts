/**
 * New aircraft, bought or leased. A request whose answer was lost is taken up again with the registration that it went
 * out with: another registration would be another aircraft, and paid for again.
 */
import type { Database } from 'better-sqlite3';
import type { Handlers } from '../../bridge/objects.ts';
import type { LeaseReservation } from '../../bridge/v1/fleet.ts';
import type { ServerAircraft, ServerEconomy } from '../../rules/records/server/company.ts';
import type { EconomyMirror } from '../authority/economyMirror.ts';
import type { Mailbox } from '../save/mailbox/mailbox.ts';
import type { RequestContextService } from '../server/requestContext.ts';
import { reserveLeaseConfirmation } from '../server/requestIdentity.ts';
import type { RequestJournal } from '../server/requestJournal.ts';
import { V1_MUTATIONS } from '../server/serverCalls.ts';
import type { V1Caller } from '../server/v1Caller.ts';
import { localFailure } from '../server/v1Response.ts';
import { type DealAuditServices, runAuditedDeal } from './auditedDeal.ts';

export interface NewAircraftServices extends DealAuditServices, Pick<EconomyMirror, 'applyEconomyMirror'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly requestJournal: RequestJournal;
  readonly requestContext: Pick<RequestContextService, 'capture' | 'isCurrent'>;
  readonly save: { readonly getGameStateDb: () => Database };
  readonly mailbox: Pick<Mailbox, 'ensureAircraftAcquiredEmail'>;
}

type NewAircraftChannel = 'v1:aircraft-purchase' | 'v1:reserve-aircraft-lease' | 'v1:aircraft-lease';

/** They are joined by colons into one text, and read from it again. */
const isPart = (value: unknown): value is string => typeof value === 'string' && value !== '' && !value.includes(':');

/** An aircraft that is handed over at once. Others are announced when they arrive. */
export const receiveAircraft = (
  { applyEconomyMirror, mailbox }: Pick<NewAircraftServices, 'applyEconomyMirror' | 'mailbox'>,
  { economy, aircraft }: { readonly economy: ServerEconomy; readonly aircraft: ServerAircraft },
): void => {
  applyEconomyMirror(economy);
  if (!aircraft.transit_to_icao) mailbox.ensureAircraftAcquiredEmail(aircraft.instance_id);
};

export const createNewAircraft = (services: NewAircraftServices) => {
  const { v1Caller, requestJournal, requestContext, save } = services;

  const isInFleet = (registration: string | undefined): boolean =>
    save.getGameStateDb().prepare('SELECT 1 FROM owned_aircraft WHERE ? IN (registration, reg)').get(registration) !== undefined;

  /** The account's requests without an answer, with the parts of what they ask for. */
  const listOpenDeals = (path: string) => {
    const { accountId: account } = requestContext.capture();
    return requestJournal
      .pending()
      .filter(({ endpoint, accountId }) => endpoint === path && accountId === account)
      .map(({ requestId, fingerprint }) => {
        const [, typeId = '', pickupIcao = '', registration = '', coupon = ''] = (fingerprint ?? '').split(':');
        return { requestId, typeId, pickupIcao, registration, coupon };
      });
  };

  /**
   * The open request for such an aircraft. One whose aircraft has reached the save is over, unless the player asks for
   * that very aircraft: he has not been told yet.
   */
  const findOpenDeal = (path: string, typeId: string, pickupIcao: string, registration?: string) => {
    for (const deal of listOpenDeals(path)) {
      if (deal.typeId !== typeId || deal.pickupIcao !== pickupIcao) continue;
      if (deal.registration === registration || !isInFleet(deal.registration)) return deal;
      requestJournal.complete(deal.requestId);
    }
    return undefined;
  };

  const purchase = (typeId: string, pickup_icao: string, registration: string, coupon: string, requestId?: string) => {
    const body = { aircraft_type_id: typeId, pickup_icao, registration, discount_item_id: coupon || null };
    const wish = `purchase:${typeId}:${pickup_icao}:${registration}:${coupon}`;
    return runAuditedDeal(services, {
      name: 'NEW_PURCHASE',
      about: { aircraft_type_id: typeId, acquisition_type: 'NEW_PURCHASE', pickup_icao },
      send: () => v1Caller.mutate('purchaseAircraft', body, wish, requestId),
      onSuccess: (data) => {
        receiveAircraft(services, data);
        return { instanceId: data.aircraft.instance_id, amount: data.purchase, destination: data.aircraft.transit_to_icao };
      },
    });
  };

  const lease = (typeId: string, pickup_icao: string, registration: string, requestId: string) => {
    const body = { aircraft_type_id: typeId, pickup_icao, registration };
    return runAuditedDeal(services, {
      name: 'LEASE',
      about: { aircraft_type_id: typeId, acquisition_type: 'LEASE', pickup_icao },
      send: () => v1Caller.mutate('leaseAircraft', body, `lease:${typeId}:${pickup_icao}:${registration}`, requestId),
      onSuccess: (data) => {
        receiveAircraft(services, data);
        return { instanceId: data.aircraft.instance_id, amount: data.lease, destination: data.aircraft.transit_to_icao };
      },
    });
  };

  const handlers: Pick<Handlers, NewAircraftChannel> = {
    'v1:aircraft-purchase': async (typeId, { pickupIcao, registration, discountItemId }) => {
      const isWhole = [typeId, pickupIcao, registration].every(isPart) && (!discountItemId || isPart(discountItemId));
      if (!isWhole) return { ...localFailure('INVALID_REQUEST', false), status: 400 };
      const open = findOpenDeal(V1_MUTATIONS.purchaseAircraft, typeId, pickupIcao, registration);
      return purchase(typeId, pickupIcao, open?.registration ?? registration, open?.coupon ?? discountItemId ?? '');
    },

    'v1:reserve-aircraft-lease': (typeId, pickup, registration): LeaseReservation => {
      if (!isPart(typeId) || !isPart(pickup) || !isPart(registration)) throw new Error('INVALID_LEASE_CONFIRMATION');
      findOpenDeal(V1_MUTATIONS.leaseAircraft, typeId, pickup);
      const { accountId } = requestContext.capture();
      return reserveLeaseConfirmation(requestJournal, accountId, typeId, pickup, registration);
    },

    'v1:aircraft-lease': async (typeId, { requestId, registration, pickupIcao }) =>
      typeof requestId === 'string'
        ? lease(typeId, pickupIcao, registration, requestId)
        : localFailure('INVALID_LEASE_CONFIRMATION', false),
  };

  /**
   * The company's state has brought these aircraft before their answers came. The answers still bring the lines in the
   * ledger and the mails; only the very requests are sent again, never a new one.
   */
  const collectLateAnswers = async (): Promise<void> => {
    const context = requestContext.capture();
    const isShown = ({ registration }: { readonly registration: string }) => isInFleet(registration);
    for (const deal of listOpenDeals(V1_MUTATIONS.purchaseAircraft).filter(isShown)) {
      await purchase(deal.typeId, deal.pickupIcao, deal.registration, deal.coupon, deal.requestId);
      if (!requestContext.isCurrent(context)) return;
    }
    for (const deal of listOpenDeals(V1_MUTATIONS.leaseAircraft).filter(isShown)) {
      await lease(deal.typeId, deal.pickupIcao, deal.registration, deal.requestId);
      if (!requestContext.isCurrent(context)) return;
    }
  };
  return { handlers, collectLateAnswers };
};
