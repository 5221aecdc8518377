/** Every deal about an aircraft is written down: asked for, and then confirmed or refused. */
import type { Database } from 'better-sqlite3';
import type { V1Result } from '../../rules/records/server/result.ts';
import { readMainHub } from '../save/gameState/airports.ts';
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
