/** What was last heard of the simulator. The simulator link writes it. */
import type { DiagnosticEventName } from './localDiagnostics.ts';

export interface DepartureGroundSample {
  readonly latitude: number;
  readonly longitude: number;
  readonly groundSpeed: number;
  readonly onGround: boolean;
  readonly isSlewActive: boolean;
  /** When the main process got it, in milliseconds since the epoch. */
  readonly at: number;
  readonly atcType: string;
  readonly title: string;
  readonly atcModel: string;
  readonly liveryName: string;
  readonly liveryFolder: string;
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
