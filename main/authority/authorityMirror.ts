/** Keeps the save what the game server says it is. */
import { hasPendingAiSearchMutation } from '../autonomous/pendingMoves.ts';
import { reconcileStoredMissionCrew } from '../flight/confirmCrew.ts';
import type { RequestContextService } from '../server/requestContext.ts';
import { createEconomyMirror } from './economyMirror.ts';
import type { PendingRequest } from './hubReturnGuard.ts';
import { createMovementProjections } from './movementProjection.ts';
import { createCommitTrustedMovementResponse, type TrustedCommitServices } from './trustedCommit.ts';

interface AuthorityMirrorServices
  extends Pick<TrustedCommitServices, 'save' | 'reference' | 'mailbox' | 'pushToWindow' | 'diagnostics' | 'clock'> {
  readonly requestContext: Pick<RequestContextService, 'capture' | 'current' | 'isCurrent'>;
  /** Of all accounts. */
  readonly pendingRequests: () => readonly (PendingRequest & { readonly accountId: string | null })[];
}

export type AuthorityMirror = ReturnType<typeof createAuthorityMirror>;

export const createAuthorityMirror = (services: AuthorityMirrorServices) => {
  const { save, requestContext } = services;
  const economyMirror = createEconomyMirror(save, requestContext);
  const movementProjections = createMovementProjections(services);
  const accountRequests = (): readonly PendingRequest[] => {
    const { accountId } = requestContext.capture();
    return services.pendingRequests().filter((request) => request.accountId === accountId);
  };
  const mirror = {
    ...economyMirror,
    ...movementProjections,
    accountRequests,
    hasPendingAiSearchMutation: ({ server_instance_id }: { readonly server_instance_id: string | null }) =>
      hasPendingAiSearchMutation(accountRequests(), server_instance_id),
  };
  return {
    ...mirror,
    commitTrustedMovementResponse: createCommitTrustedMovementResponse({ ...services, ...mirror }),
    /** After a change of the crews that the server has refused. */
    restoreMissionCrew: (): void => {
      reconcileStoredMissionCrew(save.getGameStateDb());
      movementProjections.publishMovementProjection();
    },
  };
};
