/** Captures the current state of all missions for the diagnostic file and the mission history. */
import type { Database } from 'better-sqlite3';
import { numberOrTextAsText } from '../readUntypedValues.ts';
import { readStoredMissionCrewState } from '../save/storedMission.ts';
import { MAX_RECORDED_ACTIVE_MISSIONS, type MissionDiagnosticHistory } from './missionDiagnosticHistory.ts';
import { diagnosticMissionState, type MissionDiagnosticState } from './missionStateFields.ts';
import type { TelemetryAndConnectionState } from './simulatorState.ts';

interface MissionDiagnosticSnapshot {
  readonly player: MissionDiagnosticState | null;
  readonly ai: readonly MissionDiagnosticState[];
  readonly errors: readonly ('SAVE_NOT_OPEN' | 'PLAYER_SNAPSHOT_FAILED' | 'AI_SNAPSHOT_FAILED')[];
}

/** Returns the state of the missions, and records it in the mission history. Hired crews are left out if `includeAi` is false. */
export type CaptureMissionDiagnosticState = (includeAi?: boolean) => MissionDiagnosticSnapshot;

export interface MissionStateServices {
  /** Returns null while the save is closed. It is never opened for diagnostics. */
  readonly openGameState: () => Database | null;
  readonly currentAccountScope: () => string | null;
  readonly history: MissionDiagnosticHistory;
  readonly simulatorState: Pick<TelemetryAndConnectionState, 'diagnosticTelemetryAt'>;
}

const without = (state: MissionDiagnosticState, ...keys: readonly string[]): MissionDiagnosticState =>
  Object.fromEntries(Object.entries(state).filter(([key]) => !keys.includes(key)));

const readAiMissions = (db: Database): MissionDiagnosticState[] => {
  const columns = `id, server_session_id, aircraft_own_id, aircraft_id, pilot_hired_id, copilot_hired_id, from_icao, to_icao,
    mission_type, status, started_at, completed_at, elapsed_sec, total_sec, reward, load_factor`;
  return db
    .prepare(
      `SELECT ${columns} FROM ai_missions WHERE status = 'ACTIVE'
       UNION ALL
       SELECT * FROM (SELECT * FROM (SELECT ${columns} FROM ai_missions WHERE status IS NOT 'ACTIVE'
         ORDER BY COALESCE(completed_at, started_at) DESC LIMIT 10) ORDER BY COALESCE(completed_at, started_at))`,
    )
    .all()
    .map(diagnosticMissionState);
};

export const createMissionStateCapture = (services: MissionStateServices): CaptureMissionDiagnosticState => {
  const { openGameState, currentAccountScope, history, simulatorState } = services;

  const capturePlayer = (db: Database, account: string | null): MissionDiagnosticState | null => {
    const { mission, phase, progress } = readStoredMissionCrewState(db);
    if (!mission) return null;
    const last_conn_at = progress?.rewardTiming?.lastConnAt;
    const telemetry_received_at = simulatorState.diagnosticTelemetryAt;
    const state = diagnosticMissionState({ ...mission, phase, last_conn_at, telemetry_received_at });
    // These two fields change all the time, so the history doesn't get them. Otherwise each capture would add an event.
    const lasting = without(state, 'last_conn_at', 'telemetry_received_at');
    history.record(account, 'PLAYER', numberOrTextAsText(state.id) || 'active', 'STATE', lasting);
    return state;
  };

  const captureAi = (db: Database, account: string | null): readonly MissionDiagnosticState[] => {
    const missions = readAiMissions(db);
    const idOf = (mission: MissionDiagnosticState) =>
      numberOrTextAsText(mission.server_session_id) || numberOrTextAsText(mission.id);
    const active = missions.filter(({ status }) => status === 'ACTIVE');
    // The history has room for `MAX_RECORDED_ACTIVE_MISSIONS` missions. If more were recorded, each capture would remove some and
    // add them again.
    const unheld = new Set(active.slice(0, -MAX_RECORDED_ACTIVE_MISSIONS));
    history.inOneWrite(() => {
      for (const mission of missions) {
        if (unheld.has(mission)) continue;
        history.record(account, 'AI', idOf(mission), 'STATE', without(mission, 'elapsed_sec', 'total_sec'));
      }
      history.closeMissing(account, 'AI', missions.map(idOf));
    });
    return missions;
  };

  return (includeAi = true) => {
    const errors: MissionDiagnosticSnapshot['errors'][number][] = [];
    const attempt = <Found>(capture: () => Found, nothing: Found, failure: (typeof errors)[number]): Found => {
      try {
        return capture();
      } catch {
        errors.push(failure);
        return nothing;
      }
    };
    const db = openGameState();
    if (!db) return { player: null, ai: [], errors: ['SAVE_NOT_OPEN'] };
    const account = currentAccountScope();
    const player = attempt(() => capturePlayer(db, account), null, 'PLAYER_SNAPSHOT_FAILED');
    const ai = includeAi ? attempt(() => captureAi(db, account), [], 'AI_SNAPSHOT_FAILED') : [];
    return { player, ai, errors };
  };
};
