/** Creates everything through which the main process talks with the game server. */
import path from 'node:path';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { tryOrLog } from '../tryOrLog.ts';
import {
  type AccountNameAndLeaderboardServices,
  createAccountNameAndLeaderboardHandlers,
} from './accountNameAndLeaderboardRequests.ts';
import { createAirportExclusionCache, withMasterRunwayExclusions } from './airportsWithoutMissions.ts';
import { type AvailabilityServices, createAvailabilityObserver } from './availability.ts';
import { type CashBookServices, createCashBook } from './cashBook.ts';
import { findCompanyChangingCall } from './changes.ts';
import { createConcurrentCallDeduplicator } from './concurrentCallDeduplicator.ts';
import { createEndedCheckRideCleanup, type EndedCheckRideServices } from './discardEndedCheckRideAcceptances.ts';
import { createDurableMutationRunner } from './durableOperations.ts';
import { createHttpCaller, type HttpCallerServices } from './httpCaller.ts';
import { createLateAnswerCollector, type LateAnswerServices } from './lateAnswers.ts';
import { createDurableAcceptanceRunner } from './missionAcceptance.ts';
import { isForFlightPayOrCheckRide } from './pendingQueue.ts';
import { createFileStorage } from './pendingRequestStorage.ts';
import { createPing, type PingServices } from './ping.ts';
import { validateMutationResponse } from './replyChecks.ts';
import { createRequestFailureReporter } from './requestFailureReporter.ts';
import { bindPendingMutationIdentity } from './requestIdOfWish.ts';
import type { KeptRequest } from './requestJournal.ts';
import { createRequestJournalAndQueue } from './requestJournalAndQueue.ts';
import { createV1Caller, type V1CallerServices } from './v1Caller.ts';
import { createV1CallerWithAccountCheck, type V1CallerWithAccountCheckServices } from './v1CallerWithAccountCheck.ts';

export interface GameServerClientServices
  extends Pick<V1CallerWithAccountCheckServices, 'ownership' | 'missionCrewCoordinator' | 'restoreMissionCrew'>,
    Pick<AvailabilityServices, 'packaged' | 'onServerAvailability' | 'notifyClientBelowMinimum'>,
    Pick<CashBookServices, 'mailbox'>,
    Pick<EndedCheckRideServices, 'onMissionAcceptanceState'>,
    Pick<LateAnswerServices, 'onLateAnswer' | 'onNextSteps'>,
    Pick<PingServices, 'loadAuthData' | 'saveAuthData'>,
    Pick<AccountNameAndLeaderboardServices, 'currentSaveToken'>,
    Pick<V1CallerServices, 'applyMutation' | 'getClientVersion' | 'onMaintenance'>,
    Pick<HttpCallerServices, 'workerBase' | 'authorityStatus' | 'onAuthorityReadFailed'>,
    Pick<SharedServices, 'reference' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly userData: string;
  readonly save: CashBookServices['save'];
  readonly onPendingSettlementCount: (count: number) => void;
  readonly onPendingRequests: (requests: readonly RequestJournalEntry[]) => void;
}

export type GameServerClient = ReturnType<typeof createGameServerClient>;

