/** For developers: logs what the server answers about missions. A packaged game logs nothing, and no log contains a token. */
import { createHash } from 'node:crypto';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import {
  auditEconomyBalanceSnapshot,
  auditEconomyProgressSnapshot,
  auditRequiredDelta,
  sumDispatcherXp,
} from '../diagnostics/compareSaveWithExpectedChanges.ts';
import { appendTrace, logOpLatency, logOpTs } from '../diagnostics/operationTimestampsAndDurations.ts';
import type { SaveChangeAuditLog } from '../diagnostics/saveChangeAuditLog.ts';
import { type MutationBody, type MutationReplyData, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { serverFailureOf } from '../serverLink/serverFailure.ts';
import { readTokenClaims } from '../serverLink/tokenClaims.ts';

interface MissionTraceServices {
  readonly packaged: boolean;
  readonly wlAudit: Pick<SaveChangeAuditLog, 'auditSnapshot' | 'recordAuditEvent'>;
}

type Call<Data> = () => Promise<V1Result<Data>>;
type Traced<Data> = (offerToken: string, operationId: string, call: Call<Data>) => Promise<V1Result<Data>>;

export interface MissionAnswerLog {
  /** To be called when no offers can be signed, because the server doesn't know the aircraft. */
  unlinked(localId: number): void;
  readonly consumption: (
    request: MutationBody<'missionConsumeItems'>,
    call: Call<MutationReplyData<'missionConsumeItems'>>,
  ) => Promise<V1Result<MutationReplyData<'missionConsumeItems'>>>;
  /** Makes the call, logs its result and returns it. All other methods with a parameter `call` do the same. */
  signing(call: Call<MutationReplyData<'missionSignOffers'>>): Promise<V1Result<MutationReplyData<'missionSignOffers'>>>;
  readonly preparation: Traced<MutationReplyData<'missionPrepareComplete'>>;
  readonly completion: Traced<MutationReplyData<'missionComplete'>>;
}

const offerFingerprint = (offerToken: string): string => createHash('sha256').update(offerToken).digest('hex').slice(0, 12);

/** Returns the id of the offer, or null when the token doesn't contain it. */
const offerIdOf = (offerToken: string): string | null => {
  const { offer_id } = readTokenClaims(offerToken);
  return typeof offer_id === 'string' ? offer_id : null;
};

const failureOf = (result: V1Result) => {
  if (result.ok) return undefined;
  const { status, code, message, requestId, retryable } = result;
  return { status, code, message, requestId, retryable };
};

const silent: MissionAnswerLog = {
  unlinked: () => undefined,
  consumption: (_request, call) => call(),
  signing: (call) => call(),
  preparation: (_token, _id, call) => call(),
  completion: (_token, _id, call) => call(),
};

export const createMissionAnswerLog = ({ packaged, wlAudit }: MissionTraceServices): MissionAnswerLog => {
  if (packaged) return silent;

  return {
    unlinked: (localId) => console.warn('[missionSignOffers:blocked] aircraft not linked', { localId }),
    consumption: async ({ offer_token, ...coupons }, call) => {
      const result = await call();
      const about = { endpoint: V1_MUTATIONS.missionConsumeItems, offer: offerFingerprint(offer_token) };
      const failure = failureOf(result);
      if (failure) console.warn('[missions:consume-items] failed', { ...about, ...failure, ...coupons });
      return result;
    },

    signing: async (call) => {
      const [startedAt, before] = [Date.now(), wlAudit.auditSnapshot()];
      const result = await call();
      logOpLatency('missionSignOffers', startedAt);
      if (!result.ok) {
        console.warn('[missionSignOffers:failed]', failureOf(result));
        return result;
      }
      const { offers, rejected } = result.data;
      console.log('[missionSignOffers:ok]', { signed: offers.length, rejected });
      const after = wlAudit.auditSnapshot();
      wlAudit.recordAuditEvent('MISSION_ACCEPT', before, { signed: offers.length, rejected }, after, [
        auditRequiredDelta(before, after, 'dispatcher_xp_on_accept', 0, sumDispatcherXp),
        { field: 'activeMission', verdict: 'OBSERVE', actual: after.user?.active_mission_phase },
      ]);
      return result;
    },

    preparation: async (offerToken, operationId, call) => {
      const startedAt = Date.now();
      logOpTs('missionPrepare:handlerEntry');
      const result = await call();
      logOpLatency('missionPrepare:request', startedAt);
      const refusal = result.ok ? { code: null, detail: null } : serverFailureOf(result.message);
      const outcome = {
        offer_id: result.ok ? result.data.offer_id : offerIdOf(offerToken),
        status: result.ok ? 200 : result.status,
        ok: result.ok,
        transport_code: result.ok ? null : result.code,
        server_code: refusal.code,
        operation_id: operationId,
        ...(refusal.detail !== null && { server_detail: refusal.detail }),
      };
      const fields = Object.entries(outcome).map(([name, value]) => `${name}=${value}`);
      appendTrace(['[missions:prepare]', new Date().toISOString(), ...fields].join(' '));
      const request_id = result.ok ? null : (result.requestId ?? null);
      console.log('[missions:prepare] result', { ...outcome, server_detail: refusal.detail, request_id });
      return result;
    },

    completion: async (offerToken, _operationId, call) => {
      const [startedAt, before] = [Date.now(), wlAudit.auditSnapshot()];
      logOpTs('missionComplete:handlerEntry');
      const about = { endpoint: V1_MUTATIONS.missionComplete, offer: offerFingerprint(offerToken) };
      console.log('[missions:complete] request', about);
      logOpTs('missionComplete:beforeMutate');
      const result = await call();
      logOpTs('missionComplete:afterMutate', result.ok ? undefined : result.requestId);
      logOpLatency('missionComplete:request', startedAt);
      if (!result.ok) {
        console.warn('[missions:complete] failed', { ...about, ...failureOf(result) });
        return result;
      }
      const { economy, settlement } = result.data;
      const after = wlAudit.auditSnapshot();
      const earned = Number(after.user?.balance) - Number(before.user?.balance);
      wlAudit.recordAuditEvent('MISSION_COMPLETE', before, { economy, settlement }, after, [
        auditEconomyBalanceSnapshot(before, after, economy.balance),
        auditEconomyProgressSnapshot(before, after, economy),
        // If the flight had been paid before, the reputation must not change again.
        auditRequiredDelta(before, after, 'reputation', earned && settlement.reputation_delta, ({ user }) => user?.reputation),
        { field: 'balance', verdict: 'OBSERVE', expected: settlement.net_earned, actual: earned },
      ]);
      return result;
    },
  };
};
