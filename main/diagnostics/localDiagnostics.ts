/** Writes the diagnostic log: a few small files with the events of the last day. */
import { randomUUID } from 'node:crypto';
import { appendFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import {
  type DiagnosticContext,
  type DiagnosticEventName,
  type DiagnosticRecord,
  diagnosticIdShape,
  pageDiagnosticEvents,
} from '../../rules/records/diagnosticEvents.ts';
import { fits } from '../../rules/valueShapes.ts';
import type { Clock } from '../clock.ts';
import { type Fields, fieldsOf } from '../readUntypedValues.ts';
import { type DiagnosticEvent, normalized } from './diagnosticEventWithAllowedFields.ts';

export type { DiagnosticEvent } from './diagnosticEventWithAllowedFields.ts';

export interface LocalDiagnostics {
  /** Records the event. Never throws. */
  record<Event extends DiagnosticEventName, Context extends DiagnosticContext<Event>>(
    input: DiagnosticRecord<Event, Context>,
  ): void;
  /** Returns all events that the log still contains, the oldest first. */
  events(): readonly DiagnosticEvent[];
  /** Deletes log files that are too old or too many. */
  cleanup(): void;
}

interface DiagnosticLog extends LocalDiagnostics {
  readonly sessionId: string;
  /** How many events this run couldn't write. */
  readonly droppedEvents: number;
  /**
   * Records an event that the page reports about a flight. Returns the event, or null when the page isn't allowed to record it.
   */
  recordRenderer(record: unknown, enrich?: (context: Fields) => Fields): DiagnosticEvent | null;
}

export const DIAGNOSTIC_MAX_BYTES = 1024 * 1024;
export const DIAGNOSTIC_MAX_FILES = 5;
export const DIAGNOSTIC_RETENTION_MS = 24 * 3_600_000;
const DIAGNOSTIC_FILE_SPAN_MS = 3_600_000;

const logFile = /^diagnostic-(\d{13})-[a-z0-9-]+\.jsonl$/;
const startOf = (name: string): number => Number(logFile.exec(name)?.[1]);

const pageEvents: ReadonlySet<unknown> = new Set(pageDiagnosticEvents);

export const createLocalDiagnostics = (folder: string, clock: Pick<Clock, 'now' | 'monotonicNow'>): DiagnosticLog => {
  const sessionId = randomUUID();
  const startedAt = clock.now() - clock.monotonicNow();
  /** Returns a time that doesn't jump with the system clock. Otherwise a jump could delete log files too early, or too late. */
  const now = (): number => Math.floor(startedAt + clock.monotonicNow());
  let current: string | null = null;
  let files = 0;
  let droppedEvents = 0;
  /** Whether the last line might be incomplete, because the disk was full. */
  let isTorn = false;

  const remove = (name: string): void => {
    rmSync(path.join(folder, name), { force: true });
    if (name === current) current = null;
  };

  /** Deletes files that are too old or too many. Returns the names of the others, the oldest first. */
  const prune = (): readonly string[] => {
    const names = readdirSync(folder).filter((name) => logFile.test(name));
    // A file from far in the future was written while the system time was wrong, and would otherwise stay for good.
    const isKept = (name: string) => Math.abs(now() - startOf(name)) < DIAGNOSTIC_RETENTION_MS;
    for (const name of names.filter((one) => !isKept(one))) remove(name);
    const kept = names.filter(isKept).sort();
    const others = kept.filter((name) => name !== current);
    const surplus = others.slice(0, Math.max(0, kept.length - DIAGNOSTIC_MAX_FILES));
    for (const name of surplus) remove(name);
    return kept.filter((name) => !surplus.includes(name));
  };

  const isFull = (name: string, bytes: number): boolean =>
    now() - startOf(name) >= DIAGNOSTIC_FILE_SPAN_MS || statSync(path.join(folder, name)).size + bytes > DIAGNOSTIC_MAX_BYTES;

  const write = (event: DiagnosticEvent): void => {
    const line = `${isTorn ? '\n' : ''}${JSON.stringify(event)}\n`;
    const bytes = Buffer.byteLength(line);
    if (bytes > DIAGNOSTIC_MAX_BYTES) return;
    try {
      mkdirSync(folder, { recursive: true });
      prune();
      if (!current || !existsSync(path.join(folder, current)) || isFull(current, bytes)) {
        current = `diagnostic-${String(now()).padStart(13, '0')}-${sessionId}-${String(files).padStart(4, '0')}.jsonl`;
        files += 1;
      }
      isTorn = true;
      appendFileSync(path.join(folder, current), line);
      isTorn = false;
      prune();
    } catch {
      // If the event can't be written, it is only counted. The diagnostic file says how many events are missing.
      droppedEvents += 1;
    }
  };

  const enrichEvent = (event: DiagnosticEvent, enrich: (context: Fields) => Fields): DiagnosticEvent => {
    try {
      return normalized({ ...event, context: enrich(event.context) }, event.timestamp, sessionId) ?? event;
    } catch {
      // If `enrich` fails, the event is recorded without the additional fields.
      return event;
    }
  };
  const normalize = (input: unknown) => normalized(input, new Date(clock.now()).toISOString(), sessionId);

  return {
    sessionId,
    get droppedEvents() {
      return droppedEvents;
    },
    record: (input) => {
      const event = normalize(input);
      if (event) write(event);
    },
    recordRenderer: (record, enrich = (context) => context) => {
      const event = pageEvents.has(fieldsOf(record).event) ? normalize(record) : null;
      if (!event) return null;
      const whole = enrichEvent(event, enrich);
      write(whole);
      return whole;
    },
    events: () => {
      try {
        return prune().flatMap((name) => readEvents(path.join(folder, name)));
      } catch {
        // If the folder is missing or can't be read, there are no events.
        return [];
      }
    },
    cleanup: () => {
      try {
        if (existsSync(folder)) prune();
      } catch {
        droppedEvents += 1;
      }
    },
  };
};

const readEvents = (file: string): DiagnosticEvent[] =>
  readFileSync(file, 'utf8')
    .split('\n')
    .flatMap((line) => {
      try {
        const record = fieldsOf(JSON.parse(line || 'null'));
        const { timestamp, session_id } = record;
        if (typeof timestamp !== 'string' || !/^\d{4}-\d\d-\d\dT/.test(timestamp) || !fits(diagnosticIdShape, session_id))
          return [];
        return normalized(record, timestamp, session_id) ?? [];
      } catch {
        // If a full disk or a killed program has cut the line short, the line is skipped.
        return [];
      }
    });
