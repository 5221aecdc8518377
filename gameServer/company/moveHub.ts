/** Gives the company its hub, or moves it to another airport. The ground staff moves too, the aircraft don't. */
import { getHubTransferCost } from '../../rules/company/hubAirportChangeCost.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { companyRecord, type Employee, type PlayerGameState } from '../playerGameState.ts';
import { conflict, refuseIfMissing } from '../refusals.ts';

const REST_MS = 24 * 3_600_000;

/** Makes the airport the company's hub. Returns the ground staff that works there now. */
const moveIn = ({ company, employees }: PlayerGameState, icao: string): Employee[] => {
  company.hub = { icao };
  const groundStaff = employees.filter(({ role, status }) => role !== 'PILOT' && status === 'ASSIGNED');
  for (const employee of groundStaff) Object.assign(employee, { assigned_icao: icao, location_icao: icao });
  return groundStaff;
};

const checkRest = ({ game, now }: EndpointContext): void => {
  const company = companyRecord(game, now);
  const { hub_transfer_available_at: available_at, purchase_delivery_count, maintenance_aircraft_count } = company;
  if (available_at) throw conflict('HUB_TRANSFER_COOLDOWN', { available_at });
  if (purchase_delivery_count > 0) throw conflict('HUB_PURCHASE_DELIVERY_IN_PROGRESS', { count: purchase_delivery_count });
  if (maintenance_aircraft_count > 0) throw conflict('HUB_MAINTENANCE_IN_PROGRESS', { count: maintenance_aircraft_count });
};

type Move = Pick<ServerReplyData<'POST /v1/hubs/designate'>, 'transfer' | 'employees'>;

/**
 * Makes the airport the company's hub. The first hub is free. A later move costs money or brings a refund, and the next move is
 * possible only after a day.
 */
export const moveHub = (context: EndpointContext, to: string): Move => {
  const { game, reference, now } = context;
  const { company } = game;
  const { icao, type } = refuseIfMissing(reference.airports.getByIcao(to), 'AIRPORT_NOT_FOUND');
  const hub = company.hub && reference.airports.getByIcao(company.hub.icao);
  if (!hub) return { transfer: { amount: 0, is_refund: false, icao }, employees: moveIn(game, icao) };
  if (hub.icao === icao) throw conflict('INVALID_DESTINATION');
  checkRest(context);

  const { amount, isRefund } = getHubTransferCost(hub.type, type, company.office_level, company.hub_transfer_used);
  if (isRefund) context.book(amount, 'HUB_TRANSFER');
  else context.pay(amount, 'HUB_TRANSFER');
  company.hub_transfer_used = true;
  company.hub_transfer_available_at = new Date(now + REST_MS).toISOString();
  return { transfer: { amount, is_refund: isRefund, icao }, employees: moveIn(game, icao) };
};
