/** The end of the player's stored mission, and his check rides. */
import type { Handlers } from '../../bridge/objects.ts';
import { flightStageOf } from '../../rules/flight/flightStage.ts';
import type { ColumnValues } from '../../rules/records/columns.ts';
import { auditDeltaChecks } from '../diagnostics/auditChecks.ts';
import type { Ground } from '../ground/ground.ts';
import type { RunCrewLocalWrite } from '../save/channels/crewWrite.ts';
import { endStoredCheckRide, storeCheckRideStatus } from '../save/checkRides.ts';
import { applyRendererUserStatus } from '../save/columnAuthority.ts';
import { upsertAircraft } from '../save/gameState/fleet.ts';
import { clearStoredMission, readStoredMissionCrewState } from '../save/storedMission.ts';

export interface PlayerMissionServices extends Pick<Ground, 'save' | 'requestContext' | 'diagnostics'> {
  readonly runCrewLocalWrite: RunCrewLocalWrite;
  /** While the game server settles the account before a shutdown, its flight stays as it is. */
  readonly maintenanceWritesFrozen: () => boolean;
  /** Queued acceptances of check rides that are over. */
  readonly discardEndedCheckRideAcceptances: () => void;
}

/** As the page gives them: what it may not write is left out. */
interface FlownFigures {
  readonly career?: ColumnValues;
  readonly aircraft?: ColumnValues;
}

export const createPlayerMissionHandlers = (services: PlayerMissionServices) => {
  const { save, requestContext, runCrewLocalWrite, diagnostics } = services;
  const { captureMissionDiagnosticState, missionDiagnosticHistory, wlAudit } = diagnostics;

  const endLocalCheckRide = (offerToken: unknown): Promise<boolean> =>
    runCrewLocalWrite(() => {
      if (typeof offerToken !== 'string' || !offerToken) return false;
      const hasEnded = endStoredCheckRide(save.getGameStateDb(), offerToken);
      if (hasEnded) services.discardEndedCheckRideAcceptances();
      return hasEnded;
    });

  const clearActiveMission = (missionId?: string, figures: FlownFigures = {}): boolean => {
    const db = save.getGameStateDb();
    const stored = readStoredMissionCrewState(db);
    // What is paid the shutdown doesn't settle any more.
    if (services.maintenanceWritesFrozen() && flightStageOf(stored) !== 'PAID') return false;
    // Its turn may come late: by then the player can have accepted another one.
    if (missionId && stored.mission && stored.mission.id !== missionId) return true;
    const { player } = captureMissionDiagnosticState(false);
    if (player) {
      missionDiagnosticHistory.record(
        requestContext.current().accountId,
        'PLAYER',
        String(player.id ?? 'active'),
        'CLEARED',
        player,
      );
    }
    const before = wlAudit.auditSnapshot();
    const clear = db.transaction(() => {
      if (stored.mission && figures.career) applyRendererUserStatus(db, figures.career);
      if (stored.mission && figures.aircraft) upsertAircraft(db, figures.aircraft);
      clearStoredMission(db);
    });
    clear.immediate();
    const after = wlAudit.auditSnapshot();
    wlAudit.recordAuditEvent(
      'MISSION_CANCEL_OR_CLEAR',
      before,
      { action: 'clear-active-mission' },
      after,
      auditDeltaChecks(before, after, { activePhase: 'IDLE' }),
    );
    return true;
  };

  return {
    'gamestate:start-check-ride': (status) => {
      storeCheckRideStatus(save.getGameStateDb(), status);
      return true;
    },
    'gamestate:complete-check-ride': endLocalCheckRide,
    'gamestate:fail-check-ride': endLocalCheckRide,
    // Not held up by the crew lock: this is what releases the crew.
    'gamestate:clear-active-mission': (missionId, figures) => runCrewLocalWrite(() => clearActiveMission(missionId, figures)),
  } satisfies Partial<Handlers>;
};
