/** The company settles at an airport, or moves to another one. */
import { getHubTransferCost } from '../../rules/market/hubTransfer.ts';
import type { Turn } from '../endpoint.ts';
import { companyRecord } from '../game.ts';
import { conflict, found } from '../refusals.ts';

const REST_MS = 24 * 3_600_000;

/**
 * The first choice of a hub is free and starts no rest. A later move passes the checks before
 * money is booked or the hub changes, so a refusal by one of them leaves both as they were.
 */
export const moveHub = (turn: Turn, icao: string): { amount: number; is_refund: boolean; icao: string } => {
  const { game, reference, now } = turn;
  const { company } = game;
  const airport = found(reference.airports.getByIcao(icao), 'AIRPORT_NOT_FOUND');
  const hub = company.hub && reference.airports.getByIcao(company.hub.icao);
  // A stored hub that the reference data doesn't know counts as no hub, too.
  if (!hub) {
    company.hub = { icao: airport.icao };
    return { amount: 0, is_refund: false, icao: airport.icao };
  }
  if (hub.icao === airport.icao) throw conflict('INVALID_DESTINATION');

  const record = companyRecord(game, now);
  const { hub_transfer_available_at: available_at, purchase_delivery_count, maintenance_aircraft_count } = record;
  // The time isn't compared with now here: any value refuses, so the record must hold none once
  // the rest is over.
  if (available_at) throw conflict('HUB_TRANSFER_COOLDOWN', { available_at });
  if (purchase_delivery_count > 0) throw conflict('HUB_PURCHASE_DELIVERY_IN_PROGRESS', { count: purchase_delivery_count });
  if (maintenance_aircraft_count > 0) throw conflict('HUB_MAINTENANCE_IN_PROGRESS', { count: maintenance_aircraft_count });

  // Priced with hub_transfer_used as it stood before this move; it becomes true only below.
  const { amount, isRefund } = getHubTransferCost(hub.type, airport.type, company.office_level, company.hub_transfer_used);
  if (isRefund) turn.book(amount, 'HUB_TRANSFER');
  else turn.pay(amount, 'HUB_TRANSFER');
  company.hub = { icao: airport.icao };
  company.hub_transfer_used = true;
  company.hub_transfer_available_at = new Date(now + REST_MS).toISOString();
  return { amount, is_refund: isRefund, icao: airport.icao };
};
