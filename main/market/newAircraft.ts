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
  readonly requestContext: Pick<RequestContextService, 'capture'>;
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

export const createNewAircraftHandlers = (services: NewAircraftServices): Pick<Handlers, NewAircraftChannel> => {
  const { v1Caller, requestJournal, requestContext, save } = services;

  /**
   * What follows the prefix in the account's open request. One whose aircraft has reached the save is over, unless the
   * player asks for that very aircraft: he has not been told yet.
   */
  const findOpenDeal = (path: string, prefix: string, registration?: string): readonly string[] | undefined => {
    const { accountId } = requestContext.capture();
    const isInFleet = save.getGameStateDb().prepare('SELECT 1 FROM owned_aircraft WHERE ? IN (registration, reg)');
    for (const { requestId, endpoint, fingerprint, accountId: owner } of requestJournal.pending()) {
      if (endpoint !== path || owner !== accountId || !fingerprint?.startsWith(prefix)) continue;
      const rest = fingerprint.slice(prefix.length).split(':');
      if (rest[0] === registration || !isInFleet.get(rest[0])) return rest;
      requestJournal.complete(requestId);
    }
    return undefined;
  };

  return {
    'v1:aircraft-purchase': async (typeId, options) => {
      const { pickupIcao, discountItemId } = options;
      const isWhole = [typeId, pickupIcao, options.registration].every(isPart) && (!discountItemId || isPart(discountItemId));
      if (!isWhole) return { ...localFailure('INVALID_REQUEST', false), status: 400 };
      const prefix = `purchase:${typeId}:${pickupIcao}:`;
      const open = findOpenDeal(V1_MUTATIONS.purchaseAircraft, prefix, options.registration);
      const wish = open ?? [options.registration, discountItemId ?? ''];
      const [registration = '', coupon = ''] = wish;
      const body = {
        aircraft_type_id: typeId,
        pickup_icao: pickupIcao,
        registration,
        discount_item_id: coupon || null,
      };
      return runAuditedDeal(services, {
        name: 'NEW_PURCHASE',
        about: { aircraft_type_id: typeId, acquisition_type: 'NEW_PURCHASE', pickup_icao: pickupIcao },
        send: () => v1Caller.mutate('purchaseAircraft', body, `${prefix}${registration}:${coupon}`),
        onSuccess: (data) => {
          receiveAircraft(services, data);
          return { instanceId: data.aircraft.instance_id, amount: data.purchase, destination: data.aircraft.transit_to_icao };
        },
      });
    },

    'v1:reserve-aircraft-lease': (typeId, pickup, registration): LeaseReservation => {
      if (!isPart(typeId) || !isPart(pickup) || !isPart(registration)) throw new Error('INVALID_LEASE_CONFIRMATION');
      findOpenDeal(V1_MUTATIONS.leaseAircraft, `lease:${typeId}:${pickup}:`);
      const { accountId } = requestContext.capture();
      return reserveLeaseConfirmation(requestJournal, accountId, typeId, pickup, registration);
    },

    'v1:aircraft-lease': async (typeId, { requestId, registration, pickupIcao }) => {
      if (typeof requestId !== 'string') return localFailure('INVALID_LEASE_CONFIRMATION', false);
      const body = { aircraft_type_id: typeId, pickup_icao: pickupIcao, registration };
      return runAuditedDeal(services, {
        name: 'LEASE',
        about: { aircraft_type_id: typeId, acquisition_type: 'LEASE', pickup_icao: pickupIcao },
        send: () => v1Caller.mutate('leaseAircraft', body, `lease:${typeId}:${pickupIcao}:${registration}`, requestId),
        onSuccess: (data) => {
          receiveAircraft(services, data);
          return { instanceId: data.aircraft.instance_id, amount: data.lease, destination: data.aircraft.transit_to_icao };
        },
      });
    },
  };
};
