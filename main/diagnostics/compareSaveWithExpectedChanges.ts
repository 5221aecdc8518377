/** Compares snapshots of the save for the developers' audit. A check never passes if one of its values can't be read. */
import { employeeSkillShape } from '../../rules/records/staffShapes.ts';
import { fittingEntries, parseAndCheckJson } from '../../rules/valueShapes.ts';
import { isNumber } from '../readUntypedValues.ts';

export type AuditVerdict = 'PASS' | 'FAIL' | 'OBSERVE' | 'INVALID_AUDIT';

export interface AuditCheck {
  readonly field: string;
  readonly verdict: AuditVerdict | 'SNAPSHOT_MISSING';
  readonly expected?: unknown;
  readonly actual?: unknown;
  readonly note?: string;
}

type Row = Readonly<Record<string, unknown>>;
export type ComparedSavePart = 'user' | 'employees' | 'aircraft' | 'inventory' | 'ai';

/** The parts of the save that the developers' audit compares. Empty in a packaged game. */
export interface AuditSnapshot {
  readonly user?: Row;
  readonly employees?: readonly Row[];
  readonly aircraft?: readonly Row[];
  readonly inventory?: readonly Row[];
  readonly ai?: readonly Row[];
  readonly snapshot_states?: Readonly<Partial<Record<ComparedSavePart, 'OK' | 'EMPTY' | 'ERROR'>>>;
  readonly snapshot_errors?: Readonly<Partial<Record<ComparedSavePart, string>>>;
}

/**
 * Returns a check with the verdict "SNAPSHOT_MISSING" for the first section that is unreadable, or null when all are readable.
 */
export const auditSnapshotIssue = (snapshot: AuditSnapshot, sections: readonly ComparedSavePart[]): AuditCheck | null => {
  const field = sections.find((section) => snapshot.snapshot_states?.[section] === 'ERROR');
  if (!field) return null;
  return { field, verdict: 'SNAPSHOT_MISSING', actual: snapshot.snapshot_errors?.[field] ?? 'snapshot unavailable' };
};

/** Returns a check named `field` with the verdict "SNAPSHOT_MISSING" if the section is unreadable in a snapshot, else null. */
const issueOf = (field: string, section: ComparedSavePart, ...snapshots: readonly AuditSnapshot[]): AuditCheck | null => {
  const issue = snapshots.map((snapshot) => auditSnapshotIssue(snapshot, [section])).find(Boolean);
  return issue ? { ...issue, field } : null;
};

const compare = (field: string, expected: unknown, actual: unknown, passes: boolean): AuditCheck => ({
  field,
  verdict: passes ? 'PASS' : 'FAIL',
  expected,
  actual,
});

/** Checks that a value has changed by `expected`. Tiny differences are allowed, because decimals don't add up exactly. */
export const auditRequiredDelta = (
  before: AuditSnapshot,
  after: AuditSnapshot,
  field: string,
  expected: number,
  read: (snapshot: AuditSnapshot) => unknown,
): AuditCheck => {
  const issue = issueOf(field, 'user', before, after);
  if (issue) return issue;
  const [from, to] = [read(before), read(after)];
  if (!isNumber(from) || !isNumber(to)) {
    return { field, verdict: 'SNAPSHOT_MISSING', expected, actual: { before: from, after: to } };
  }
  return compare(field, expected, to - from, Math.abs(to - from - expected) < 1e-6);
};

export const auditEconomyBalanceSnapshot = (before: AuditSnapshot, after: AuditSnapshot, balance: number): AuditCheck => {
  const field = 'economy.balance_after';
  const actual = after.user?.balance;
  return issueOf(field, 'user', before, after) ?? compare(field, balance, actual, actual === balance);
};

export const auditEconomyProgressSnapshot = (
  before: AuditSnapshot,
  after: AuditSnapshot,
  { xp, level }: { readonly xp: number; readonly level: number },
): AuditCheck => {
  const field = 'economy.progress_after';
  const actual = { xp: after.user?.xp, level: after.user?.level };
  return (
    issueOf(field, 'user', before, after) ?? compare(field, { xp, level }, actual, actual.xp === xp && actual.level === level)
  );
};

export const auditLastMaintenanceMapping = (after: AuditSnapshot, instanceId: string, serverHobbs: number): AuditCheck => {
  const field = 'last_maintenance_hobbs';
  const issue = issueOf(field, 'aircraft', after);
  if (issue) return issue;
  const stored = after.aircraft?.find(({ server_instance_id }) => server_instance_id === instanceId)?.last_maintenance_at;
  const actual = Number.parseFloat(String(stored));
  if (!Number.isFinite(actual)) return { field, verdict: 'SNAPSHOT_MISSING', expected: serverHobbs, actual: stored };
  const note = 'local last_maintenance_at parsed only for Worker hobbs comparison';
  return { ...compare(field, serverHobbs, actual, Math.abs(actual - serverHobbs) < 0.005), note };
};

export const auditDeltaChecks = (
  before: AuditSnapshot,
  after: AuditSnapshot,
  { balance, activePhase }: { readonly balance?: number; readonly activePhase?: string },
): readonly AuditCheck[] => {
  const checks: AuditCheck[] = [];
  if (balance !== undefined) checks.push(auditRequiredDelta(before, after, 'balance', balance, ({ user }) => user?.balance));
  if (activePhase !== undefined) {
    const field = 'activeMission.phase';
    const actual = after.user?.active_mission_phase ?? null;
    const missing: AuditCheck | null =
      actual === null ? { field, verdict: 'SNAPSHOT_MISSING', expected: activePhase, actual } : null;
    checks.push(issueOf(field, 'user', before, after) ?? missing ?? compare(field, activePhase, actual, actual === activePhase));
  }
  return checks;
};

const skillValue = (skills: unknown, skillId: string): number =>
  parseAndCheckJson(skills, fittingEntries(employeeSkillShape))?.find(({ skill_id }) => skill_id === skillId)?.value ?? 0;

/** Returns the sum and the largest value of one skill among the mechanics of all airports. Unassigned ones don't count. */
export const auditMechanicSkillSum = (
  { employees = [] }: AuditSnapshot,
  skillId: string,
): { readonly sum: number; readonly max: number } => {
  const values = employees
    .filter(({ role, assigned_icao }) => role === 'MECHANIC' && typeof assigned_icao === 'string')
    .map(({ skills }) => skillValue(skills, skillId));
  return { sum: values.reduce((sum, value) => sum + value, 0), max: Math.max(0, ...values) };
};

/** Returns the sum of all dispatchers' experience. */
export const sumDispatcherXp = ({ employees = [] }: AuditSnapshot): number =>
  employees.reduce((sum, { role, current_xp }) => sum + (role === 'DISPATCHER' ? Number(current_xp) : 0), 0);
