import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import {
  completeMission,
  deleteActiveMissionsOfPilot,
  deleteAllAiMissions,
  deleteMission,
  findActiveMissionId,
  insertMissionUnknownToServer,
  readActiveMissions,
  readCompletedMissions,
  writeMissionProgress,
} from '../save/aiMissionRows.ts';
import { readAircraftFlightsToday } from '../save/storedAutonomousFlights.ts';
import type { SharedServices } from '../services/sharedServices.ts';

type AiMissionServices = Pick<SharedServices, 'save' | 'diagnostics' | 'clock'>;

export const createSavedCrewMissionHandlers = ({ save, diagnostics, clock }: AiMissionServices) => {
  const { getGameStateDb } = save;
  const now = (): string => new Date(clock.serverNow()).toISOString();
  /**
   * Wraps a function that changes the stored missions. The diagnostics then record the missions before and after each call, even
   * if the call fails.
   */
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
      if (mission.id === undefined) return insertMissionUnknownToServer(getGameStateDb(), mission, now());
      writeMissionProgress(getGameStateDb(), mission);
      return mission.id;
    }),
    'ai:finalize-dispatch': traced(({ aircraft_own_id }, sessionId) =>
      findActiveMissionId(getGameStateDb(), aircraft_own_id, sessionId),
    ),
    'ai:complete': traced((result) => completeMission(getGameStateDb(), result, now())),
    'ai:delete': traced((id) => deleteMission(getGameStateDb(), id)),
    'ai:cancel-pilot': traced((pilotHiredId) => deleteActiveMissionsOfPilot(getGameStateDb(), pilotHiredId)),
    'ai:reset-all': traced(() => deleteAllAiMissions(getGameStateDb())),
  } satisfies Partial<PageCallHandlers>;
};
