/** Creates the mirror, which writes into the save what the game server says. */
import type { PendingRequest } from '../../rules/records/server/callResult.ts';
import { hasPendingAiStart, pendingRelocations } from '../save/openRequestsForAircraft.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAircraftMaintenanceJobList } from './aircraftMaintenanceJobList.ts';
import { createAuditedReplyMirror } from './checkSaveChangesAfterReply.ts';
import { createEconomyMirror } from './economyMirror.ts';
import { createMovementProjections } from './movementProjection.ts';
import { reconcileStoredMissionCrew } from './playerMissionCrew.ts';
import { createReplyMirror, type ReplyMirrorServices } from './replyMirror.ts';

interface MirrorServices
  extends Pick<ReplyMirrorServices, 'save' | 'reference' | 'mailbox' | 'pushToWindow' | 'clock'>,
    Pick<SharedServices, 'requestContext' | 'diagnostics'> {
  /** Returns the open requests of all accounts. */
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
  /**
   * The server's ids of aircraft that are being sent to the hub. The request journal doesn't show all of them, because it lacks
   * requests that still wait for earlier requests.
   */
  const movesBeingSent = new Set<string>();
  /**
   * The ids of unanswered requests whose effects the save already shows, because the server's whole state was read after they had
   * been sent.
   */
  const shownRequests = new Set<string>();
  const mirror = {
    ...createAircraftMaintenanceJobList(),
    movesBeingSent,
    shownRequests,
    ...economyMirror,
    ...movementProjections,
    accountRequests,
    /**
     * Whether there is an open request to start a mission with the aircraft, or to move the aircraft. If so, commands for the
     * crew's search for a mission are refused.
     */
    hasPendingAiSearchMutation: ({ server_instance_id: id }: { readonly server_instance_id: string | null }): boolean => {
      const requests = accountRequests();
      return movesBeingSent.has(id ?? '') || hasPendingAiStart(requests, id) || pendingRelocations(requests, id).length > 0;
    },
  };
  return {
    ...mirror,
    /** Writes the whole reply into the save: money, items and staff as well as movements. */
    commitTrustedMovementResponse: createAuditedReplyMirror(
      services.diagnostics.wlAudit,
      createReplyMirror({ ...services, ...mirror }),
    ),
    /** Determines the crew of the player's mission again. To be called after the server has refused a crew change. */
    restoreMissionCrew: (): void => {
      reconcileStoredMissionCrew(save.getGameStateDb());
      movementProjections.publishMovementProjection();
    },
  };
};
