/** Takes down how the missions stand at this moment. */

/** The fields of a mission that help to explain a failure. */
export type MissionDiagnosticState = Readonly<Record<string, string | number | boolean | null>>;

export interface MissionDiagnosticSnapshot {
  readonly player: MissionDiagnosticState | null;
  readonly ai: readonly MissionDiagnosticState[];
  readonly errors: readonly ('SAVE_NOT_OPEN' | 'PLAYER_SNAPSHOT_FAILED' | 'AI_SNAPSHOT_FAILED')[];
}

/** Also adds the snapshot to the mission history. The autonomous missions are included unless told otherwise. */
export type CaptureMissionDiagnosticState = (includeAi?: boolean) => MissionDiagnosticSnapshot;

/** Sees no save yet. */
export const createCaptureMissionDiagnosticState = (): CaptureMissionDiagnosticState => () => ({
  player: null,
  ai: [],
  errors: ['SAVE_NOT_OPEN'],
});
