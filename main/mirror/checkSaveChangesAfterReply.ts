/** For developers: checks whether the server's answers have changed the save as expected. A packaged game logs nothing. */
import {
  type AuditCheck,
  type AuditSnapshot,
  auditEconomyBalanceSnapshot,
  auditLastMaintenanceMapping,
  auditMechanicSkillSum,
  auditRequiredDelta,
  sumDispatcherXp,
} from '../diagnostics/compareSaveWithExpectedChanges.ts';
import type { SaveChangeAuditLog } from '../diagnostics/saveChangeAuditLog.ts';
import { findCompanyChangingCall } from '../serverLink/changes.ts';
import type { MutationReplyData } from '../serverLink/serverCalls.ts';
import type { V1CallerServices } from '../serverLink/v1Caller.ts';

type AuditedChange =
  'aiMissionStart' | 'aiMissionCancel' | 'aiMissionCollect' | 'maintenanceStart' | 'maintenanceComplete' | 'marketUsedPurchase';

interface Audit<Data> {
  readonly event: string;
  readonly check: (data: Data, before: AuditSnapshot, after: AuditSnapshot) => readonly AuditCheck[];
}

const observe = (field: string, actual: unknown): AuditCheck => ({ field, verdict: 'OBSERVE', actual });
const balanceOf = ({ user }: AuditSnapshot): unknown => user?.balance;

/**
 * Checks that the balance has fallen by the price. If the save already had the new balance before a late answer, the balance must
 * stay the same.
 */
const auditPrice = (before: AuditSnapshot, after: AuditSnapshot, price: number, balance: number): AuditCheck =>
  auditRequiredDelta(before, after, 'balance', balanceOf(before) === balance ? 0 : -price, balanceOf);

/** Compares the price with the one that would result if the discounts of all mechanics added up. */
const discountMode = (price: number, before: AuditSnapshot): AuditCheck => {
  const { sum, max } = auditMechanicSkillSum(before, 'M07');
  const expected = Math.round(Math.round(price / (1 - max || 1)) * (1 - sum));
  return { field: 'M07_discount_mode', verdict: price === expected ? 'PASS' : 'FAIL', expected, actual: price };
};

const audits: { readonly [Change in AuditedChange]: Audit<MutationReplyData<Change>> } = {
  aiMissionStart: {
    event: 'AI_START',
    check: ({ session }, before, after) => [
      observe('dispatcher_xp_on_start', sumDispatcherXp(after) - sumDispatcherXp(before)),
      observe('session', session),
    ],
  },
  aiMissionCancel: {
    event: 'AI_CANCEL',
    check: (_, before, after) => [auditRequiredDelta(before, after, 'dispatcher_xp_on_cancel', 0, sumDispatcherXp)],
  },
  aiMissionCollect: {
    event: 'AI_COLLECT',
    check: ({ economy, drops }, before, after) => [
      auditEconomyBalanceSnapshot(before, after, economy.balance),
      auditRequiredDelta(before, after, 'player_xp', 0, ({ user }) => user?.xp),
      auditRequiredDelta(before, after, 'special_currency', 0, ({ user }) => user?.special_currency),
      observe('drops', drops),
    ],
  },
  maintenanceStart: {
    event: 'MAINTENANCE_START',
    check: ({ session: { cost, started_at, due_at }, economy }, before, after) => [
      auditPrice(before, after, cost, economy.balance),
      observe('session', { cost, started_at, due_at }),
    ],
  },
  maintenanceComplete: {
    event: 'MAINTENANCE_COMPLETE',
    check: ({ aircraft, session, mechanics, drops, life_extended_hours }, _, after) => [
      auditLastMaintenanceMapping(after, aircraft.instance_id, aircraft.last_maintenance_hobbs ?? Number.NaN),
      observe('result', { life_extended_hours, drops, instant: session.instant, mechanics }),
    ],
  },
  marketUsedPurchase: {
    event: 'USED_AIRCRAFT_PURCHASE',
    check: ({ aircraft, breakdown, economy }, before, after) => {
      const isThere = after.aircraft?.some(({ server_instance_id }) => server_instance_id === aircraft.instance_id) === true;
      return [
        auditPrice(before, after, breakdown.total, economy.balance),
        discountMode(breakdown.aircraft_price, before),
        { field: 'aircraft', verdict: isThere ? 'PASS' : 'FAIL', expected: aircraft.instance_id },
      ];
    },
  },
};

type Commit = V1CallerServices['applyMutation'];

/** Returns a function that does what `commit` does, and then checks the save. */
export const createAuditedReplyMirror =
  (wlAudit: Pick<SaveChangeAuditLog, 'auditSnapshot' | 'recordAuditEvent'>, commit: Commit): Commit =>
  (path, body, data, repeatedId) => {
    const name = findCompanyChangingCall(path)?.name ?? '';
    if (!Object.hasOwn(audits, name)) return commit(path, body, data, repeatedId);
    // The answer was checked on arrival, so it has the type that `check` expects.
    const { event, check } = audits[name as AuditedChange] as Audit<unknown>;
    const before = wlAudit.auditSnapshot();
    const projection = commit(path, body, data, repeatedId);
    try {
      const after = wlAudit.auditSnapshot();
      wlAudit.recordAuditEvent(event, before, data, after, check(data, before, after));
    } catch (error) {
      console.warn('[WL_AUDIT]', event, error);
    }
    return projection;
  };
