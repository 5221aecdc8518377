/** The trail of everything that happens to the company's aircraft. */
import { appendFileSync, mkdirSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { type AircraftLifecycleSnapshot, lifecycleChangedFields, lifecycleSnapshot } from '../../rules/fleet/lifecycle.ts';
import type { Exactly } from '../../rules/records/diagnosticEvents.ts';
import { readRefusal } from '../../rules/serverRefusal.ts';
import { type Clock, systemClock } from '../clock.ts';
import { fieldsOf, textOf } from '../untypedFields.ts';
import type { AircraftEvents, AuditWorkerOutcome } from './aircraftEvents.ts';
import { safeValue } from './safeValue.ts';
import type { ServerResult } from './serverFailures.ts';

type AuditFields = Readonly<Record<string, unknown>>;

type AircraftEvent = keyof AircraftEvents;

interface StateChange {
  readonly reason: string;
  /** The place in the program. */
  readonly source: string;
  readonly before: AircraftLifecycleSnapshot | null;
  readonly after: AircraftLifecycleSnapshot | null;
}

export interface AircraftAudit {
  /** As it comes. Never fails its caller. */
  record(fields: AuditFields & { readonly event: string }): void;
  /** False until a synchronisation has written down every aircraft as this run found it. */
  aircraftAuditRestoreRecorded: boolean;
  /** Adds what the save knows of the aircraft when the fields name its `aircraft_instance_id`. Never fails its caller. */
  recordAircraftOperation<Event extends AircraftEvent, Fields extends AircraftEvents[Event]>(
    event: Event,
    fields: Exactly<AircraftEvents[Event], Fields>,
  ): void;
  recordAircraftStateChange<Event extends AircraftEvent, Fields extends AircraftEvents[Event]>(
    event: Event,
    change: StateChange,
    fields: Exactly<AircraftEvents[Event], Fields>,
  ): void;
  /** Taken before and after an operation. Empty for an aircraft that the save does not hold. */
  aircraftLifecycleSnapshot(instanceId: string): AircraftLifecycleSnapshot;
  aircraftInstanceForAiSession(sessionId: string): string | null;
}

interface AircraftAuditServices {
  /** Of the trail's files. */
  readonly directory: string;
  /** Null while the save is closed. */
  readonly openGameState: () => Database | null;
  readonly clock?: Pick<Clock, 'now'>;
}

const AIRCRAFT_AUDIT_MAX_BYTES = 1024 * 1024;

const columns = [
  'aircraft_id',
  'registration',
  'parked_icao',
  'status',
  'ai_status',
  'dealer_icao',
  'ferry_eta',
  'transit_from_icao',
  'transit_to_icao',
  'transit_started_at',
  'transit_eta',
  'dispatch_countdown_until',
  'hub_move_eta',
  'hub_move_reserved',
  'hub_visited',
];

/** Null for an aircraft that the save does not hold. */
const readAircraft = (db: Database, instanceId: string): AuditFields | null => {
  const row = db
    .prepare<[string], AuditFields>(
      `SELECT ${columns.map((column) => `plane.${column}`).join(', ')},
         plane.id = (SELECT assigned_aircraft_id FROM user_status WHERE id = 1) AS player_assigned,
         captain.hired_id AS captain_hired_id, captain.server_instance_id AS captain_employee_instance_id,
         copilot.hired_id AS copilot_hired_id, copilot.server_instance_id AS copilot_employee_instance_id
       FROM owned_aircraft plane
       LEFT JOIN hired_employees captain ON captain.assigned_aircraft_id = plane.id AND captain.pilot_slot = 'CAPTAIN'
       LEFT JOIN hired_employees copilot ON copilot.assigned_aircraft_id = plane.id AND copilot.pilot_slot = 'COPILOT'
       WHERE plane.server_instance_id = ? ORDER BY captain.hired_id, copilot.hired_id LIMIT 1`,
    )
    .get(instanceId);
  return row ? { ...row, player_assigned: row.player_assigned === 1 } : null;
};

/** As the trail shows it: the way of the aircraft stands together. */
const contextOf = (aircraft: AuditFields): AuditFields => {
  const { dealer_icao, ferry_eta, transit_from_icao, transit_to_icao, transit_started_at, transit_eta, ...rest } = aircraft;
  const delivery = { dealer_icao, ferry_eta, transit_from_icao, transit_to_icao, transit_started_at, transit_eta };
  const { aircraft_id, registration, parked_icao, status, ai_status, ...others } = rest;
  return { aircraft_id, registration, parked_icao, status, ai_status, delivery, ...others };
};

export const createAircraftAudit = (services: AircraftAuditServices): AircraftAudit => {
  const { directory, openGameState, clock = systemClock } = services;
  const append = createAuditFiles(directory, clock);
  /** How often each rejection was seen in this run. */
  const repeats = new Map<string, number>();

  const find = <Found>(read: (db: Database) => Found): Found | null => {
    try {
      const db = openGameState();
      return db && read(db);
    } catch {
      // The trail goes on without what the save knows.
      return null;
    }
  };

  const record: AircraftAudit['record'] = (fields) => {
    const { event, aircraft_instance_id = null, ai_session_id = null, worker_result } = fields;
    const code = fieldsOf(worker_result).domain_code;
    if (!event.endsWith('_REJECTED') || typeof code !== 'string') {
      append(fields);
      return;
    }
    // Whoever tries again and again fills no disk.
    const rejection = JSON.stringify([event, aircraft_instance_id, ai_session_id, code]);
    const repeat_count = (repeats.get(rejection) ?? 0) + 1;
    repeats.set(rejection, repeat_count);
    const about = { aircraft_instance_id, ai_session_id, repeated_event: event, worker_domain_error_code: code, repeat_count };
    if (repeat_count === 1) append(fields);
    else if (Number.isInteger(Math.log2(repeat_count))) append({ event: 'AIRCRAFT_OPERATION_REPEAT', ...about });
  };

  const recordFields = (event: AircraftEvent, fields: AuditFields): void => {
    const { aircraft_instance_id } = fields;
    const isNamed = typeof aircraft_instance_id === 'string';
    const aircraft = isNamed ? find((db) => readAircraft(db, aircraft_instance_id)) : null;
    record({ event, ...(isNamed && { aircraft_instance_id }), ...(aircraft && contextOf(aircraft)), ...fields });
  };

  return {
    aircraftAuditRestoreRecorded: false,
    record,
    recordAircraftOperation: (event, fields) => recordFields(event, { ...fields }),
    recordAircraftStateChange: (event, { reason, source, before, after }, fields) => {
      const changed_fields = lifecycleChangedFields(before, after);
      recordFields(event, { reason, source, before, after, changed_fields, ...fields });
    },
    aircraftLifecycleSnapshot: (instanceId) => lifecycleSnapshot(find((db) => readAircraft(db, instanceId)) ?? {}),
    aircraftInstanceForAiSession: (sessionId) =>
      find((db) =>
        db
          .prepare<[string], string | null>(
            `SELECT plane.server_instance_id FROM ai_missions mission
             JOIN owned_aircraft plane ON plane.id = mission.aircraft_own_id WHERE mission.server_session_id = ?`,
          )
          .pluck()
          .get(sessionId),
      ) ?? null,
  };
};

/** Numbered files for each day. Gives the function that adds a line. */
const createAuditFiles = (directory: string, clock: Pick<Clock, 'now'>) => {
  let current: { readonly day: string; readonly number: number; readonly bytes: number } | null = null;
  let hasFailed = false;
  const fileOf = (day: string, number: number) => path.join(directory, `aircraft-${day}-${String(number).padStart(3, '0')}.log`);

  /** Of the run before, if it wrote today. */
  const findLatest = (day: string) => {
    const ofDay = new RegExp(`^aircraft-${day}-(\\d{3})\\.log$`);
    const number = Math.max(0, ...readdirSync(directory).map((name) => Number(ofDay.exec(name)?.[1] ?? 0)));
    return { day, number, bytes: number > 0 ? statSync(fileOf(day, number)).size : AIRCRAFT_AUDIT_MAX_BYTES };
  };

  return (fields: AuditFields): void => {
    try {
      const now = new Date(clock.now());
      const line = `${JSON.stringify(safeValue({ timestamp: now.toISOString(), ...fields }))}\n`;
      const bytes = Buffer.byteLength(line);
      const day = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map((part) => String(part).padStart(2, '0')).join('');
      mkdirSync(directory, { recursive: true });
      const latest = current?.day === day ? current : findLatest(day);
      const isFull = latest.bytes + bytes > AIRCRAFT_AUDIT_MAX_BYTES;
      const next = isFull ? { day, number: latest.number + 1, bytes: 0 } : latest;
      if (next.number > 999) throw new Error('AUDIT_FULL_FOR_TODAY');
      appendFileSync(fileOf(day, next.number), line);
      current = { ...next, bytes: next.bytes + bytes };
      hasFailed = false;
    } catch (error) {
      // Once: a full disk fails every line.
      if (!hasFailed) console.error('[aircraft-audit] append failed', error);
      hasFailed = true;
      current = null;
    }
  };
};

/** Answers the page, which names its events itself. */
export const recordFromPage =
  ({ record }: Pick<AircraftAudit, 'record'>) =>
  (sent: unknown): void => {
    const fields = fieldsOf(sent);
    const event = textOf(fields.event);
    if (event && event.length <= 96) record({ ...fields, event });
  };

/** The game's own codes: a refusal carries them in its message, as JSON. */
const domainCodes = (message: string | undefined): readonly string[] => {
  const { code, failures } = readRefusal({ message });
  const all = [code, ...(Array.isArray(failures) ? failures.map((failure) => fieldsOf(failure).code) : [])];
  return [...new Set(all.filter((one): one is string => typeof one === 'string'))];
};

/** A server result as the trail shows it. */
export const workerOutcome = (result: ServerResult): AuditWorkerOutcome => {
  const request_id = result.requestId ?? null;
  if (result.ok) return { ok: true, request_id };
  const codes = domainCodes(result.message);
  return {
    ok: false,
    status: result.status ?? null,
    transport_code: result.code ?? null,
    domain_code: codes[0] ?? null,
    ...(codes.length > 1 && { domain_codes: codes }),
    request_id,
  };
};
