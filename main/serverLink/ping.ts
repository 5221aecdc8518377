/**
 * Sends the first request after a sign-in. Its reply tells which account this is, and whether there is a new list of excluded
 * airports.
 */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { AirportExclusionCache } from './airportsWithoutMissions.ts';
import type { SignIn } from './signIn/signIn.ts';
import type { V1Caller } from './v1Caller.ts';
import { accountOrSaveChangedFailure, malformedResponse } from './v1RequestHeadersAndResponse.ts';

export interface PingServices extends Pick<SignIn, 'loadAuthData' | 'saveAuthData'>, Pick<SharedServices, 'requestContext'> {
  readonly v1Caller: Pick<V1Caller, 'get'>;
  readonly airportExclusions: Pick<AirportExclusionCache, 'syncOnce'>;
}

export const createPing = (services: PingServices): PageCallHandlers['v1:ping'] => {
  const { v1Caller, requestContext } = services;
  const fetchExclusions = async () => {
    const result = await v1Caller.get('airportExclusions');
    if (!result.ok) throw new Error(result.code);
    return result.data;
  };
  return async () => {
    const context = requestContext.capture();
    const result = await v1Caller.get('statePing');
    if (!result.ok) return result;
    const { user_id, airport_exclusion_version } = result.data;
    // If an invalid id were stored, the save would no longer count as the player's own.
    if (!Number.isSafeInteger(user_id) || user_id <= 0) return malformedResponse(200);
    await services.airportExclusions.syncOnce(airport_exclusion_version, fetchExclusions);
    if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
    const record = services.loadAuthData();
    if (record && record.account_id !== user_id) services.saveAuthData({ ...record, account_id: user_id });
    return result;
  };
};
