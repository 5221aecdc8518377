/** Follows the player's flight and the autonomous missions event by event, a history for each account. */

export type MissionKind = 'PLAYER' | 'AI';

export interface MissionDiagnosticHistory {
  /** Does nothing without an account. Never fails its caller. */
  record(account: string | null, kind: MissionKind, id: string, event: string, state: unknown): void;
}

/** Keeps nothing yet. */
export const createMissionDiagnosticHistory = (_path: string): MissionDiagnosticHistory => ({ record: () => undefined });
