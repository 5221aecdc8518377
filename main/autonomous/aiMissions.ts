import type { Handlers } from '../../bridge/objects.ts';
import type { GameClock } from '../clock.ts';
import type { Diagnostics } from '../diagnostics/diagnostics.ts';
import { readAircraftFlightsToday } from '../save/flightHistory.ts';
import {
  completeMission,
  deleteActiveMissionsOf,
  deleteAllMissions,
  deleteMission,
  findActiveMissionId,
  insertLocalMission,
  readActiveMissions,
  readCompletedMissions,
  writeMissionProgress,
} from '../save/missionRows.ts';
import type { SaveStore } from '../save/saveStore.ts';

export interface AiMissionServices {
  readonly save: Pick<SaveStore, 'getGameStateDb'>;
  readonly diagnostics: Pick<Diagnostics, 'captureMissionDiagnosticState'>;
  readonly clock: Pick<GameClock, 'serverNow'>;
}

export const createAiMissionHandlers = ({ save, diagnostics, clock }: AiMissionServices) => {
  const { getGameStateDb } = save;
  const now = (): string => new Date(clock.serverNow()).toISOString();
  /** The history of the missions sees their rows before and after, also when the change fails. */
  const traced =
    <Args extends unknown[], Answer>(change: (...args: Args) => Answer) =>
    (...args: Args): Answer => {
      diagnostics.captureMissionDiagnosticState();
      try {
        return change(...args);
      } finally {
        diagnostics.captureMissionDiagnosticState();
      }
    };

  return {
    'ai:get-flight-history': (aircraftId) => readAircraftFlightsToday(getGameStateDb(), aircraftId, clock.serverNow()),
    'ai:get-active': () => readActiveMissions(getGameStateDb()),
    'ai:get-done': () => readCompletedMissions(getGameStateDb()),
    'ai:upsert': traced((mission) => {
      if (mission.id === undefined) return insertLocalMission(getGameStateDb(), mission, now());
      writeMissionProgress(getGameStateDb(), mission);
      return mission.id;
    }),
    'ai:finalize-dispatch': traced(({ aircraft_own_id }, sessionId) =>
      findActiveMissionId(getGameStateDb(), aircraft_own_id, sessionId),
    ),
    'ai:complete': traced((result) => completeMission(getGameStateDb(), result, now())),
    'ai:delete': traced((id) => deleteMission(getGameStateDb(), id)),
    'ai:cancel-pilot': traced((pilotHiredId) => deleteActiveMissionsOf(getGameStateDb(), pilotHiredId)),
    'ai:reset-all': traced(() => deleteAllMissions(getGameStateDb())),
  } satisfies Partial<Handlers>;
};
