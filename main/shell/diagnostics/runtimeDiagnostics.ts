/** Watches the clocks and the computer's sleep, and stamps what arrives from the simulator. */
import type { Desktop } from '../../../desktop/desktop.ts';
import { readTelemetryTrace } from '../../../rules/flight/telemetryTrace.ts';
import type { TelemetryTrace } from '../../../rules/records/telemetry.ts';
import { type Clock, systemClock } from '../../clock.ts';

export interface RuntimeDiagnostics {
  /** Gives the stamps to merge into a sample that has just arrived. */
  receive(sample: unknown): TelemetryTrace;
  /** Notes a trace that the backend sent with any message. */
  backend(trace: unknown): void;
  /** The returned function ends the watch; calling it again is harmless. */
  attachPower(source: Pick<Desktop, 'watchPower'>): () => void;
}

/** Stamps the samples, and notes nothing yet. */
export const createRuntimeDiagnostics = (clock: Clock = systemClock): RuntimeDiagnostics => ({
  receive: (sample) => ({
    ...readTelemetryTrace(sample),
    main_received_at: clock.now(),
    main_monotonic_ms: clock.monotonicNow(),
  }),
  backend: () => undefined,
  attachPower: (source) => source.watchPower(() => undefined),
});
