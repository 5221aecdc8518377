/** Removes queued acceptances of check rides that have ended. Otherwise they would bring these check rides back. */
import type { Database } from 'better-sqlite3';
import { activeMissionShape } from '../../rules/records/missionShapes.ts';
import type { MissionAcceptanceState } from '../../rules/records/server/missionAcceptance.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { checkRideStatusToken } from '../save/checkRides.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { PendingQueue } from './pendingQueue.ts';

type Failed = Extract<MissionAcceptanceState, { state: 'FAILED' }>;

/**
 * Removes the acceptances of ended check rides, and returns what to tell the page. `checkRideStatus` is the current check ride in
 * the save, as JSON.
 */
const discardObsoleteCheckRideAcceptances = (
  queue: Pick<PendingQueue, 'listForAccount' | 'remove'>,
  accountId: string,
  checkRideStatus: string | null,
): readonly Failed[] =>
  queue.listForAccount(accountId).flatMap(({ id, type, payload }) => {
    const { mission_json, offer_token: token, mission_id } = fieldsOf(payload);
    // An acceptance whose mission can't be read stays: nobody knows whether it is for a check ride.
    const mission = parseAndCheckJson(mission_json, activeMissionShape);
    const isCheckRide = type === 'MISSION_ACCEPTANCE' && mission?.isCheckRide === true && mission.token === token;
    if (!isCheckRide || (token && checkRideStatusToken(checkRideStatus) === token)) return [];
    const code = 'CHECK_RIDE_CHANGED';
    queue.remove(id, 'permanent', code);
    return [{ state: 'FAILED', acceptanceId: id, missionId: textOrEmpty(mission_id), code }];
  });

export interface EndedCheckRideServices extends Pick<SharedServices, 'requestContext'> {
  readonly pendingQueue: PendingQueue;
  readonly getGameStateDb: () => Database;
  readonly onMissionAcceptanceState: (state: MissionAcceptanceState) => void;
  readonly pushPendingSettlementCount: () => void;
}

/** To be called before every acceptance, and whenever a check ride has ended. */
export const createEndedCheckRideCleanup = (services: EndedCheckRideServices) => (): void => {
  const { accountId } = services.requestContext.capture();
  if (accountId === null) return;
  const status = services.getGameStateDb().prepare<[], string | null>('SELECT check_ride_status FROM user_status').pluck().get();
  const ended = discardObsoleteCheckRideAcceptances(services.pendingQueue, accountId, status ?? null);
  for (const state of ended) services.onMissionAcceptanceState(state);
  if (ended.length > 0) services.pushPendingSettlementCount();
};
