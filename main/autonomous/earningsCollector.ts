/** Collects what hired crews have earned. A request whose answer got lost is sent again, also after a restart. */
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { earningsCollectionWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { workerOutcome } from '../diagnostics/fleetAuditLog.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { LateAnswerTeller } from '../serverLink/lateAnswers.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { type MutationReplyData, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { AircraftToHubMover } from './aircraftToHubMover.ts';

interface EarningsCollectorServices
  extends Pick<Mirror, 'applyEconomyMirror' | 'currentMovementProjection'>,
    Pick<AircraftToHubMover, 'resumeCompletedAiHubMoveReservations'>,
    LateAnswerTeller,
    Pick<SharedServices, 'save' | 'requestContext' | 'diagnostics'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  readonly requestJournal: Pick<RequestJournal, 'pending'>;
}

export const createEarningsCollector = (services: EarningsCollectorServices) => {
  const { save, v1Caller, requestContext } = services;
  const { aircraftAudit } = services.diagnostics;

  const collect = async (
    session_id: string,
    claimed_elapsed_sec: number,
    requestId?: string,
  ): Promise<V1Result<MutationReplyData<'aiMissionCollect'>>> => {
    const body = { session_id, claimed_elapsed_sec };
    const result = await v1Caller.mutate(
      'aiMissionCollect',
      body,
      earningsCollectionWishFormat.write({ sessionId: session_id }),
      {
        requestId,
      },
    );
    const aircraft_instance_id = aircraftAudit.aircraftInstanceForAiSession(session_id);
    const audited = { aircraft_instance_id, ai_session_id: session_id, worker_result: workerOutcome(result) };
    if (!result.ok) {
      aircraftAudit.recordAircraftOperation('AI_COLLECT_REJECTED', { ...audited, claimed_elapsed_sec });
      return result;
    }
    const { aircraft, completed_flight, economy, settlement } = result.data;
    aircraftAudit.recordAircraftOperation('AI_COLLECT_CONFIRMED', {
      ...audited,
      authoritative_amount: settlement,
      to_icao: completed_flight?.arr_icao,
      hobbs_hours: aircraft?.hobbs_hours,
      remaining_life_hours: aircraft?.remaining_life_hours,
    });
    services.applyEconomyMirror(economy);
    await services.resumeCompletedAiHubMoveReservations().catch((error) => {
      // If the aircraft can't be moved to the hub now, the move stays planned, and is tried again at the next synchronisation.
      console.warn('[ai:hub-move:resume] retry deferred; collect remains complete', error);
    });
    return { ...result, projection: services.currentMovementProjection() };
  };

  return {
    collect,
    /**
     * Repeats the unanswered requests for missions' pay. Only the answers to these requests contain the pay: the server's list of
     * missions merely shows which missions are over.
     */
    retryPendingCollections: async (): Promise<void> => {
      const context = requestContext.capture();
      for (const { requestId, endpoint, fingerprint, accountId } of services.requestJournal.pending()) {
        const wish = earningsCollectionWishFormat.read(fingerprint);
        if (!wish || endpoint !== V1_MUTATIONS.aiMissionCollect || accountId !== context.accountId) continue;
        const row = save
          .getGameStateDb()
          .prepare<[string], AiMissionRow>('SELECT * FROM ai_missions WHERE server_session_id = ?')
          .get(wish.sessionId);
        const claimed = row?.total_sec ?? 0;
        const result = await collect(wish.sessionId, claimed, requestId);
        if (!requestContext.isCurrent(context)) return;
        // `true` means that the player needs no message, because the page shows the result when it sees that the mission is over.
        const body = { session_id: wish.sessionId, claimed_elapsed_sec: claimed };
        services.tellLateAnswer({ endpoint, requestId, fingerprint, body }, result, true);
      }
    },
  };
};
