/** Keeps one report of a failed synchronisation for each account until the game server has acknowledged it. */
import type { LocalDiagnostics } from './localDiagnostics.ts';
import type { DiagnosticErrorContext } from './serverFailures.ts';

export interface SyncFailureReporter {
  /** Without an account, or while a report of it is waiting, nothing is kept. */
  record(account: number | undefined, code: string, stage: string, detail?: Partial<DiagnosticErrorContext>): void;
  /** What every request of the account carries while its report is waiting. */
  headers(account: number | undefined): Readonly<Record<string, string>>;
  acknowledge(account: number | undefined, id: unknown): void;
}

/** Reports nothing yet. */
export const createSyncFailureReporter = (_journal: Pick<LocalDiagnostics, 'events' | 'record'>): SyncFailureReporter => ({
  record: () => undefined,
  headers: () => ({}),
  acknowledge: () => undefined,
});
