/** Lists all migration steps, oldest first. None may be removed, because players may update from any earlier version. */
import type { MigrationStep } from './migrationStep.ts';

export const SAVE_MIGRATION_STEPS: readonly MigrationStep[] = [];
