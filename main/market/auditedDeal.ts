/** Every deal about an aircraft is written down: asked for, and then confirmed or refused. */
import type { Database } from 'better-sqlite3';
import type { AskedAgain, LateAnswer } from '../../bridge/v1/lateAnswers.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import { readMainHub } from '../save/gameState/airports.ts';
import { fieldsOf } from '../save/untypedFields.ts';
import { type AuditFields, workerOutcome } from '../shell/diagnostics/aircraftAudit.ts';
import type { Diagnostics } from '../shell/diagnostics/diagnostics.ts';

export interface DealAuditServices {
  readonly save: { readonly getGameStateDb: () => Database };
  readonly diagnostics: Pick<Diagnostics, 'aircraftAudit'>;
}

interface Deal<Data> {
  /** Begins the names of its events. */
  readonly name: 'NEW_PURCHASE' | 'USED_PURCHASE' | 'LEASE' | 'AIRCRAFT_SALE' | 'LEASE_RETURN';
  readonly about: AuditFields;
  readonly send: () => Promise<V1Result<Data>>;
  /** Does what has to follow, and tells which aircraft it was about and what the server counted. */
  readonly onSuccess: (data: Data) => {
    readonly instanceId: string;
    readonly amount?: unknown;
    readonly destination?: string | null;
  };
}

/** Those that take an aircraft out of the company. */
const disposals: readonly string[] = ['AIRCRAFT_SALE', 'LEASE_RETURN'];

export const runAuditedDeal = async <Data>(
  { save, diagnostics }: DealAuditServices,
  { name, about, send, onSuccess }: Deal<Data>,
): Promise<V1Result<Data>> => {
  const { recordAircraftOperation, recordAircraftStateChange, aircraftLifecycleSnapshot } = diagnostics.aircraftAudit;
  const isDisposal = disposals.includes(name);
  const { aircraft_instance_id: leaving } = about;
  const before = typeof leaving === 'string' ? aircraftLifecycleSnapshot(leaving) : null;
  recordAircraftOperation(`${name}_REQUESTED`, { ...about, hub_icao: readMainHub(save.getGameStateDb()) });

  const result = await send();
  const outcome = { ...about, worker_result: workerOutcome(result) };
  if (!result.ok) {
    recordAircraftOperation(`${name}_REJECTED`, outcome);
    return result;
  }
  const { instanceId, amount, destination } = onSuccess(result.data);
  recordAircraftStateChange(
    `${name}_CONFIRMED`,
    isDisposal ? 'LEASE_RETURNED' : 'PURCHASE_CREATED',
    isDisposal ? 'main.applyLeaseReturnMirror' : 'main.applyPurchasedAircraftMirror',
    instanceId,
    before,
    isDisposal ? null : aircraftLifecycleSnapshot(instanceId),
    { ...outcome, authoritative_amount: amount, delivery_destination: destination ?? null },
  );
  return result;
};

const lateDeals: Readonly<Partial<Record<AskedAgain, Deal<unknown>['name']>>> = {
  'POST /v1/aircraft/purchase': 'NEW_PURCHASE',
  'POST /v1/aircraft/lease': 'LEASE',
  'POST /v1/aircraft/sell': 'AIRCRAFT_SALE',
  'POST /v1/aircraft/return-lease': 'LEASE_RETURN',
};

/** The trail has only shown so far that there was no answer. */
export const recordLateDeal = ({ aircraftAudit }: DealAuditServices['diagnostics'], answer: LateAnswer): void => {
  const name = lateDeals[answer.call];
  if (!name) return;
  const { instance_id, ...request } = fieldsOf(answer.request);
  const bought = fieldsOf('data' in answer ? fieldsOf(answer.data).aircraft : null).instance_id;
  const about = { ...request, aircraft_instance_id: bought ?? instance_id, is_late: true };
  const { recordAircraftOperation } = aircraftAudit;
  if ('refusal' in answer) recordAircraftOperation(`${name}_REJECTED`, { ...about, code: answer.refusal });
  else recordAircraftOperation(`${name}_CONFIRMED`, about);
};