export const createGameServerClient = (services: GameServerClientServices) => {
  const { userData, save, reference, requestContext, diagnostics, clock, currentSaveToken } = services;
  const { getGameStateDb } = save;
  const { localDiagnostics } = diagnostics;
  const now = () => new Date(clock.now()).toISOString();

  const requestFailureReporter = createRequestFailureReporter(localDiagnostics, clock);
  const transport = createHttpCaller({ ...services, ...diagnostics, requestFailureReporter });
  const { requestJournal, pendingQueue, writeHeldRecords } = createRequestJournalAndQueue(
    userData,
    localDiagnostics,
    clock,
    now,
    () => tryOrLog('[request-journal]', pushPendingRequests),
  );
  // Returns the open requests of the account that is signed in now.
  const currentRequests = () => {
    const { accountId } = requestContext.current();
    return requestJournal.pending().filter((request) => request.accountId === accountId);
  };
  const pushPendingRequests = () => services.onPendingRequests(currentRequests());

  const cashBook = createCashBook({ ...services, ...diagnostics, requestJournal });
  const keptOf = (endpoint: string, body: unknown): KeptRequest | null => {
    const asksAgain = findCompanyChangingCall(endpoint)?.asksAgain;
    if (asksAgain === 'late') return { body, ...cashBook.nameSubject(body) };
    return asksAgain === 'mover' ? {} : null;
  };
  const rawV1Caller = createV1Caller({
    ...services,
    ...cashBook,
    onQuerySuccess: (path, data) => {
      clock.hearServerTime(fieldsOf(data).server_time);
      cashBook.onQuerySuccess(path, data);
    },
    transport: {
      get: (pathName, headers) => transport.workerGetJson(pathName, {}, headers),
      post: transport.workerPostJson,
    },
    journal: requestJournal,
    getSaveToken: currentSaveToken,
    beginMutation: (endpoint, fingerprint, { accountId }, body, next) => {
      const kept = keptOf(endpoint, body);
      const request = kept && { ...kept, next };
      return bindPendingMutationIdentity(requestJournal, pendingQueue, endpoint, fingerprint, accountId, request);
    },
    validateMutation: validateMutationResponse,
    deferAcknowledgement: (endpoint) => findCompanyChangingCall(endpoint)?.asksAgain === 'owner',
  });
  const availability = createAvailabilityObserver({ ...services, localDiagnostics, requestFailureReporter });
  const { observeV1Outcome } = availability;
  const accountCaller = createV1CallerWithAccountCheck({ ...services, rawV1Caller, getGameStateDb, observeV1Outcome });
  const { isUnderWay } = rawV1Caller;
  const lateAnswers = createLateAnswerCollector({ ...services, requestJournal, isUnderWay }, accountCaller.v1Caller);

  // Counts the operations of the account that is signed in now, even if the caller still works for an earlier account.
  const currentPendingSettlementCount = (): number =>
    pendingQueue.listForAccount(requestContext.current().accountId).filter(isForFlightPayOrCheckRide).length;
  const pushPendingSettlementCount = () => services.onPendingSettlementCount(currentPendingSettlementCount());
  const queue = { pendingQueue, operationFlights: createConcurrentCallDeduplicator(), pushPendingSettlementCount, now };
  const durable = { ...queue, requestContext };
  const airportExclusions = createAirportExclusionCache(createFileStorage(path.join(userData, 'airport-exclusions.json'), clock));

  const handlers = {
    ...createAccountNameAndLeaderboardHandlers({ ...transport, currentSaveToken }),
    'airports:get-mission-exclusions': () => withMasterRunwayExclusions(airportExclusions.current(), reference.getAirportsDb()),
    'v1:ping': createPing({ ...services, v1Caller: lateAnswers.v1Caller, airportExclusions }),
    'v1:server-availability': availability.serverAvailability,
    'v1:pending-settlements-count': currentPendingSettlementCount,
    'v1:pending-requests': currentRequests,
    'v1:next-steps': () => requestJournal.openSteps(requestContext.capture().accountId),
    'v1:end-next-steps': (over) =>
      requestJournal.endSteps(requestContext.capture().accountId, ({ requestId, next }) =>
        'kind' in over ? next.kind === over.kind : requestId === over.requestId,
      ),
  } satisfies Partial<PageCallHandlers>;

  return {
    ...accountCaller,
    ...lateAnswers,
    ...queue,
    isUnderWay,
    hasProjectionFailure: rawV1Caller.hasProjectionFailure,
    clearProjectionFailure: rawV1Caller.clearProjectionFailure,
    requestJournal,
    airportExclusions,
    runDurableGameplayMutation: createDurableMutationRunner({ ...durable, clock }),
    runDurableMissionAcceptance: createDurableAcceptanceRunner(durable),
    discardEndedCheckRideAcceptances: createEndedCheckRideCleanup({ ...services, ...durable, getGameStateDb }),
    handlers,
    dispose: () => {
      availability.dispose();
      writeHeldRecords();
    },
  };
};
