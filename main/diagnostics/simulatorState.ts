/** What was last heard of the simulator. The simulator link writes it. */
import type { DiagnosticEventName } from '../../rules/records/diagnosticEvents.ts';
import type { FlightData } from '../../rules/records/telemetry.ts';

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
  /** When the main process got it, in milliseconds since the epoch. */
  readonly at: number;
}

export interface SimulatorState {
  /** Null while no telemetry arrives. */
  departureGroundSample: DepartureGroundSample | null;
  /** When the latest telemetry arrived, in milliseconds since the epoch. */
  diagnosticTelemetryAt: number | null;
  diagnosticConnectionState: DiagnosticEventName | 'UNKNOWN';
}

export const createSimulatorState = (): SimulatorState => ({
  departureGroundSample: null,
  diagnosticTelemetryAt: null,
  diagnosticConnectionState: 'UNKNOWN',
});
