/**
 * Makes an id for each wish of the player. The same wish always gets the same id, even after a restart, and no other wish gets
 * it. So a repeated wish is recognised, and nothing is paid twice.
 */
import { createHash } from 'node:crypto';
import type { MutationBody } from './serverCalls.ts';

const sha256 = (text: string): string => createHash('sha256').update(text).digest('hex');

/** The beginning of an offer token is enough for an id, since it contains the offer's id. */
const offerPart = (offerToken: string): string => offerToken.slice(0, 64);

const durableAccountScope = (accountId: string): string => sha256(accountId).slice(0, 16);

export const wishIdBuilders = {
  prepare: (offerToken: string) => `prepare:${offerPart(offerToken)}`,
  complete: (offerToken: string) => `complete:${offerPart(offerToken)}`,
  accept: (offerToken: string) => `accept:${sha256(offerToken)}`,
  consume: (offerToken: string) => `consume:${offerPart(offerToken)}`,
  leaseBind: (offerToken: string, aircraftInstanceId: string) => `lease-bind:${offerPart(offerToken)}:${aircraftInstanceId}`,
  leaseRecover: (offerToken: string, aircraftInstanceId: string) => `lease-recover:${sha256(offerToken)}:${aircraftInstanceId}`,
  checkRideGrant: (offerToken: string) => `check-ride-grant:${offerPart(offerToken)}`,
  missionCrash: (accountId: string, offerToken: string, aircraftInstanceId: string) =>
    `mission-crash:${durableAccountScope(accountId)}:${sha256(offerToken)}:${aircraftInstanceId}`,
  leaseAbandon: (accountId: string, offerToken: string, aircraftInstanceId: string) =>
    `lease-abandon:${durableAccountScope(accountId)}:${offerPart(offerToken)}:${aircraftInstanceId}`,
  competitiveAbandon: (accountId: string, contractId: string) =>
    `competitive-abandon:${durableAccountScope(accountId)}:${contractId}`,
  usedPurchase: (accountId: string, listingId: number) => `used-buy:${durableAccountScope(accountId)}:${listingId}`,
  transitArrival: (aircraftInstanceId: string, expectedArrival: string) =>
    `transit-arrive:${aircraftInstanceId}:${expectedArrival}`,
  maintenanceStart: (aircraftInstanceId: string) => `maint-start:${aircraftInstanceId}`,
  maintenanceComplete: (sessionId: string) => `maint-complete:${sessionId}`,
  maintenanceCancel: (sessionId: string) => `maint-cancel:${sessionId}`,
  assign: ({ instance_id, aircraft_instance_id, pilot_slot, icao }: MutationBody<'employeeAssign'>) =>
    ['assign', instance_id, aircraft_instance_id, pilot_slot, icao].map((part) => part ?? '').join(':'),
  serverShutdown: (revision: number, accountId: string) => `server-maintenance:${revision}:${accountId}`,
};

/**
 * The id contains a hash of the whole offers, not only their airports. Offers to the same airport can differ in load and pay, and
 * the server has to sign each of them.
 */
export const buildOfferSignatureWishId = (body: MutationBody<'missionSignOffers'>): string => {
  const { dep_icao, assigned_aircraft_instance_id, offers } = body;
  const places = offers.map(({ arr_icao, mission_type }) => `${arr_icao}/${mission_type}`).join('|');
  return `sign-offers:${dep_icao}:${assigned_aircraft_instance_id ?? ''}:${places}:${sha256(JSON.stringify(offers))}`;
};
