/** Lists, claims, starts and gives back the contracts for which all companies compete. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { RequestJournalEntry, V1Result } from '../../rules/records/server/callResult.ts';
import type { RequestContext } from '../accountAndSaveOfRequest.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { clearMatchingActiveMission } from '../save/storedMission.ts';
import type { RunDurableGameplayMutation } from '../serverLink/durableOperations.ts';
import { askUntilAnswered } from '../serverLink/lateAnswers.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import type { RetrySender } from '../serverLink/retryPendingOperations.ts';
import {
  type CompetitiveContractReplyData,
  competitiveContractPath,
  readCompetitiveContractActionFromPath,
} from '../serverLink/serverCalls.ts';
import type { V1Caller, V1CallerWithoutAccountCheck } from '../serverLink/v1Caller.ts';
import { localFailure, signedOutFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import { wishIdBuilders } from '../serverLink/wishIdBuilders.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { readMissionUnderWay } from './acceptedMission.ts';
import { readMissionAircraft } from './missionAircraft.ts';

interface CompetitiveContractServices
  extends Pick<V1CallerWithoutAccountCheck, 'isUnderWay'>,
    Pick<EconomyMirror, 'applyEconomyMirror'>,
    Pick<SharedServices, 'save' | 'requestContext' | 'clock' | 'pushToWindow'> {
  readonly v1Caller: V1Caller;
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'complete'>;
  readonly runDurableGameplayMutation: RunDurableGameplayMutation;
}

type ContractChannel =
  | 'v1:competitive-contracts-list'
  | 'v1:competitive-active-claim'
  | 'v1:competitive-contract-claim'
  | 'v1:competitive-contract-start'
  | 'v1:competitive-contract-abandon';

interface CompetitiveContracts {
  readonly handlers: Pick<PageCallHandlers, ContractChannel>;
  readonly retryAbandon: RetrySender;
}

export const createCompetitiveContractHandlers = (services: CompetitiveContractServices): CompetitiveContracts => {
  const { v1Caller, save, requestContext, requestJournal, clock } = services;

  /** The claim that the server hasn't answered yet. `answer` also waits for repetitions of the request. */
  let claiming: { readonly path: string; readonly context: RequestContext; readonly answer: Promise<unknown> } | null = null;

  /** Returns the requests to claim or start a contract whose answers were lost. A claim that is being repeated doesn't count. */
  const lostRequests = (): readonly RequestJournalEntry[] => {
    const { accountId } = requestContext.capture();
    const hasNoAnswer = ({ endpoint, requestId, accountId: owner }: RequestJournalEntry) =>
      owner === accountId &&
      ['claim', 'start'].includes(readCompetitiveContractActionFromPath(endpoint) ?? '') &&
      endpoint !== claiming?.path &&
      !services.isUnderWay(requestId);
    return requestJournal.pending().filter(hasNoAnswer);
  };
  /**
   * Removes requests whose outcome is known from another answer by the server. Otherwise the next claim of the same contract
   * would repeat the old request. The server would repeat its old answer, and the player would fly a mission without a claim.
   */
  const forget = (requests: readonly RequestJournalEntry[]): void => {
    for (const { requestId } of requests) requestJournal.complete(requestId);
  };

  const abandon = (
    operationId: string,
    accountId: string,
    contract_id: string,
  ): Promise<V1Result<CompetitiveContractReplyData<'abandon'>>> =>
    services.runDurableGameplayMutation({
      operationId,
      type: 'COMPETITIVE_MISSION_ABANDON',
      accountId,
      payload: { contract_id },
      mutationBody: {},
      send: ({ id, payload }) => v1Caller.abandonCompetitiveContract(payload.contract_id, id),
      finalize: (payload) => {
        clearMatchingActiveMission(save.getGameStateDb(), { kind: 'competitive', value: payload.contract_id });
        forget(lostRequests());
      },
      localFailureCode: 'LOCAL_COMPETITIVE_ABANDON_FINALIZE_FAILED',
    });

  return {
    handlers: {
      'v1:competitive-contracts-list': () => v1Caller.get('competitiveContractsList'),
      'v1:competitive-active-claim': async () => {
        // A page that has just loaded doesn't know of the claim under way. Without this wait, it would be told that the player
        // has no claim.
        if (claiming && requestContext.isCurrent(claiming.context)) await claiming.answer.catch(() => undefined);
        const lost = lostRequests();
        const result = await v1Caller.get('competitiveActiveClaim');
        if (!result.ok) return result;
        forget(lost);
        if (result.data.economy) services.applyEconomyMirror(result.data.economy);
        return result;
      },
      'v1:competitive-contract-claim': async (contractId, aircraftId) => {
        const db = save.getGameStateDb();
        if (readMissionUnderWay(db)) return localFailure('LOCAL_ACTIVE_MISSION', false);
        const { instanceId: aircraft_instance_id } = readMissionAircraft(db, aircraftId);
        if (!aircraft_instance_id) return localFailure('AIRCRAFT_NOT_MIGRATED', false);
        const fingerprint = `competitive-claim:${contractId}:${aircraft_instance_id}`;
        const answer = askUntilAnswered(clock, () =>
          v1Caller.claimCompetitiveContract(contractId, { aircraft_instance_id }, fingerprint),
        );
        const own = { path: competitiveContractPath(contractId, 'claim'), context: requestContext.capture(), answer };
        claiming = own;
        return answer.finally(() => {
          if (claiming === own) claiming = null;
        });
      },
      'v1:competitive-contract-start': (contractId) =>
        v1Caller.startCompetitiveContract(contractId, `competitive-start:${contractId}`),
      'v1:competitive-contract-abandon': async (contractId) => {
        const { accountId } = requestContext.capture();
        if (accountId === null) return signedOutFailure();
        return abandon(wishIdBuilders.competitiveAbandon(accountId, contractId), accountId, contractId);
      },
    },
    retryAbandon: async ({ id, accountId, payload }) => {
      const contractId = textOrEmpty(fieldsOf(payload).contract_id);
      const result = await abandon(id, accountId, contractId);
      if (result.ok) {
        const news = { kind: 'COMPETITIVE_ABANDON', contractId, result: result.data } as const;
        services.pushToWindow('v1:durable-gameplay-completed', news);
      }
      return result;
    },
  };
};
