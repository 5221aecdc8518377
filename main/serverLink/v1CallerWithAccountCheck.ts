/**
 * Sends the program's calls to the game server. While the save belongs to another account, only `get` calls are allowed. Crew
 * changes are sent one after another.
 */
import type { Database } from 'better-sqlite3';
import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerRequestInfo } from '../diagnostics/failedServerCalls.ts';
import { errorText } from '../errorText.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { checkCrewMutation, markCrewUnconfirmedByServer } from './crewChangeAllowedByMission.ts';
import {
  type CompetitiveContractAction,
  competitiveContractPath,
  isCrewRosterMutationPath,
  V1_ENDPOINTS,
  V1_MUTATIONS,
  V1_QUERIES,
} from './serverCalls.ts';
import type { V1Caller } from './v1Caller.ts';
import { localFailure } from './v1RequestHeadersAndResponse.ts';

export interface V1CallerWithAccountCheckServices extends Pick<SharedServices, 'requestContext'> {
  readonly rawV1Caller: V1Caller;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  readonly missionCrewCoordinator: CrewChangeQueue;
  readonly getGameStateDb: () => Database;
  /** Called with the result of each call to the game server, before the caller gets the result. */
  readonly observeV1Outcome: (result: V1Result, request: ServerRequestInfo) => void;
  /** Determines the crew of the player's mission again, from the staff in the save, and tells the page. */
  readonly restoreMissionCrew: () => void;
}

interface GuardedV1Caller {
  /**
   * Code that runs within `missionCrewCoordinator` must never await `mutate` for `aiMissionStart`, or for a call that changes the
   * crews. That would be a deadlock, because `mutate` itself waits for the coordinator.
   */
  readonly v1Caller: V1Caller;
  /** Returns how many calls that change the crews are under way. */
  crewRosterRequestsInFlight(): number;
}

export const createV1CallerWithAccountCheck = (services: V1CallerWithAccountCheckServices): GuardedV1Caller => {
  const { rawV1Caller: raw, ownership, requestContext, getGameStateDb } = services;
  let rosterRequests = 0;

  const observed = async <Data>(
    method: ServerRequestInfo['method'],
    path: string,
    call: Promise<V1Result<Data>>,
  ): Promise<V1Result<Data>> => {
    const result = await call;
    services.observeV1Outcome(result, { method, path });
    return result;
  };
  const ifOwner = async <Data>(call: () => Promise<V1Result<Data>>): Promise<V1Result<Data>> =>
    ownership.ownsCanonicalSave() ? call() : localFailure('ACCOUNT_ID_UNCONFIRMED', true);
  const contract = <Data>(id: string, action: CompetitiveContractAction, call: () => Promise<V1Result<Data>>) =>
    ifOwner(() => observed('POST(mutate)', competitiveContractPath(id, action), call()));

  /** Sends a crew change, or the start of a hired crew's mission. Other work on the crews waits until the server has answered. */
  const mutateCrew: V1Caller['mutate'] = (name, body, fingerprint, options = {}) => {
    const path = V1_MUTATIONS[name];
    const isRoster = isCrewRosterMutationPath(path);
    const context = requestContext.capture();
    let wasConfirmed = false;
    const checkCrew = (): V1Failure | undefined => {
      const refusal = options.preflight?.();
      if (refusal) return refusal;
      try {
        // A repeated crew change isn't checked again, because the server might have carried it out already.
        if (!isRoster || options.requestId === undefined) checkCrewMutation(getGameStateDb(), name, body);
        if (isRoster) wasConfirmed = markCrewUnconfirmedByServer(getGameStateDb());
        return undefined;
      } catch (error) {
        return localFailure(errorText(error) || 'CREW_SAVE_FAILED', false);
      }
    };
    return services.missionCrewCoordinator.run(async () => {
      if (isRoster) rosterRequests += 1;
      try {
        const result = await raw.mutate(name, body, fingerprint, { ...options, preflight: checkCrew });
        // After a final refusal, the crews are unchanged, so the crew of the player's mission is certain again.
        const hasStayed = wasConfirmed && !result.ok && !result.retryable && requestContext.isCurrent(context);
        if (hasStayed) services.restoreMissionCrew();
        services.observeV1Outcome(result, { method: 'POST(mutate)', path });
        return result;
      } catch (error) {
        return localFailure('CREW_LOCAL_SAVE_FAILED', true, errorText(error));
      } finally {
        if (isRoster) rosterRequests -= 1;
      }
    });
  };

  return {
    crewRosterRequestsInFlight: () => rosterRequests,
    v1Caller: {
      get: (endpoint, query) => observed('GET', V1_ENDPOINTS[endpoint], raw.get(endpoint, query)),
      query: (name, body, options) => ifOwner(() => observed('POST(query)', V1_QUERIES[name], raw.query(name, body, options))),
      mutate: (name, ...call) =>
        ifOwner(() => {
          const path = V1_MUTATIONS[name];
          const decidesCrews = isCrewRosterMutationPath(path) || name === 'aiMissionStart';
          return decidesCrews ? mutateCrew(name, ...call) : observed('POST(mutate)', path, raw.mutate(name, ...call));
        }),
      claimCompetitiveContract: (id, ...call) => contract(id, 'claim', () => raw.claimCompetitiveContract(id, ...call)),
      startCompetitiveContract: (id, ...call) => contract(id, 'start', () => raw.startCompetitiveContract(id, ...call)),
      abandonCompetitiveContract: (id, ...call) => contract(id, 'abandon', () => raw.abandonCompetitiveContract(id, ...call)),
    },
  };
};
