/** Writes each deal about an aircraft into the audit log: first the request, then its outcome. */
import type { LateAnswer, ServerCallAnsweredLate } from '../../bridge/v1/lateAnswers.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import type { DealFields, DealName } from '../diagnostics/fleetAuditLogEvents.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';
import type { SharedServices } from '../services/sharedServices.ts';

export type AircraftDealLogServices = Pick<SharedServices, 'save' | 'diagnostics'>;

interface Deal<Data> {
  /** The first part of the names of the deal's events in the audit log, such as "LEASE" in "LEASE_REQUESTED". */
  readonly name: DealName;
  readonly about: DealFields;
  readonly send: () => Promise<V1Result<Data>>;
  /** Called when the server has accepted the deal. Returns the booked price, and the aircraft that the company has got. */
  readonly onSuccess: (data: Data) => {
    readonly amount?: object;
    readonly aircraft?: Pick<ServerAircraft, 'instance_id' | 'registration' | 'transit_to_icao'>;
  };
}

const purchase = { reason: 'PURCHASE_CREATED', source: 'main.applyPurchasedAircraftMirror' };
/** The reason and the source that the audit log names for each kind of deal. */
const changes: Readonly<Record<DealName, { readonly reason: string; readonly source: string }>> = {
  NEW_PURCHASE: purchase,
  USED_PURCHASE: purchase,
  LEASE: purchase,
  AIRCRAFT_SALE: { reason: 'AIRCRAFT_SOLD', source: 'main.v1:aircraft-sell' },
  LEASE_RETURN: { reason: 'LEASE_RETURNED', source: 'main.applyLeaseReturnMirror' },
};

export const runAndLogAircraftDeal = async <Data>(
  { save, diagnostics }: AircraftDealLogServices,
  { name, about, send, onSuccess }: Deal<Data>,
): Promise<V1Result<Data>> => {
  const { recordAircraftOperation, recordAircraftStateChange, aircraftLifecycleSnapshot } = diagnostics.aircraftAudit;
  const { aircraft_instance_id: leaving } = about;
  const before = leaving ? aircraftLifecycleSnapshot(leaving) : null;
  const hub = leaving ? {} : { hub_icao: readMainHub(save.getGameStateDb()) };
  recordAircraftOperation(`${name}_REQUESTED`, { ...about, ...hub });

  const result = await send();
  const worker_result = workerOutcome(result);
  if (!result.ok) {
    recordAircraftOperation(`${name}_REJECTED`, { ...about, worker_result });
    return result;
  }
  const { aircraft, amount: authoritative_amount } = onSuccess(result.data);
  const acquired = aircraft && {
    aircraft_instance_id: aircraft.instance_id,
    registration: aircraft.registration,
    delivery_destination_icao: aircraft.transit_to_icao,
  };
  const after = aircraft ? aircraftLifecycleSnapshot(aircraft.instance_id) : null;
  const change = { ...changes[name], before, after };
  recordAircraftStateChange(`${name}_CONFIRMED`, change, { ...about, ...acquired, authoritative_amount, worker_result });
  return result;
};

const lateDeals: Readonly<Partial<Record<ServerCallAnsweredLate, DealName>>> = {
  'POST /v1/aircraft/purchase': 'NEW_PURCHASE',
  'POST /v1/aircraft/lease': 'LEASE',
  'POST /v1/aircraft/sell': 'AIRCRAFT_SALE',
  'POST /v1/aircraft/return-lease': 'LEASE_RETURN',
};

/** Adds a late answer to the audit log, which until now only says that the deal got no answer. */
export const recordLateDealAnswer = ({ aircraftAudit }: AircraftDealLogServices['diagnostics'], answer: LateAnswer): void => {
  const name = lateDeals[answer.call];
  if (!name) return;
  const { instance_id, aircraft_type_id, pickup_icao, registration } = fieldsOf(answer.request);
  const bought = fieldsOf('data' in answer ? fieldsOf(answer.data).aircraft : null).instance_id;
  const about: DealFields = {
    aircraft_instance_id: textOrEmpty(bought) || textOrEmpty(instance_id) || null,
    ...(typeof aircraft_type_id === 'string' && { aircraft_id: aircraft_type_id }),
    ...(typeof pickup_icao === 'string' && { acquisition_icao: pickup_icao }),
    ...(typeof registration === 'string' && { registration }),
    is_late: true,
  };
  const { recordAircraftOperation } = aircraftAudit;
  if ('refusal' in answer) {
    const failure = { ok: false, code: answer.refusal } as const;
    recordAircraftOperation(`${name}_REJECTED`, { ...about, worker_result: workerOutcome(failure) });
  } else recordAircraftOperation(`${name}_CONFIRMED`, about);
};
