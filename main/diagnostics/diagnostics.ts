/** Creates the diagnostic services, which all parts of the main process share. */
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import type { Clock } from '../clock.ts';
import { createRuntimeDiagnostics } from './clockAndTelemetryRecorder.ts';
import { createFleetAuditLog } from './fleetAuditLog.ts';
import { createLocalDiagnostics } from './localDiagnostics.ts';
import { createMissionDiagnosticHistory } from './missionDiagnosticHistory.ts';
import { createMissionStateCapture } from './missionStateCapture.ts';
import { setUpTimingLog } from './operationTimestampsAndDurations.ts';
import { createWlAudit } from './saveChangeAuditLog.ts';
import { createSimulatorConnectionRecorder } from './simulatorConnectionRecorder.ts';
import { createTelemetryAndConnectionState } from './simulatorState.ts';
import { createSyncFailureReporter } from './syncFailureReporter.ts';

/**
 * Derived from what the factory returns, so a service added to the returned object appears in this
 * type by itself.
 */
export type Diagnostics = ReturnType<typeof createDiagnostics>;

interface DiagnosticServices {
  /**
   * Parent of the `diagnostics` and `aircraft-audit` folders, whose paths are the same whether or
   * not the game is packaged.
   */
  readonly userData: string;
  /** The application's folder, where developers find their logs. */
  readonly application: string;
  /**
   * When true, both the timing log and `wlAudit` are created switched off, since each receives the
   * negated value.
   */
  readonly packaged: boolean;
  /** Returns null while the save is closed. */
  readonly openGameState: () => Database | null;
  /** Opens the save if it is closed. */
  readonly getGameStateDb: () => Database;
  /**
   * Not named in the function below: it reaches the connection recorder and the mission capture
   * through the spread of `services`.
   */
  readonly currentAccountScope: () => string | null;
  readonly clock: Clock;
}

export const createDiagnostics = (services: DiagnosticServices) => {
  const { userData, application, packaged, openGameState, clock } = services;
  setUpTimingLog(!packaged, application);
  const folder = path.join(userData, 'diagnostics');
  const localDiagnostics = createLocalDiagnostics(folder, clock);
  const missionDiagnosticHistory = createMissionDiagnosticHistory(path.join(folder, 'mission-history.json'), clock);
  // Must be created once. The recorder, the mission capture and the callers of the returned object
  // all hold this instance, and a second one would split the state between them.
  const simulatorState = createTelemetryAndConnectionState();
  // The three added fields come after the spread, so they would win over fields of the same name
  // in `services`.
  const missions = { ...services, history: missionDiagnosticHistory, simulatorState, localDiagnostics };
  // Built before the return because it is used twice: callers get it directly, and
  // `runtimeDiagnostics` reports through the same recorder.
  const recordConnectionDiagnostic = createSimulatorConnectionRecorder(missions);
  return {
    localDiagnostics,
    syncFailureReporter: createSyncFailureReporter(localDiagnostics, clock),
    missionDiagnosticHistory,
    captureMissionDiagnosticState: createMissionStateCapture(missions),
    recordConnectionDiagnostic,
    runtimeDiagnostics: createRuntimeDiagnostics(recordConnectionDiagnostic, clock),
    simulatorState,
    aircraftAudit: createFleetAuditLog({ directory: path.join(userData, 'aircraft-audit'), openGameState, clock }),
    wlAudit: createWlAudit({ enabled: !packaged, root: application, getGameStateDb: services.getGameStateDb, clock }),
  };
};
