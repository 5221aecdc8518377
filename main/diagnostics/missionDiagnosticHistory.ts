/** Records in a file what happens to the player's flight and the hired crews' missions, for the account that plays now. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { DiagnosticEventName } from '../../rules/records/diagnosticEvents.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import type { Clock } from '../clock.ts';
import { fieldsOf, isNumber, textOrEmpty } from '../readUntypedValues.ts';
import { diagnosticMissionState, type MissionDiagnosticState, type MissionStateFields } from './missionStateFields.ts';

type MissionKind = 'PLAYER' | 'AI';

type MissionEventName = DiagnosticEventName | 'STATE' | 'CLEARED' | 'REMOVED_FROM_PROJECTION' | 'SERVER_RESULT';

interface MissionEvent {
  /** ISO time. */
  readonly at: string;
  readonly event: string;
  readonly state: MissionDiagnosticState;
}

interface MissionEntry {
  readonly kind: MissionKind;
  readonly id: string;
  /** ISO time of the latest event. */
  readonly updated_at: string;
  /** Whether the mission has ended. */
  readonly terminal: boolean;
  readonly omitted_events: number;
  /** The last recorded value of each field. */
  readonly state: MissionDiagnosticState;
  /** The oldest first. */
  readonly events: readonly MissionEvent[];
}

export type MissionHistoryExport = ReturnType<MissionDiagnosticHistory['export']>;

export interface MissionDiagnosticHistory {
  /** Adds an event to the mission's history. Does nothing if `account` is null. Never throws. */
  record(account: string | null, kind: MissionKind, id: string, event: MissionEventName, state: MissionStateFields): void;
  /** Marks the unfinished missions that aren't in `ids` as ended. */
  closeMissing(account: string | null, kind: MissionKind, ids: readonly string[]): void;
  /** Runs `work`, and writes the file only once for everything that `work` records. */
  inOneWrite(work: () => void): void;
  export(account: string | null): {
    readonly collection_started_with: 'mission-history-v1';
    readonly per_kind_limit: number;
    readonly event_limit_per_mission: number;
    readonly read_or_write_errors: number;
    readonly omitted_active_history: number;
    readonly current_state_is_local_projection: true;
    readonly previous_unrecorded_events_available: false;
    readonly oldest_included_event_at: string | null;
    readonly entries: readonly MissionEntry[];
  };
}

const MAX_BYTES = 5 * 1024 * 1024;
/** How many unfinished missions of each kind the history keeps at most. */
export const MAX_RECORDED_ACTIVE_MISSIONS = 128;
const MAX_ENDED = 10;
const MAX_EVENTS = 64;
const kinds: readonly MissionKind[] = ['PLAYER', 'AI'];

const endings: ReadonlySet<string> = new Set([
  'MISSION_FAILURE_NOTICE',
  'MISSION_FAILURE_ACKNOWLEDGED',
  'DIRECT_FLIGHT_FAILED',
  'DIRECT_FLIGHT_COMPLETED',
  'CLEARED',
  'REMOVED_FROM_PROJECTION',
]);
const endsMission = (event: string, { phase, status }: MissionDiagnosticState): boolean =>
  endings.has(event) || phase === 'COMPLETED' || (typeof status === 'string' && status !== 'ACTIVE');

const endedAt = ({ state, updated_at }: MissionEntry): number =>
  parseServerTimeMs(textOrEmpty(state.completed_at)) || Date.parse(updated_at);

/** Removes the second-oldest event. The first one stays, because it shows how the mission began. */
const withoutSecondEvent = (entry: MissionEntry): MissionEntry => ({
  ...entry,
  events: entry.events.toSpliced(1, 1),
  omitted_events: entry.omitted_events + 1,
});

/** Returns the latest missions of each kind, and how many unfinished ones were left out. */
const trim = (entries: readonly MissionEntry[]): { readonly kept: readonly MissionEntry[]; readonly omitted: number } => {
  const groups = kinds.map((kind) => {
    const own = entries
      .filter((entry) => entry.kind === kind)
      .sort((a, b) => Date.parse(b.updated_at) - Date.parse(a.updated_at));
    return { active: own.filter(({ terminal }) => !terminal), ended: own.filter(({ terminal }) => terminal) };
  });
  return {
    kept: groups.flatMap(({ active, ended }) => [...active.slice(0, MAX_RECORDED_ACTIVE_MISSIONS), ...ended.slice(0, MAX_ENDED)]),
    omitted: groups.reduce((sum, { active }) => sum + Math.max(0, active.length - MAX_RECORDED_ACTIVE_MISSIONS), 0),
  };
};

