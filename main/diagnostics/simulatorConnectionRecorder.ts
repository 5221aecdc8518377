/** Records each event of the connection with the simulator in the diagnostic log, and in the history of the active mission. */
import type { DiagnosticContext, DiagnosticEventName, OnlyAllowedFields } from '../../rules/records/diagnosticEvents.ts';
import type { Clock } from '../clock.ts';
import { numberOrTextAsText } from '../readUntypedValues.ts';
import { readLocalActiveMission } from '../save/storedMission.ts';
import type { LocalDiagnostics } from './localDiagnostics.ts';
import type { MissionStateServices } from './missionStateCapture.ts';

/** Records the event. Never throws. */
type RecordConnectionDiagnostic = <Event extends DiagnosticEventName, Context extends DiagnosticContext<Event>>(
  event: Event,
  context?: OnlyAllowedFields<DiagnosticContext<Event>, Context>,
) => void;

interface ConnectionDiagnosticServices extends MissionStateServices {
  readonly localDiagnostics: Pick<LocalDiagnostics, 'record'>;
  readonly clock: Pick<Clock, 'now'>;
}

export const createSimulatorConnectionRecorder =
  (services: ConnectionDiagnosticServices): RecordConnectionDiagnostic =>
  (event, context) => {
    services.localDiagnostics.record({ event, context });
    try {
      const db = services.openGameState();
      const mission = db && readLocalActiveMission(db);
      if (!mission) return;
      const telemetry_received_at = services.simulatorState.diagnosticTelemetryAt;
      const state = { ...context, observed_at: services.clock.now(), telemetry_received_at };
      services.history.record(services.currentAccountScope(), 'PLAYER', numberOrTextAsText(mission.id), event, state);
    } catch {
      // If the save can't be read, the mission's history lacks the event, but the connection isn't disturbed.
    }
  };
