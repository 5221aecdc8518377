/** The trail of everything that happens to the company's aircraft. */
import type { ServerResult } from './serverFailures.ts';

export const LIFECYCLE_FIELDS = [
  'status',
  'ai_status',
  'parked_icao',
  'dealer_icao',
  'ferry_eta',
  'transit_from_icao',
  'transit_to_icao',
  'transit_started_at',
  'transit_eta',
  'hub_move_eta',
  'hub_move_reserved',
  'dispatch_countdown_until',
  'hub_visited',
  'player_assigned',
  'captain_hired_id',
  'copilot_hired_id',
] as const;

export type AircraftLifecycleSnapshot = { readonly [Field in (typeof LIFECYCLE_FIELDS)[number]]?: unknown };

export type AuditFields = Readonly<Record<string, unknown>>;

export interface AircraftAudit {
  /** False until a synchronisation has written down every aircraft as this run found it. */
  aircraftAuditRestoreRecorded: boolean;
  /** Adds what the save knows of the aircraft when the fields name its `aircraft_instance_id`. Never fails its caller. */
  recordAircraftOperation(event: string, fields?: AuditFields): void;
  recordAircraftStateChange(
    event: string,
    reason: string,
    source: string,
    instanceId: string | null,
    before: AircraftLifecycleSnapshot | null,
    after: AircraftLifecycleSnapshot | null,
    fields?: AuditFields,
  ): void;
  /** Taken before and after an operation. Empty for an aircraft that the save does not hold. */
  aircraftLifecycleSnapshot(instanceId: string): AircraftLifecycleSnapshot | null;
  aircraftInstanceForAiSession(sessionId: string): string | null;
}

/** Reads and writes nothing yet. */
export const createAircraftAudit = (): AircraftAudit => ({
  aircraftAuditRestoreRecorded: false,
  recordAircraftOperation: () => undefined,
  recordAircraftStateChange: () => undefined,
  aircraftLifecycleSnapshot: () => ({}),
  aircraftInstanceForAiSession: () => null,
});

/** The fields that are set, in their order; null counts as set. */
export const lifecycleSnapshot = (input: AuditFields | null): AircraftLifecycleSnapshot | null =>
  input &&
  Object.fromEntries(LIFECYCLE_FIELDS.filter((field) => input[field] !== undefined).map((field) => [field, input[field]]));

export type AuditWorkerOutcome =
  | { readonly ok: true; readonly request_id: string | null }
  | {
      readonly ok: false;
      readonly status: number | null;
      readonly transport_code: string | null;
      readonly domain_code: string | null;
      /** Only when there are several. */
      readonly domain_codes?: readonly string[];
      readonly request_id: string | null;
    };

/** A server result as the trail shows it. Doesn't look for domain codes yet. */
export const workerOutcome = (result: ServerResult): AuditWorkerOutcome => {
  const request_id = result.requestId ?? null;
  if (result.ok) return { ok: true, request_id };
  return { ok: false, status: result.status ?? null, transport_code: result.code ?? null, domain_code: null, request_id };
};
