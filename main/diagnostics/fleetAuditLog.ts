/** Writes the audit log, which contains everything that happens to the company's aircraft. */
import { appendFileSync, mkdirSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import {
  type AircraftLifecycleSnapshot,
  lifecycleChangedFields,
  lifecycleSnapshot,
} from '../../rules/fleet/aircraftStateBeforeAndAfterChange.ts';
import type { OnlyAllowedFields } from '../../rules/records/diagnosticEvents.ts';
import { readRefusal } from '../../rules/serverRefusalReason.ts';
import { type Clock, systemClock } from '../clock.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import type { ServerResult } from './failedServerCalls.ts';
import type { AuditWorkerOutcome, FleetAuditLogEvents } from './fleetAuditLogEvents.ts';
import { safeValue } from './valuesWithoutSecrets.ts';

type AuditFields = Readonly<Record<string, unknown>>;

type AircraftEvent = keyof FleetAuditLogEvents;

interface StateChange {
  readonly reason: string;
  /** The part of the program that has made the change, such as "main.applyServerSync". */
  readonly source: string;
  readonly before: AircraftLifecycleSnapshot | null;
  readonly after: AircraftLifecycleSnapshot | null;
}

export interface FleetAuditLog {
  /** Writes an event to the audit log, without looking up its aircraft in the save. Never throws. */
  record(fields: AuditFields & { readonly event: string }): void;
  /** True once this run of the program has logged all aircraft as they were in the save before the first synchronisation. */
  aircraftAuditRestoreRecorded: boolean;
  /**
   * Writes an event to the audit log. If the fields name an `aircraft_instance_id`, the aircraft's state in the save is added.
   * Never throws.
   */
  recordAircraftOperation<Event extends AircraftEvent, Fields extends FleetAuditLogEvents[Event]>(
    event: Event,
    fields: OnlyAllowedFields<FleetAuditLogEvents[Event], Fields>,
  ): void;
  recordAircraftStateChange<Event extends AircraftEvent, Fields extends FleetAuditLogEvents[Event]>(
    event: Event,
    change: StateChange,
    fields: OnlyAllowedFields<FleetAuditLogEvents[Event], Fields>,
  ): void;
  /** Returns the aircraft's state, to be logged before and after an operation, or `{}` if the save lacks the aircraft. */
  aircraftLifecycleSnapshot(instanceId: string): AircraftLifecycleSnapshot;
  aircraftInstanceForAiSession(sessionId: string): string | null;
}

interface AircraftAuditServices {
  /** The folder of the audit log. */
  readonly directory: string;
  /** Returns null while the save is closed. */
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

/** Returns null for an aircraft that the save doesn't have. */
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

/** Puts an aircraft's columns into the log's order, and groups those about its current journey in the field `delivery`. */
const contextOf = (aircraft: AuditFields): AuditFields => {
  const { dealer_icao, ferry_eta, transit_from_icao, transit_to_icao, transit_started_at, transit_eta, ...rest } = aircraft;
  const delivery = { dealer_icao, ferry_eta, transit_from_icao, transit_to_icao, transit_started_at, transit_eta };
  const { aircraft_id, registration, parked_icao, status, ai_status, ...others } = rest;
  return { aircraft_id, registration, parked_icao, status, ai_status, delivery, ...others };
};

export const createFleetAuditLog = (services: AircraftAuditServices): FleetAuditLog => {
  const { directory, openGameState, clock = systemClock } = services;
  const append = createAuditFiles(directory, clock);
  /** How often the same rejection has occurred in this run of the program. */
  const repeats = new Map<string, number>();

  const find = <Found>(read: (db: Database) => Found): Found | null => {
    try {
      const db = openGameState();
      return db && read(db);
    } catch {
      // If the save can't be read, the event is logged without the aircraft's state.
      return null;
    }
  };

  const record: FleetAuditLog['record'] = (fields) => {
    const { event, aircraft_instance_id = null, ai_session_id = null, worker_result } = fields;
    const code = fieldsOf(worker_result).domain_code;
    if (!event.endsWith('_REJECTED') || typeof code !== 'string') {
      append(fields);
      return;
    }
    // Of identical rejections, only the 1st, 2nd, 4th, 8th and so on are logged. Otherwise the repetitions could fill the disk.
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

/** Returns the function that adds a line to the log. Each day has its own numbered files. */
const createAuditFiles = (directory: string, clock: Pick<Clock, 'now'>) => {
  let current: { readonly day: string; readonly number: number; readonly bytes: number } | null = null;
  let hasFailed = false;
  const fileOf = (day: string, number: number) => path.join(directory, `aircraft-${day}-${String(number).padStart(3, '0')}.log`);

  /** Returns the day's last file, which an earlier run may have begun. */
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
      // Of several failures in a row, only the first is logged, because a full disk makes every line fail.
      if (!hasFailed) console.error('[aircraft-audit] append failed', error);
      hasFailed = true;
      current = null;
    }
  };
};

/** Records an event that the page sends, under the name that the page gives it. */
export const recordPageEvent =
  ({ record }: Pick<FleetAuditLog, 'record'>) =>
  (sent: unknown): void => {
    const fields = fieldsOf(sent);
    const event = textOrEmpty(fields.event);
    if (event && event.length <= 96) record({ ...fields, event });
  };

/** Returns the game's error codes, which a refusal contains as JSON in its message. */
const domainCodes = (message: string | undefined): readonly string[] => {
  const { code, failures } = readRefusal({ message });
  const all = [code, ...(Array.isArray(failures) ? failures.map((failure) => fieldsOf(failure).code) : [])];
  return [...new Set(all.filter((one): one is string => typeof one === 'string'))];
};

/** Converts the result of a server call for the audit log. */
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
