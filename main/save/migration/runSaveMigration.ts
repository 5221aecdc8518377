/**
 * Migrates a save from an older schema version. The steps run on a copy, which replaces the save only after the copy has passed
 * its check and an encrypted backup exists.
 */
import { copyFileSync, existsSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { errorText } from '../../errorText.ts';
import type { SaveCipher } from '../saveCipher.ts';
import { closeQuietly, removeDatabaseFile } from '../saveFiles.ts';
import { BASELINE_SAVE_SCHEMA_VERSION, CURRENT_SAVE_SCHEMA_VERSION } from '../saveSchemaVersion.ts';
import { checkIntegrityOfClosedSave, writeWalIntoDatabase } from '../walFile.ts';
import { atomicReplace } from './atomicReplace.ts';
import { type MigrationStep, resolveMigrationChain, runStepsOnTempDb, type StepsResult } from './migrationStep.ts';
import { recoverSlotSave } from './recoverFromInterruptedMigration.ts';
import { createSaveBackup, createUniqueId } from './saveBackups.ts';

type MigrationCode =
  | 'recoveryRequired'
  | 'invalidSave'
  | 'newerThanApp'
  | 'migrationStepMissing'
  | 'backupFailed'
  | 'tempCopyFailed'
  | 'migrationStepFailed'
  | 'rollbackFailed'
  | 'integrityCheckFailed'
  | 'atomicReplaceFailed';

interface Success {
  readonly ok: true;
  readonly fromVersion: number;
  readonly toVersion: number;
  readonly stepsRun: number;
  /** Absent when there was nothing to migrate. */
  readonly backupPath?: string;
}

interface Fault {
  readonly ok: false;
  readonly code: MigrationCode;
  readonly reason: string;
  readonly failedStep?: string;
}

type MigrationResult = Success | (Fault & { readonly fromVersion: number; readonly targetVersion: number });

interface MigrationOptions {
  readonly slot: number;
  readonly slotDir: string;
  readonly cipher: SaveCipher;
  readonly fromVersion: number;
  readonly steps: readonly MigrationStep[];
  readonly openDb: (dbPath: string) => Database;
  readonly openReadOnlyDb: (dbPath: string) => Database;
  readonly targetVersion?: number;
  readonly logger?: Pick<Console, 'log' | 'warn' | 'error'>;
  readonly now?: () => number;
  readonly maxBackups?: number;
  readonly uniqueId?: () => string;
}

const nextMigrationId = createUniqueId();

/** To be called while no connection to the save is open. */
export const runSaveMigration = (options: MigrationOptions): MigrationResult => {
  const { slot, fromVersion, targetVersion = CURRENT_SAVE_SCHEMA_VERSION, logger = console } = options;
  const result = migrate({ ...options, targetVersion, logger });
  if (result.ok) return result;
  const step = result.failedStep === undefined ? '' : ` step=${result.failedStep}`;
  logger.error(
    `[migration] slot${slot} 실패 code=${result.code} from=${fromVersion} target=${targetVersion}${step} — ${result.reason}`,
  );
  return { ...result, fromVersion, targetVersion };
};

type Migration = MigrationOptions & Required<Pick<MigrationOptions, 'targetVersion' | 'logger'>>;

const fault = (code: MigrationCode, reason: string): Fault => ({ ok: false, code, reason });

const migrate = (migration: Migration): Success | Fault => {
  const { slot, slotDir, fromVersion, steps, openReadOnlyDb, targetVersion, logger } = migration;
  const recovery = recoverSlotSave({ slotDir, openDb: openReadOnlyDb });
  if (!recovery.ok) return fault(recovery.code, `${recovery.reason} (후보: ${recovery.candidates.join(', ')})`);
  if (recovery.action !== 'noAction') {
    logger.warn(`[migration] slot${slot} 잔여 파일 처리: ${recovery.action} — ${recovery.notes.join('; ')}`);
  }

  if (!Number.isInteger(fromVersion) || fromVersion < BASELINE_SAVE_SCHEMA_VERSION) {
    return fault('invalidSave', `세이브 버전이 유효하지 않음: ${fromVersion}`);
  }
  if (fromVersion > targetVersion) {
    return fault('newerThanApp', `세이브 버전(${fromVersion})이 앱 버전(${targetVersion})보다 높음`);
  }
  if (fromVersion === targetVersion) return { ok: true, fromVersion, toVersion: targetVersion, stepsRun: 0 };
  const resolved = resolveMigrationChain(steps, fromVersion, targetVersion);
  if (!resolved.ok) {
    const missing = `${resolved.missingFrom}→${resolved.missingFrom + 1}`;
    return fault(
      'migrationStepMissing',
      `${missing} 마이그레이션 단계가 등록되어 있지 않아 ${fromVersion}→${targetVersion}를 순차 실행할 수 없음`,
    );
  }

  const livePath = path.join(slotDir, 'game_state.db');
  if (!existsSync(livePath)) return fault('invalidSave', `원본 세이브가 없음: ${livePath}`);
  // Only the database file itself is copied, for the backup and for the migration. So the changes in its `-wal` file must first
  // be written into it.
  const log = writeWalIntoDatabase(livePath);
  if (!log.ok) return fault('backupFailed', log.reason);
  const backup = createSaveBackup({
    sourcePath: livePath,
    slotDir,
    schemaVersion: fromVersion,
    cipher: migration.cipher,
    openDb: openReadOnlyDb,
    maxBackups: migration.maxBackups,
    now: migration.now,
  });
  if (!backup.ok) return fault('backupFailed', backup.reason);
  const pruned = backup.pruned.length > 0 ? ` (오래된 백업 ${backup.pruned.length}개 정리)` : '';
  logger.log(`[migration] slot${slot} 백업 생성: ${backup.path}${pruned}`);

  const replaced = replaceByMigratedCopy(migration, livePath, resolved.chain);
  if (!replaced.ok) return replaced;
  const stepsRun = resolved.chain.length;
  logger.log(`[migration] slot${slot} ${fromVersion}→${targetVersion} 완료 (단계 ${stepsRun}개)`);
  return { ok: true, fromVersion, toVersion: targetVersion, stepsRun, backupPath: backup.path };
};

const replaceByMigratedCopy = (
  migration: Migration,
  livePath: string,
  chain: readonly MigrationStep[],
): { readonly ok: true } | Fault => {
  const { slotDir, openReadOnlyDb, targetVersion, uniqueId = nextMigrationId } = migration;
  const id = uniqueId();
  const workingPath = path.join(slotDir, `game_state.migrating.${id}.db`);
  try {
    const steps = migrateCopy(migration, livePath, workingPath, chain);
    if (!steps.ok) return steps;
    // Closing the copy should have emptied its `-wal` file, but that fails when the disk is full.
    const log = writeWalIntoDatabase(workingPath);
    const check = log.ok ? checkIntegrityOfClosedSave(workingPath, openReadOnlyDb, { expectedVersion: targetVersion }) : log;
    if (!check.ok) return fault('integrityCheckFailed', `임시 파일 검증 실패: ${check.reason}`);
    const setAsidePath = path.join(slotDir, `game_state.pre-migration.${id}.db`);
    return atomicReplace(livePath, workingPath, setAsidePath, openReadOnlyDb, targetVersion);
  } finally {
    removeDatabaseFile(workingPath);
  }
};

const migrateCopy = (
  { openDb, logger, slot }: Migration,
  livePath: string,
  workingPath: string,
  chain: readonly MigrationStep[],
): StepsResult | Fault => {
  try {
    copyFileSync(livePath, workingPath);
  } catch (error) {
    return fault('tempCopyFailed', `임시 사본 생성 실패: ${errorText(error)}`);
  }
  let db: Database;
  try {
    db = openDb(workingPath);
  } catch (error) {
    return fault('tempCopyFailed', `임시 사본을 열지 못함: ${errorText(error)}`);
  }
  try {
    return runStepsOnTempDb(db, chain, logger, slot);
  } finally {
    closeQuietly(db);
  }
};
