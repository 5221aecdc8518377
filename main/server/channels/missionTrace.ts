/** For developers: what the server made of a mission. A packaged game writes none of it, and nobody writes a token. */

import { createHash } from 'node:crypto';
import { appendFileSync } from 'node:fs';
import path from 'node:path';
import type { V1Result } from '../../../rules/records/server/result.ts';
import {
  auditEconomyBalanceSnapshot,
  auditEconomyProgressSnapshot,
  auditRequiredDelta,
} from '../../shell/diagnostics/auditChecks.ts';
import { logOpLatency, logOpTs } from '../../shell/diagnostics/timingLines.ts';
import type { WlAudit } from '../../shell/diagnostics/wlAudit.ts';
import { type MutationData, V1_MUTATIONS } from '../serverCalls.ts';
import { readTokenClaims } from '../tokenClaims.ts';
import { serverFailureOf } from './serverFailure.ts';

interface MissionTraceServices {
  readonly packaged: boolean;
  /** The application's folder. */
  readonly folder: string;
  readonly wlAudit: Pick<WlAudit, 'auditSnapshot' | 'recordAuditEvent'>;
}

type Call<Data> = () => Promise<V1Result<Data>>;
type Traced<Data> = (offerToken: string, operationId: string, call: Call<Data>) => Promise<V1Result<Data>>;

export interface MissionTrace {
  /** Each gives what the call gives. */
  signing(call: Call<MutationData<'missionSignOffers'>>): Promise<V1Result<MutationData<'missionSignOffers'>>>;
  readonly preparation: Traced<MutationData<'missionPrepareComplete'>>;
  readonly completion: Traced<MutationData<'missionComplete'>>;
}

type Snapshot = ReturnType<WlAudit['auditSnapshot']>;

const offerFingerprint = (offerToken: string): string => createHash('sha256').update(offerToken).digest('hex').slice(0, 12);

/** Null for a token of another make. */
const offerIdOf = (offerToken: string): string | null => {
  const { offer_id } = readTokenClaims(offerToken);
  return typeof offer_id === 'string' ? offer_id : null;
};

const dispatcherXp = ({ employees = [] }: Snapshot): number =>
  employees.reduce((sum, { role, current_xp }) => sum + (role === 'DISPATCHER' ? Number(current_xp) : 0), 0);

const failureOf = (result: V1Result) => {
  if (result.ok) return undefined;
  const { status, code, message, requestId, retryable } = result;
  return { status, code, message, requestId, retryable };
};

const silent: MissionTrace = {
  signing: (call) => call(),
  preparation: (_token, _id, call) => call(),
  completion: (_token, _id, call) => call(),
};

export const createMissionTrace = ({ packaged, folder, wlAudit }: MissionTraceServices): MissionTrace => {
  if (packaged) return silent;
  const appendTrace = (line: string): void => {
    try {
      appendFileSync(path.join(folder, 'wl_trace.log'), `${line}\n`);
    } catch {
      // The console has it too.
    }
  };

  return {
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
        auditRequiredDelta(before, after, 'dispatcher_xp_on_accept', 0, dispatcherXp),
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
      console.log('[missions:prepare] result', { ...outcome, request_id: result.ok ? null : (result.requestId ?? null) });
      return result;
    },

    completion: async (offerToken, _operationId, call) => {
      const [startedAt, before] = [Date.now(), wlAudit.auditSnapshot()];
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
        // Paid before, a flight changes nothing more.
        auditRequiredDelta(before, after, 'reputation', earned && settlement.reputation_delta, ({ user }) => user?.reputation),
        { field: 'balance', verdict: 'OBSERVE', expected: settlement.net_earned, actual: earned },
      ]);
      return result;
    },
  };
};
