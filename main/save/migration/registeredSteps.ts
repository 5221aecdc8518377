/** Every migration step that the game has ever had, oldest first. Players come from any of these versions. */
import type { MigrationStep } from './migrationStep.ts';

export const SAVE_MIGRATION_STEPS: readonly MigrationStep[] = [];
