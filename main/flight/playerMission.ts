/** Clears the player's stored mission, and starts and ends check rides. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { flightStageOf } from '../../rules/flight/flightStage.ts';
import { auditDeltaChecks } from '../diagnostics/compareSaveWithExpectedChanges.ts';
import type { CrewChangeRunner } from '../save/channels/crewChangeRunner.ts';
import { endStoredCheckRide, storeCheckRideStatus } from '../save/checkRides.ts';
import { upsertAircraft } from '../save/gameState/fleet.ts';
import { clearStoredMission, readLocalActiveMission, readStoredMissionCrewState } from '../save/storedMission.ts';
import { applyRendererUserStatus } from '../save/writeRowsWithPermittedColumns.ts';
import type { SharedServices } from '../services/sharedServices.ts';

export interface PlayerMissionServices extends Pick<SharedServices, 'save' | 'requestContext' | 'diagnostics'> {
  readonly runCrewLocalWrite: CrewChangeRunner;
  /**
   * True once the player's flight is being settled because the game server will shut down. From then on, the flight must not
   * change.
   */
  readonly maintenanceWritesFrozen: () => boolean;
  /** Removes queued acceptances of check rides that are over. */
  readonly discardEndedCheckRideAcceptances: () => void;
}

type Cleared = Parameters<PageCallHandlers['gamestate:clear-active-mission']>;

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

  const clearActiveMission = (...[missionId, { career, aircraft } = {}]: Cleared): boolean => {
    const db = save.getGameStateDb();
    // A flight that has been paid can always be cleared, because a shutdown of the server doesn't settle it again.
    if (services.maintenanceWritesFrozen() && flightStageOf(readStoredMissionCrewState(db)) !== 'PAID') return false;
    const stored = readLocalActiveMission(db);
    // If the player has accepted another mission while this call had to wait, the new mission stays.
    if (missionId && stored && stored.id !== missionId) return true;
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
      if (stored && career) applyRendererUserStatus(db, career);
      if (stored && aircraft) upsertAircraft(db, aircraft);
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
    // The mission can be cleared although its crew is locked, because this is what releases the crew.
    'gamestate:clear-active-mission': (...cleared) => runCrewLocalWrite(() => clearActiveMission(...cleared)),
  } satisfies Partial<PageCallHandlers>;
};