export const createMissionDiagnosticHistory = (file: string, clock: Pick<Clock, 'now'>): MissionDiagnosticHistory => {
  let scope: string | null = null;
  let entries: readonly MissionEntry[] = [];
  let errors = 0;
  let omittedActive = 0;
  let isChanged = false;
  let isCollecting = false;

  const attempt = (work: () => void): void => {
    try {
      work();
    } catch {
      // If the history can't be read or written, the error is only counted. The diagnostic file contains the number of errors.
      errors += 1;
    }
  };

  const selectAccount = (account: string): void => {
    const selected = createHash('sha256').update(account).digest('hex');
    if (selected === scope) return;
    scope = selected;
    entries = [];
    errors = 0;
    omittedActive = 0;
    isChanged = false;
    attempt(() => {
      if (!existsSync(file)) return;
      if (statSync(file).size > MAX_BYTES) throw new Error('HISTORY_TOO_LARGE');
      const stored = fieldsOf(JSON.parse(readFileSync(file, 'utf8')));
      if (stored.scope !== selected) return;
      errors += Number.isSafeInteger(stored.errors) ? Number(stored.errors) : 0;
      omittedActive = Number.isSafeInteger(stored.omittedActive) ? Number(stored.omittedActive) : 0;
      entries = readEntries(stored.entries);
    });
  };

  const write = (): void => {
    if (!isChanged || isCollecting) return;
    const serialise = () => JSON.stringify({ scope, entries, errors, omittedActive });
    let text = serialise();
    while (Buffer.byteLength(text) > MAX_BYTES) {
      const longest = entries.reduce((one, other) => (other.events.length > one.events.length ? other : one));
      if (longest.events.length <= 2) throw new Error('HISTORY_TOO_LARGE');
      entries = entries.map((entry) => (entry === longest ? withoutSecondEvent(entry) : entry));
      text = serialise();
    }
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(`${file}.tmp`, text);
    renameSync(`${file}.tmp`, file);
    isChanged = false;
  };

  /** Finds a mission's entry, even one that was recorded before the mission had an id on the server. */
  const findEntry = (kind: MissionKind, id: string, { id: rowId, server_session_id }: MissionDiagnosticState) =>
    entries.find((entry) => entry.kind === kind && entry.id === id) ??
    (kind === 'AI' && server_session_id && rowId
      ? entries.find((one) => one.kind === kind && !one.terminal && one.state.id === rowId && !one.state.server_session_id)
      : undefined);

  /**
   * Whether the history has dropped this finished mission to make room for later ones. The mission can still be in the save, so
   * without this check it would be added again each time the save is read.
   */
  const isForgotten = (entry: MissionEntry): boolean => {
    const ended = entries.filter(({ kind, terminal }) => kind === entry.kind && terminal);
    return entry.terminal && ended.length >= MAX_ENDED && ended.every((one) => endedAt(one) >= endedAt(entry));
  };

  const add = (kind: MissionKind, id: string, event: string, state: MissionDiagnosticState): void => {
    const known = findEntry(kind, id, state);
    const tellsNothing = event === 'STATE' && Object.entries(state).every(([key, value]) => known?.state[key] === value);
    if (known && tellsNothing) return;
    const at = new Date(clock.now()).toISOString();
    const entry = {
      kind,
      id,
      updated_at: at,
      terminal: known?.terminal === true || endsMission(event, state),
      omitted_events: known?.omitted_events ?? 0,
      state: { ...known?.state, ...state },
      events: [...(known?.events ?? []), { at, event: event.slice(0, 80), state }],
    };
    if (!known && event === 'STATE' && isForgotten(entry)) return;
    const bounded = entry.events.length > MAX_EVENTS ? withoutSecondEvent(entry) : entry;
    const { kept, omitted } = trim([bounded, ...entries.filter((one) => one !== known)]);
    entries = kept;
    omittedActive += omitted;
    isChanged = true;
  };

  const record: MissionDiagnosticHistory['record'] = (account, kind, id, event, raw) => {
    if (!account || !id) return;
    attempt(() => {
      selectAccount(account);
      add(kind, id.slice(0, 160), event, diagnosticMissionState(raw));
      write();
    });
  };

  return {
    record,
    closeMissing: (account, kind, ids) => {
      if (!account) return;
      selectAccount(account);
      const gone = entries.filter((entry) => entry.kind === kind && !entry.terminal && !ids.includes(entry.id));
      for (const { id, state } of gone) record(account, kind, id, 'REMOVED_FROM_PROJECTION', state);
    },
    inOneWrite: (work) => {
      isCollecting = true;
      try {
        work();
      } finally {
        isCollecting = false;
        attempt(write);
      }
    },
    export: (account) => {
      if (account) selectAccount(account);
      const told = account ? entries : [];
      const times = told.flatMap(({ events }) => events.map(({ at }) => at)).sort();
      return {
        collection_started_with: 'mission-history-v1',
        per_kind_limit: MAX_ENDED,
        event_limit_per_mission: MAX_EVENTS,
        read_or_write_errors: errors,
        omitted_active_history: omittedActive,
        current_state_is_local_projection: true,
        previous_unrecorded_events_available: false,
        oldest_included_event_at: times[0] ?? null,
        entries: told,
      };
    },
  };
};

const readEntries = (stored: unknown): MissionEntry[] => {
  if (!Array.isArray(stored)) return [];
  return stored.slice(-kinds.length * (MAX_RECORDED_ACTIVE_MISSIONS + MAX_ENDED)).flatMap((value) => {
    const { kind, id, updated_at, terminal, omitted_events, state, events } = fieldsOf(value);
    const known = kinds.find((one) => one === kind);
    if (!known || typeof id !== 'string' || !Array.isArray(events)) return [];
    return {
      kind: known,
      id: id.slice(0, 160),
      updated_at: textOrEmpty(updated_at).slice(0, 40),
      terminal: terminal === true,
      omitted_events: isNumber(omitted_events) ? omitted_events : 0,
      state: diagnosticMissionState(state),
      events: events.slice(-MAX_EVENTS).map((one) => {
        const { at, event, state: told } = fieldsOf(one);
        return { at: textOrEmpty(at).slice(0, 40), event: textOrEmpty(event).slice(0, 80), state: diagnosticMissionState(told) };
      }),
    };
  });
};
