/** Corrects saves when the program starts, but only those that this version of the game understands. */
import type { Database } from 'better-sqlite3';
import { errorText } from '../errorText.ts';
import {
  CURRENT_SAVE_SCHEMA_VERSION,
  isSaveSchemaVersionBlocking,
  resolveSaveSchemaVersion,
  type SaveSchemaVersionStatus,
} from './saveSchemaVersion.ts';

const ALL_SLOTS: readonly number[] = [1, 2, 3];

interface SlotFix {
  /** The name of the fix in log messages. */
  readonly label: string;
  /** Opens the save of a slot, or returns null when there is none. The connection is closed after `run`. */
  readonly openSlotDb: (slot: number) => Database | null;
  readonly run: (db: Database, slot: number) => void;
  readonly slots?: readonly number[];
  readonly logger?: Pick<Console, 'warn' | 'error'>;
  readonly currentVersion?: number;
}

interface SlotOutcome {
  readonly slot: number;
  readonly result: 'missing' | 'skipped' | 'ran' | 'failed';
  readonly versionStatus?: SaveSchemaVersionStatus;
  readonly reason?: string;
}

export const runOnCompatibleSlots = (fix: SlotFix): SlotOutcome[] =>
  (fix.slots ?? ALL_SLOTS).map((slot) => {
    const { label, openSlotDb, logger = console } = fix;
    let db: Database | null = null;
    try {
      db = openSlotDb(slot);
      return db ? runOnSlot(db, slot, fix) : { slot, result: 'missing' };
    } catch (error) {
      logger.error(`[Migration] slot${slot} ${label} 실패: ${errorText(error)}`);
      return { slot, result: 'failed', reason: errorText(error) };
    } finally {
      db?.close();
    }
  });

const runOnSlot = (db: Database, slot: number, fix: SlotFix): SlotOutcome => {
  const { label, run, logger = console, currentVersion = CURRENT_SAVE_SCHEMA_VERSION } = fix;
  const check = resolveSaveSchemaVersion(db, currentVersion);
  const { status, version, reason } = check;
  if (isSaveSchemaVersionBlocking(check)) {
    const details = `version=${version}, app=${currentVersion}${reason ? `, ${reason}` : ''}`;
    logger.error(
      `[Migration] slot${slot} ${label} 건너뜀 — 세이브 스키마 버전 ${status} (${details}). 이 슬롯의 데이터는 수정하지 않습니다.`,
    );
    return { slot, result: 'skipped', versionStatus: status, reason };
  }
  if (status === 'needsMigration') {
    logger.warn(
      `[Migration] slot${slot} ${label} 건너뜀 — 세이브 버전 ${version} < 앱 버전 ${currentVersion}. 마이그레이션 러너가 생기기 전까지는 보정을 실행하지 않습니다.`,
    );
    return { slot, result: 'skipped', versionStatus: status };
  }
  run(db, slot);
  return { slot, result: 'ran', versionStatus: status };
};
