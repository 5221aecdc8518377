/** Collects the times at which the backend, the main process and the page received a sample, for the diagnostics of a flight. */
import { readTelemetryTrace } from '../../rules/flight/telemetryTrace.ts';
import type { ReceivedFlightData, TelemetryTrace } from '../../rules/records/simulatorMessages.ts';

export type TelemetryArrivalTimes = TelemetryTrace & {
  readonly renderer_received_at?: number;
  readonly renderer_monotonic_ms?: number;
};

export const rendererTelemetryEvidence = (sample: ReceivedFlightData | null): TelemetryArrivalTimes =>
  sample
    ? {
        ...readTelemetryTrace(sample),
        renderer_received_at: sample.receivedAt,
        renderer_monotonic_ms: sample.receivedMonotonicAt,
      }
    : {};
