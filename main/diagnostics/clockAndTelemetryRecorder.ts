/**
 * Records jumps of the system time, the computer's sleep, and how far telemetry gets on its way from the simulator to the page.
 */
import type { Desktop } from '../../desktop/desktop.ts';
import { readTelemetryTrace } from '../../rules/flight/telemetryTrace.ts';
import type { DiagnosticContext } from '../../rules/records/diagnosticEvents.ts';
import type { TelemetryTrace } from '../../rules/records/simulatorMessages.ts';
import type { Clock } from '../clock.ts';
import type { Fields } from '../readUntypedValues.ts';

type PowerOrClockEvent = 'CLOCK_DISCONTINUITY' | 'SYSTEM_SUSPEND' | 'SYSTEM_RESUME';

/**
 * Describes the latest telemetry samples, and when the computer last slept or its clock jumped. A field is missing until its
 * value is known. Times are in milliseconds, since the epoch or on the monotonic clock.
 */
interface RuntimeTraceSnapshot {
  readonly main_latest_backend_stream_id?: string;
  readonly main_latest_backend_seq?: number;
  readonly main_latest_received_at?: number;
  readonly main_latest_monotonic_ms?: number;
  readonly backend_latest_stream_id?: string;
  readonly backend_latest_seq?: number;
  readonly backend_latest_received_at?: number;
  readonly backend_latest_monotonic_ms?: number;
  readonly power_last_suspend_at?: number;
  readonly power_last_resume_at?: number;
  readonly clock_last_discontinuity_at?: number;
}

interface RuntimeDiagnostics {
  /** Reads the system time and the monotonic clock. Records a jump if the two have moved differently since the last call. */
  observeClock(): { readonly wall: number; readonly mono: number };
  /** To be called with each telemetry sample that arrives. Returns the time stamps to add to it. */
  receive(sample: unknown): TelemetryTrace;
  /**
   * Stores which telemetry sample is the backend's latest. To be called with the `trace` of each health report from the backend.
   */
  backend(trace: unknown): void;
  /** Adds the sequence numbers and times of the latest telemetry samples to the context of an event from the page. */
  enrich(context: Fields): Fields;
  snapshot(): RuntimeTraceSnapshot;
  /**
   * Records when the computer goes to sleep and wakes up. Returns the function that stops the recording and can safely be called
   * twice.
   */
  attachPower(source: Pick<Desktop, 'watchPower'>): () => void;
}

const JUMP_MS = 5000;

/** `record` writes an event to the diagnostic log. Errors that it throws are ignored. */
export const createRuntimeDiagnostics = (
  record: (event: PowerOrClockEvent, context: DiagnosticContext<PowerOrClockEvent>) => void,
  clock: Pick<Clock, 'now' | 'monotonicNow'>,
): RuntimeDiagnostics => {
  const readClocks = () => ({ wall: clock.now(), mono: clock.monotonicNow() });
  let previous = readClocks();
  let main: TelemetryTrace = {};
  let backend: TelemetryTrace = {};
  let moments: Pick<RuntimeTraceSnapshot, 'power_last_suspend_at' | 'power_last_resume_at' | 'clock_last_discontinuity_at'> = {};

  const emit: typeof record = (event, context) => {
    try {
      record(event, context);
    } catch {
      // If the event can't be recorded, the flight must still go on.
    }
  };
  const observedAt = ({ wall, mono }: typeof previous) => ({ trace_observed_at: wall, trace_observed_monotonic_ms: mono });

  const observeClock = () => {
    const now = readClocks();
    const [wall_delta_ms, monotonic_delta_ms] = [now.wall - previous.wall, now.mono - previous.mono];
    const clock_delta_ms = wall_delta_ms - monotonic_delta_ms;
    const before = { previous_wall_at: previous.wall, previous_monotonic_ms: previous.mono };
    previous = now;
    if (Math.abs(clock_delta_ms) >= JUMP_MS) {
      moments = { ...moments, clock_last_discontinuity_at: now.wall };
      const deltas = { wall_delta_ms, monotonic_delta_ms, clock_delta_ms };
      emit('CLOCK_DISCONTINUITY', { ...before, ...deltas, ...observedAt(now) });
    }
    return now;
  };

  const noteBackend = (trace: TelemetryTrace): void => {
    const { backend_stream_id: stream, backend_seq: seq } = trace;
    if (stream === undefined) return;
    const isNewer = seq !== undefined && (backend.backend_seq === undefined || seq >= backend.backend_seq);
    if (stream !== backend.backend_stream_id || isNewer) backend = trace;
  };

  const snapshot = (): RuntimeTraceSnapshot =>
    withoutAbsent({
      main_latest_backend_stream_id: main.backend_stream_id,
      main_latest_backend_seq: main.backend_seq,
      main_latest_received_at: main.main_received_at,
      main_latest_monotonic_ms: main.main_monotonic_ms,
      backend_latest_stream_id: backend.backend_stream_id,
      backend_latest_seq: backend.backend_seq,
      backend_latest_received_at: backend.backend_received_at,
      backend_latest_monotonic_ms: backend.backend_monotonic_ms,
      ...moments,
    });

  const judgePipeline = ({ backend_stream_id: stream, backend_seq: seq }: Fields): string => {
    const { backend_stream_id: mainStream, backend_seq: mainSeq } = main;
    if (typeof stream !== 'string' || typeof seq !== 'number' || mainStream === undefined || mainSeq === undefined) {
      return 'MISSING_TRACE';
    }
    if (stream !== mainStream) return 'STREAM_CHANGED';
    if (mainSeq !== seq) return mainSeq > seq ? 'RENDERER_BEHIND_MAIN' : 'OUT_OF_ORDER_EVIDENCE';
    const isBehind = backend.backend_stream_id === mainStream && (backend.backend_seq ?? 0) > mainSeq;
    return isBehind ? 'MAIN_BEHIND_BACKEND' : 'NO_NEW_MAIN_DATA';
  };

  return {
    observeClock,
    snapshot,
    receive: (sample) => {
      const { wall, mono } = observeClock();
      main = { ...readTelemetryTrace(sample), main_received_at: wall, main_monotonic_ms: mono };
      noteBackend(main);
      return main;
    },
    backend: (trace) => noteBackend(readTelemetryTrace(trace)),
    enrich: (context) => {
      const now = observeClock();
      return { ...context, ...snapshot(), pipeline_status: judgePipeline(context), ...observedAt(now) };
    },
    attachPower: (source) => {
      let isWatching = true;
      const stop = source.watchPower((event) => {
        if (!isWatching) return;
        const now = observeClock();
        moments = { ...moments, [event === 'suspend' ? 'power_last_suspend_at' : 'power_last_resume_at']: now.wall };
        emit(event === 'suspend' ? 'SYSTEM_SUSPEND' : 'SYSTEM_RESUME', { ...snapshot(), ...observedAt(now) });
      });
      return () => {
        if (isWatching) stop();
        isWatching = false;
      };
    },
  };
};

const withoutAbsent = (fields: { readonly [Key in keyof RuntimeTraceSnapshot]: RuntimeTraceSnapshot[Key] | undefined }) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as RuntimeTraceSnapshot;
