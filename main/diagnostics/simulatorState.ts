/** Holds the latest state of the simulator, which `main/simulator/simulatorLink.ts` writes. */
import type { DiagnosticEventName } from '../../rules/records/diagnosticEvents.ts';
import type { FlightData } from '../../rules/records/simulatorMessages.ts';

type SampleFields =
  | 'latitude'
  | 'longitude'
  | 'groundSpeed'
  | 'onGround'
  | 'isSlewActive'
  | 'atcType'
  | 'title'
  | 'atcModel'
  | 'liveryName'
  | 'liveryFolder';

export interface DepartureGroundSample extends Pick<FlightData, SampleFields> {
  /** When the main process got the sample, in milliseconds since the epoch. */
  readonly at: number;
}

export interface TelemetryAndConnectionState {
  /** The latest telemetry sample, or null while none arrives. */
  departureGroundSample: DepartureGroundSample | null;
  /** When the latest telemetry arrived, in milliseconds since the epoch. */
  diagnosticTelemetryAt: number | null;
  diagnosticConnectionState: DiagnosticEventName | 'UNKNOWN';
}

export const createTelemetryAndConnectionState = (): TelemetryAndConnectionState => ({
  departureGroundSample: null,
  diagnosticTelemetryAt: null,
  diagnosticConnectionState: 'UNKNOWN',
});
