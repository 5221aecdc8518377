/** Keeps the save what the game server says it is. */
import type { PendingRequest } from '../../rules/records/server/result.ts';
import type { Ground } from '../ground/ground.ts';
import { hasPendingAiStart, pendingRelocations } from '../save/pendingMoves.ts';
import { reconcileStoredMissionCrew } from './confirmCrew.ts';
import { createEconomyMirror } from './economyMirror.ts';
import { createMovementProjections } from './movementProjection.ts';
import { auditingCommit } from './replyAudits.ts';
import { createCommitTrustedMovementResponse, type TrustedCommitServices } from './trustedCommit.ts';
import { createWorkshopSessions } from './workshopSessions.ts';

interface MirrorServices
  extends Pick<TrustedCommitServices, 'save' | 'reference' | 'mailbox' | 'pushToWindow' | 'clock'>,
    Pick<Ground, 'requestContext' | 'diagnostics'> {
  /** Of all accounts. */
  readonly pendingRequests: () => readonly (PendingRequest & { readonly accountId: string | null })[];
}

export type Mirror = ReturnType<typeof createMirror>;

export const createMirror = (services: MirrorServices) => {
  const { save, requestContext } = services;
  const economyMirror = createEconomyMirror(save, requestContext);
  const movementProjections = createMovementProjections(services);
  const accountRequests = (): readonly PendingRequest[] => {
    const { accountId } = requestContext.capture();
    return services.pendingRequests().filter((request) => request.accountId === accountId);
  };
  /** By instance. A move waits for the requests before it, and only then stands in the journal. */
  const movesBeingSent = new Set<string>();
  /** Requests without an answer that had ended before the server's whole state was last read: the save holds what they did. */
  const shownRequests = new Set<string>();
  const mirror = {
    ...createWorkshopSessions(),
    movesBeingSent,
    shownRequests,
    ...economyMirror,
    ...movementProjections,
    accountRequests,
    /** The aircraft may be about to take off or to move: meanwhile the plan of its search stays as it is. */
    hasPendingAiSearchMutation: ({ server_instance_id: id }: { readonly server_instance_id: string | null }): boolean => {
      const requests = accountRequests();
      return movesBeingSent.has(id ?? '') || hasPendingAiStart(requests, id) || pendingRelocations(requests, id).length > 0;
    },
  };
  return {
    ...mirror,
    commitTrustedMovementResponse: auditingCommit(
      services.diagnostics.wlAudit,
      createCommitTrustedMovementResponse({ ...services, ...mirror }),
    ),
    /** After a change of the crews that the server has refused. */
    restoreMissionCrew: (): void => {
      reconcileStoredMissionCrew(save.getGameStateDb());
      movementProjections.publishMovementProjection();
    },
  };
};
