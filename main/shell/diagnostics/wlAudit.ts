/** For developers: compares the save before and after an operation with what the server answered. */

export type AuditVerdict = 'PASS' | 'FAIL' | 'OBSERVE' | 'INVALID_AUDIT';

export interface AuditCheck {
  readonly field: string;
  readonly verdict: AuditVerdict | 'SNAPSHOT_MISSING';
  readonly expected?: unknown;
  readonly actual?: unknown;
  readonly note?: string;
}

type Row = Readonly<Record<string, unknown>>;
export type AuditSection = 'user' | 'employees' | 'aircraft' | 'inventory' | 'ai';

/** Empty in a packaged build. */
export interface AuditSnapshot {
  readonly user?: Row;
  readonly employees?: readonly Row[];
  readonly aircraft?: readonly Row[];
  readonly inventory?: readonly Row[];
  readonly ai?: readonly Row[];
  readonly snapshot_states?: Readonly<Partial<Record<AuditSection, 'OK' | 'EMPTY' | 'ERROR'>>>;
  readonly snapshot_errors?: Readonly<Partial<Record<AuditSection, string>>>;
}

export interface WlAudit {
  /** Gives the path of the log, or null when there is none. */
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

/** Writes nothing yet. */
export const createWlAudit = (): WlAudit => ({
  start: () => null,
  auditSnapshot: () => ({}),
  recordAuditEvent: () => 'OBSERVE',
  runAuditSelfCheck: () => undefined,
});
