/**
 * Accepts a mission. Even after a lost answer or a restart, its coupons are spent and its leased aircraft is reserved only once.
 */
import { buildSpentCoupons, type SpentCoupons } from '../../rules/records/missionCoupons.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { MissionAcceptanceState } from '../../rules/records/server/missionAcceptance.ts';
import { errorText } from '../errorText.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { type DurableOperationServices, recordOperationFailure } from './durableOperations.ts';
import type { MutationBody, MutationReplyData } from './serverCalls.ts';

export type AcceptancePayload = SpentCoupons & {
  readonly offer_token: string;
  readonly mission_id: string;
  /** The `ActiveMission` to store, as JSON. */
  readonly mission_json: string;
  readonly progress_json: string;
  readonly leased_aircraft_instance_id?: string;
  /** The mail that brought the offer. */
  readonly underground_email_id?: number | null;
};

export type AcceptanceReply = Partial<MutationReplyData<'missionLeaseBind'>> | MutationReplyData<'missionConsumeItems'>;

export interface MissionAcceptanceTask {
  readonly operationId: string;
  readonly accountId: string;
  readonly payload: AcceptancePayload;
  /**
   * Spends the coupons and reserves the leased aircraft on the server. Returns null when the mission has neither. `payload` comes
   * from the queue of operations, where the first attempt has stored it.
   */
  readonly consume: (operationId: string, payload: AcceptancePayload) => Promise<V1Result<AcceptanceReply>> | null;
  /** Stores the mission as the player's active one, or throws the reason why that is impossible. */
  readonly persist: (payload: AcceptancePayload) => void;
}

type Ended = Extract<MissionAcceptanceState, { state: 'PENDING' | 'ACCEPTED' | 'FAILED' }>;

/** Returns the coupons of a mission. A payload from an older version lacks the newer kinds, which become null. */
export const readCouponsOfAcceptance = (payload: Partial<SpentCoupons>): SpentCoupons =>
  buildSpentCoupons((coupon) => payload[`${coupon}_item_id`] || null);

export const containsCoupons = (payload: Partial<SpentCoupons>): boolean =>
  Object.values(readCouponsOfAcceptance(payload)).some(Boolean);

export const buildLeasedMissionAcceptanceBody = (payload: AcceptancePayload): MutationBody<'missionLeaseBind'> => {
  if (!payload.leased_aircraft_instance_id) throw new Error('LEASED_AIRCRAFT_REQUIRED');
  return {
    offer_token: payload.offer_token,
    aircraft_instance_id: payload.leased_aircraft_instance_id,
    acceptance: true,
    ...readCouponsOfAcceptance(payload),
  };
};

export const createDurableAcceptanceRunner =
  (services: DurableOperationServices) =>
  ({ operationId, accountId, payload: given, consume, persist }: MissionAcceptanceTask): Promise<Ended> => {
    const { pendingQueue, operationFlights, requestContext, now } = services;
    return operationFlights.run(operationId, async (): Promise<Ended> => {
      const context = requestContext.capture();
      const { payload } = pendingQueue.enqueue({
        id: operationId,
        type: 'MISSION_ACCEPTANCE',
        accountId,
        payload: given,
        ...(given.leased_aircraft_instance_id && { mutationBody: buildLeasedMissionAcceptanceBody(given) }),
      });
      const about = { acceptanceId: operationId, missionId: payload.mission_id };
      const fail = (code: string): Ended => {
        pendingQueue.remove(operationId, 'permanent', code);
        return { state: 'FAILED', ...about, code };
      };
      const postpone = (code: string): Ended => {
        pendingQueue.recordAttempt(operationId, { classification: 'transient', code, at: now() });
        return { state: 'PENDING', ...about };
      };

      const result = await consume(operationId, payload);
      if (!requestContext.isCurrent(context)) return { state: 'PENDING', ...about };
      if (result && !result.ok) {
        return recordOperationFailure(services, operationId, result)
          ? { state: 'FAILED', ...about, code: result.code, message: result.message }
          : { state: 'PENDING', ...about };
      }
      const { terminal, bound, acceptance } = fieldsOf(result?.data);
      if (!pendingQueue.has(operationId) || terminal) return fail('MISSION_ENDED');

      const leased = payload.leased_aircraft_instance_id;
      const isReceipt = bound === true && fieldsOf(acceptance).aircraft_instance_id === leased;
      if (leased && !isReceipt) return postpone('LEASE_RECEIPT_MISSING');
      try {
        const missionJson = leased ? withLeaseReceipt(payload.mission_json, acceptance) : payload.mission_json;
        persist({ ...payload, mission_json: missionJson });
        pendingQueue.remove(operationId);
        return { state: 'ACCEPTED', ...about, missionJson };
      } catch (error) {
        const code = errorText(error);
        // If coupons were spent or a leased aircraft was reserved, the acceptance isn't given up, but waits until the player's
        // current mission has ended.
        const hasCost = leased || containsCoupons(payload);
        const isFinal = code === 'CHECK_RIDE_CHANGED' || (code === 'ACTIVE_MISSION_EXISTS' && !hasCost);
        return isFinal ? fail(code) : postpone('LOCAL_ACTIVE_MISSION_APPLY_FAILED');
      }
    });
  };

const withLeaseReceipt = (missionJson: string, leaseAcceptance: unknown): string =>
  JSON.stringify({ ...fieldsOf(JSON.parse(missionJson)), leaseAcceptance });
