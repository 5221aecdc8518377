/** Runs migration steps, each of which brings a save from one schema version to the next. */
import type { Database } from 'better-sqlite3';
import { errorText } from '../../errorText.ts';
import { noteSaveSchemaVersion } from '../saveSchemaVersion.ts';
import { ensureGameProgressSchema } from '../schema/gameStateTables.ts';

export interface MigrationStep {
  readonly fromVersion: number;
  /** Always `fromVersion` + 1. */
  readonly toVersion: number;
  /** The name of the step in log messages. */
  readonly name?: string;
  /**
   * Runs inside a transaction on a copy of the save. If it throws, the save stays as it was. A save that was rebuilt after damage
   * has today's tables already, so the step must not fail because of them.
   */
  readonly migrate: (db: Database) => void;
  /** Checks the migrated copy. If it returns false, the step is undone. */
  readonly validate?: (db: Database) => boolean;
}

type MigrationChain =
  { readonly ok: true; readonly chain: readonly MigrationStep[] } | { readonly ok: false; readonly missingFrom: number };

export const resolveMigrationChain = (steps: readonly MigrationStep[], from: number, target: number): MigrationChain => {
  const chain: MigrationStep[] = [];
  for (let version = from; version < target; version += 1) {
    const next = steps.find((step) => step.fromVersion === version && step.toVersion === version + 1);
    if (!next) return { ok: false, missingFrom: version };
    chain.push(next);
  }
  return { ok: true, chain };
};

export type StepsResult =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly code: 'migrationStepFailed' | 'rollbackFailed';
      readonly reason: string;
      readonly failedStep: string;
    };

/** Runs each step in its own transaction. If one fails, the steps before it stay in the copy. */
export const runStepsOnTempDb = (
  db: Database,
  chain: readonly MigrationStep[],
  logger: Pick<Console, 'log'>,
  slot: number,
): StepsResult => {
  for (const step of chain) {
    const failedStep = step.name ?? `${step.fromVersion}→${step.toVersion}`;
    const fail = (code: 'migrationStepFailed' | 'rollbackFailed', reason: string): StepsResult => ({
      ok: false,
      code,
      reason,
      failedStep,
    });
    try {
      db.exec('BEGIN');
    } catch (error) {
      return fail('migrationStepFailed', `트랜잭션 시작 실패: ${errorText(error)}`);
    }
    try {
      step.migrate(db);
      if (step.validate?.(db) === false) throw new Error('단계 validate()가 false를 반환');
      db.prepare('UPDATE user_status SET save_schema_version = ? WHERE id = 1').run(step.toVersion);
      ensureGameProgressSchema(db);
      noteSaveSchemaVersion(db, step.toVersion);
      db.exec('COMMIT');
      logger.log(`[migration] slot${slot} 단계 ${failedStep} 완료`);
    } catch (error) {
      const reason = errorText(error);
      try {
        // Some errors have already ended the transaction.
        if (db.inTransaction) db.exec('ROLLBACK');
      } catch (rollbackError) {
        return fail('rollbackFailed', `단계 ${failedStep} 실패(${reason}) 후 ROLLBACK도 실패: ${errorText(rollbackError)}`);
      }
      return fail('migrationStepFailed', `단계 ${failedStep} 실패: ${reason}`);
    }
  }
  return { ok: true };
};
