/** Watches the clocks and the computer's sleep, and stamps what arrives from the simulator. */
import type { Desktop } from '../../../desktop/desktop.ts';
import type { TelemetryTrace } from '../../../rules/records/telemetry.ts';

export interface RuntimeDiagnostics {
  /** Gives the stamps to merge into a sample that has just arrived. */
  receive(sample: unknown): TelemetryTrace;
  /** Notes a trace that the backend sent with any message. */
  backend(trace: unknown): void;
  /** The returned function ends the watch; calling it again is harmless. */
  attachPower(source: Pick<Desktop, 'watchPower'>): () => void;
}

/** Notes nothing yet. */
export const createRuntimeDiagnostics = (): RuntimeDiagnostics => ({
  receive: () => ({}),
  backend: () => undefined,
  attachPower: (source) => source.watchPower(() => undefined),
});
