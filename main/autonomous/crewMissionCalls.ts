/** Answers the page's calls about the missions of hired crews, such as the search for a mission or its cancellation. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import { localAircraftMaintenanceOverdue } from '../mirror/maintenanceOverdue.ts';
import type { Mirror } from '../mirror/mirror.ts';
import { readAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { applyAiSearchCommand } from './missionSearchCommands.ts';

interface CrewMissionCallServices
  extends Pick<Mirror, 'hasPendingAiSearchMutation' | 'publishMovementProjection' | 'raiseMovementCommitVersion'>,
    Pick<AuthorityState, 'authorityStatus'>,
    Pick<SharedServices, 'save' | 'reference' | 'clock'> {
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
  readonly hasProjectionFailure: () => boolean;
}

export const createCrewMissionCallHandlers = (services: CrewMissionCallServices) => {
  const { save, reference, v1Caller, clock } = services;

  return {
    'v1:ai-search': (id, command) => {
      const isReady = services.authorityStatus().phase === 'READY' && services.ownership.ownsCanonicalSave();
      if (!isReady) return { ok: false, plan: null, code: 'AUTHORITY_NOT_READY' };
      const db = save.getGameStateDb();
      const before = readAiSearch(db, id);
      if (command.action === 'cancel' && services.hasProjectionFailure()) {
        return { ok: false, plan: before, code: 'LOCAL_PROJECTION_PENDING' };
      }
      const answer = applyAiSearchCommand(db, id, command, {
        pending: services.hasPendingAiSearchMutation,
        maintenanceOverdue: (aircraft) => localAircraftMaintenanceOverdue(db, reference, aircraft),
        airportType: (icao) => reference.airports.getByIcao(icao)?.type ?? null,
        now: clock.now(),
      });
      const after = readAiSearch(db, id);
      if (before?.id !== after?.id || before?.phase !== after?.phase) {
        services.raiseMovementCommitVersion();
        services.publishMovementProjection();
      }
      return answer;
    },

    'v1:ai-list': () => v1Caller.get('aiMissionList'),
    'v1:ai-cancel': (session_id) => v1Caller.mutate('aiMissionCancel', { session_id }, `ai-cancel:${session_id}`),
    'v1:ai-return-hub': (session_id, to_icao, claimed_elapsed_sec) =>
      v1Caller.mutate(
        'aiMissionReturnHub',
        { session_id, to_icao, claimed_elapsed_sec },
        `ai-return-hub:${session_id}:${to_icao}`,
      ),
    'v1:ai-link-session': (id, sessionId) => {
      try {
        save.getGameStateDb().prepare('UPDATE ai_missions SET server_session_id = ? WHERE id = ?').run(sessionId, id);
      } catch (error) {
        // If the id that the server has given the mission can't be stored, `runAiReconcile` later finds the mission by its
        // aircraft.
        console.error('[ai:link-session]', error);
      }
      return true;
    },
  } satisfies Partial<PageCallHandlers>;
};
