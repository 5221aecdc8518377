/** The diagnostic services of one run, as every other part of the main process gets them. */
import path from 'node:path';
import { createAircraftAudit } from './aircraftAudit.ts';
import { createRecordConnectionDiagnostic } from './connectionDiagnostics.ts';
import { createLocalDiagnostics } from './localDiagnostics.ts';
import { createMissionDiagnosticHistory } from './missionDiagnosticHistory.ts';
import { createCaptureMissionDiagnosticState } from './missionDiagnosticState.ts';
import { createRuntimeDiagnostics } from './runtimeDiagnostics.ts';
import { createSimulatorState } from './simulatorState.ts';
import { createSyncFailureReporter } from './syncFailureReporter.ts';
import { createWlAudit } from './wlAudit.ts';

export type Diagnostics = ReturnType<typeof createDiagnostics>;

export const createDiagnostics = (userDataFolder: string) => {
  const folder = path.join(userDataFolder, 'diagnostics');
  const localDiagnostics = createLocalDiagnostics(folder);
  return {
    localDiagnostics,
    syncFailureReporter: createSyncFailureReporter(localDiagnostics),
    missionDiagnosticHistory: createMissionDiagnosticHistory(path.join(folder, 'mission-history.json')),
    captureMissionDiagnosticState: createCaptureMissionDiagnosticState(),
    recordConnectionDiagnostic: createRecordConnectionDiagnostic(),
    runtimeDiagnostics: createRuntimeDiagnostics(),
    simulatorState: createSimulatorState(),
    aircraftAudit: createAircraftAudit(),
    wlAudit: createWlAudit(),
  };
};
