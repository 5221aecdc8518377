/** For developers: checks whether an operation has changed the save as the server's answer says, and logs the verdict. */
import { appendFileSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { type Clock, systemClock } from '../clock.ts';
import { errorText } from '../errorText.ts';
import type { AuditCheck, AuditSnapshot, AuditVerdict, ComparedSavePart } from './compareSaveWithExpectedChanges.ts';
import { auditDeltaChecks, auditRequiredDelta, auditSnapshotIssue } from './compareSaveWithExpectedChanges.ts';
import { redact } from './valuesWithoutSecrets.ts';

export interface SaveChangeAuditLog {
  /** Begins the log, and returns its path. Returns null in a packaged game, which has no log. */
  start(): string | null;
  auditSnapshot(): AuditSnapshot;
  recordAuditEvent(
    event: string,
    before: AuditSnapshot,
    response: unknown,
    after: AuditSnapshot,
    checks: readonly AuditCheck[],
  ): AuditVerdict;
  runAuditSelfCheck(): void;
}

interface WlAuditServices {
  /** Whether the audit is written. False in a packaged game. */
  readonly enabled: boolean;
  /** The folder in which the folder `log` is created. */
  readonly root: string;
  /** Opens the save if it is closed. */
  readonly getGameStateDb: () => Database;
  readonly clock?: Pick<Clock, 'now'>;
}

const KEPT_LOGS = 10;
const MAX_BYTES = 50 * 1024 * 1024;

const sections: Readonly<Record<ComparedSavePart, string>> = {
  user: `SELECT balance, xp, level, reputation, special_currency, active_mission_phase,
    active_mission_json IS NOT NULL AS active_mission_present FROM user_status WHERE id = 1`,
  employees: `SELECT hired_id, server_instance_id, role, assigned_icao, current_xp, current_level, skills
    FROM hired_employees ORDER BY hired_id`,
  aircraft: `SELECT id, server_instance_id, hobbs_hours, remaining_life_hours, max_life_hours, last_maintenance_at, status,
    ai_status, parked_icao FROM owned_aircraft ORDER BY id`,
  inventory: 'SELECT item_id, quantity FROM inventory ORDER BY item_id',
  ai: 'SELECT aircraft_own_id, server_session_id, status FROM ai_missions ORDER BY id',
};
const sectionNames = Object.keys(sections) as ComparedSavePart[];

const judge = (checks: readonly AuditCheck[]): AuditVerdict => {
  const verdicts = new Set(checks.map(({ verdict }) => verdict));
  if (checks.length === 0 || verdicts.has('INVALID_AUDIT') || verdicts.has('SNAPSHOT_MISSING')) return 'INVALID_AUDIT';
  if (verdicts.has('FAIL')) return 'FAIL';
  return verdicts.size === 1 && verdicts.has('PASS') ? 'PASS' : 'OBSERVE';
};

const isBad = ({ verdict }: AuditCheck): boolean => verdict !== 'PASS' && verdict !== 'OBSERVE';
const shown = (value: unknown): string => (typeof value === 'string' ? value : (JSON.stringify(value) ?? ''));
const WARNING = '[WL_AUDIT] DO NOT USE THIS RUN FOR LONG-FLIGHT VALIDATION';

export const createWlAudit = ({ enabled, root, getGameStateDb, clock = systemClock }: WlAuditServices): SaveChangeAuditLog => {
  const folder = path.join(root, 'log');
  let file: string | null = null;
  let bytes = 0;

  const append = (text: string): void => {
    if (!file) return;
    try {
      appendFileSync(file, text);
      bytes += text.length;
    } catch (error) {
      console.warn('[WL_AUDIT] the log has ended:', errorText(error));
      bytes = Number.POSITIVE_INFINITY;
    }
  };

  const start = (): string | null => {
    if (!enabled || file) return file;
    const at = new Date(clock.now()).toISOString();
    const [day = '', time = ''] = at.replace(/[-:]|\..*/g, '').split('T');
    file = path.join(folder, `wl-audit-${day}-${time}.log`);
    try {
      mkdirSync(folder, { recursive: true });
      const older = readdirSync(folder).filter((name) => /^wl-audit-\d{8}-\d{6}\.log$/.test(name));
      for (const name of older.sort().slice(0, -KEPT_LOGS)) rmSync(path.join(folder, name), { force: true });
    } catch {
      // If the folder can't be created, `append` fails as well, and logs the reason.
    }
    append(`[WL_AUDIT] started_at=${at}
[WL_AUDIT] NOTICE prior audit logs without SELF_CHECK are invalid for local projection validation; Worker responses remain observation-only.
`);
    console.log(`[WL_AUDIT] log=${file}`);
    return file;
  };

  const write = (record: object): void => {
    start();
    if (bytes <= MAX_BYTES) append(`${JSON.stringify(redact({ at: new Date(clock.now()).toISOString(), ...record }))}\n`);
  };

  const auditSnapshot = (): AuditSnapshot => {
    if (!enabled) return {};
    const found: Partial<Record<ComparedSavePart, unknown>> = {};
    const snapshot_states: Partial<Record<ComparedSavePart, 'OK' | 'EMPTY' | 'ERROR'>> = {};
    const snapshot_errors: Partial<Record<ComparedSavePart, string>> = {};
    for (const section of sectionNames) {
      try {
        const rows = getGameStateDb().prepare(sections[section]).all();
        found[section] = section === 'user' ? rows[0] : rows;
        snapshot_states[section] = rows.length > 0 ? 'OK' : 'EMPTY';
      } catch (error) {
        snapshot_states[section] = 'ERROR';
        snapshot_errors[section] = errorText(error);
      }
    }
    return { ...(found as AuditSnapshot), snapshot_states, snapshot_errors };
  };

  const record: SaveChangeAuditLog['recordAuditEvent'] = (event, before, worker_response, after, given) => {
    if (!enabled) return 'OBSERVE';
    const issue = auditSnapshotIssue(before, sectionNames) ?? auditSnapshotIssue(after, sectionNames);
    const checks = issue ? [...given, issue] : given;
    const verdict = judge(checks);
    const bad = checks.find(isBad);
    const reason = bad ? ` ${bad.field} expected=${shown(bad.expected)} actual=${shown(bad.actual)}` : '';
    console.log(`[WL_AUDIT] ${event} ${verdict}${reason}`);
    write({ event, verdict, before, worker_response, after, checks });
    return verdict;
  };

  /** Uses made-up snapshots to check whether the audit itself compares correctly. */
  const runAuditDryRunSmokeTest = (): void => {
    const sample = (balance: number, xp: number): AuditSnapshot => ({
      user: { balance, xp, level: 1, reputation: 20, special_currency: 0 },
      employees: [],
      aircraft: [],
      inventory: [],
      ai: [],
      snapshot_states: { user: 'OK', employees: 'EMPTY', aircraft: 'EMPTY', inventory: 'EMPTY', ai: 'EMPTY' },
    });
    const [before, after] = [sample(100, 10), sample(125, 15)];
    const checks = [
      ...auditDeltaChecks(before, after, { balance: 25 }),
      auditRequiredDelta(before, after, 'player_xp', 5, ({ user }) => user?.xp),
    ];
    const response = { settlement: { net_earned: 25, xp_gained: 5 } };
    const verdict = record('SMOKE_TEST_DRY_RUN', before, response, after, checks);
    const about = { event: 'SMOKE_TEST', mode: 'DRY_RUN' };
    if (verdict === 'PASS') {
      console.log('[WL_AUDIT] SMOKE_TEST PASS long-flight validation ready');
      write({ ...about, verdict, note: 'fake snapshots and fake Worker response only; no game state changed' });
      return;
    }
    const failed = checks.find((check) => check.verdict !== 'PASS') ?? {
      field: 'comparison_engine',
      verdict: 'FAIL',
      actual: verdict,
    };
    console.log(`[WL_AUDIT] SMOKE_TEST FAIL ${failed.field}: ${shown(failed.actual ?? failed.verdict)}`);
    console.log(WARNING);
    write({ ...about, verdict: 'FAIL', checks: [failed] });
  };

  const runAuditSelfCheck = (): void => {
    if (!enabled) return;
    const { snapshot_states = {}, snapshot_errors = {} } = auditSnapshot();
    const checks: AuditCheck[] = sectionNames.map((field) =>
      snapshot_states[field] === 'ERROR'
        ? { field, verdict: 'FAIL', actual: snapshot_errors[field] }
        : { field, verdict: 'PASS', actual: snapshot_states[field] },
    );
    const guard = auditRequiredDelta({}, {}, 'missing_value_guard', 0, ({ user }) => user?.balance);
    checks.push({ ...guard, verdict: guard.verdict === 'SNAPSHOT_MISSING' ? 'PASS' : 'FAIL' });
    const failed = checks.find(isBad);
    console.log(failed ? `[WL_AUDIT] SELF_CHECK FAIL ${failed.field}: ${shown(failed.actual)}` : '[WL_AUDIT] SELF_CHECK PASS');
    write({ event: 'SELF_CHECK', verdict: failed ? 'FAIL' : 'PASS', checks });
    if (failed) console.log(WARNING);
    else runAuditDryRunSmokeTest();
  };

  return { start, auditSnapshot, recordAuditEvent: record, runAuditSelfCheck };
};
