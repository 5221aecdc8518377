/** The comparisons of the developers' audit. None of them judges anything yet. */
import type { AuditCheck, AuditSection, AuditSnapshot } from './wlAudit.ts';

const observe = (field: string): AuditCheck => ({ field, verdict: 'OBSERVE' });

/** The value that `read` finds must have changed by exactly this much. */
export const auditRequiredDelta = (
  _before: AuditSnapshot,
  _after: AuditSnapshot,
  field: string,
  _expected: number,
  _read: (snapshot: AuditSnapshot) => unknown,
): AuditCheck => observe(field);

export const auditEconomyBalanceSnapshot = (_before: AuditSnapshot, _after: AuditSnapshot, _balance: number): AuditCheck =>
  observe('economy.balance_after');

export const auditEconomyProgressSnapshot = (
  _before: AuditSnapshot,
  _after: AuditSnapshot,
  _economy: { readonly xp: number; readonly level: number },
): AuditCheck => observe('economy.progress_after');

export const auditUnchangedSection = (
  _before: AuditSnapshot,
  _after: AuditSnapshot,
  _section: AuditSection,
  field: string,
): AuditCheck => observe(field);

export const auditLastMaintenanceMapping = (_after: AuditSnapshot, _instanceId: string, _serverHobbs: number): AuditCheck =>
  observe('last_maintenance_hobbs');

export const auditDeltaChecks = (
  _before: AuditSnapshot,
  _after: AuditSnapshot,
  _expected: { readonly balance?: number; readonly activePhase?: string },
): readonly AuditCheck[] => [];

/** Over the mechanics at work: the sum and the largest value of one skill. */
export const auditMechanicSkillSum = (
  _snapshot: AuditSnapshot,
  _skillId: string,
): { readonly sum: number; readonly max: number } => ({ sum: 0, max: 0 });
