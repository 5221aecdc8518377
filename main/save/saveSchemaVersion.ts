/** Reads which version of the game has written a save, and decides whether this one may open it. */
import type { Database } from 'better-sqlite3';
import { errorText } from '../errorText.ts';
import { readValueHiddenFromPage, writeValueHiddenFromPage } from './gameProgressValues.ts';
import { isTableWhole } from './judgeSaveDamage.ts';

/** Raise this number only together with a new migration step in `registeredSteps.ts`. */
export const CURRENT_SAVE_SCHEMA_VERSION: number = 1;
export const BASELINE_SAVE_SCHEMA_VERSION: number = 1;

const SAVE_SCHEMA_VERSION_MIGRATION = `ALTER TABLE user_status ADD COLUMN save_schema_version INTEGER NOT NULL DEFAULT ${BASELINE_SAVE_SCHEMA_VERSION}`;

export type SaveSchemaVersionStatus = 'compatible' | 'needsMigration' | 'newerThanApp' | 'invalid';

interface SaveSchemaVersionCheck {
  readonly status: SaveSchemaVersionStatus;
  readonly version: number | null;
  /** The version that this program writes, with which `version` was compared. */
  readonly currentVersion: number;
  readonly rowExists: boolean;
  /** Whether the save's version was wrong, and has been corrected in the save. */
  readonly normalized: boolean;
  readonly reason?: string;
}

const classifySaveSchemaVersion = (version: unknown, currentVersion: number): SaveSchemaVersionStatus => {
  if (typeof version !== 'number' || !Number.isInteger(version)) return 'invalid';
  if (version === currentVersion) return 'compatible';
  return version < currentVersion ? 'needsMigration' : 'newerThanApp';
};

export const isSaveSchemaVersionBlocking = ({ status }: SaveSchemaVersionCheck): boolean =>
  status === 'newerThanApp' || status === 'invalid';

export const ensureSaveSchemaVersionColumn = (db: Database): void => {
  try {
    db.exec(SAVE_SCHEMA_VERSION_MIGRATION);
  } catch {
    // Usually, the column can't be added because it exists already. Any other fault shows when the column is read.
  }
};

export const writeSaveSchemaVersion = (db: Database, version: number): boolean => {
  try {
    db.prepare('UPDATE user_status SET save_schema_version = ? WHERE id = 1').run(version);
    return true;
  } catch {
    // The caller reports the failure in the `reason` of its result.
    return false;
  }
};

/**
 * The key under which the save stores its version a second time. Without this copy, one wrong byte could make the save look like
 * that of a later version, which the program refuses to open.
 */
const VERSION_KEY = '@schema-version';

export const noteSaveSchemaVersion = (db: Database, version = CURRENT_SAVE_SCHEMA_VERSION): void =>
  writeValueHiddenFromPage(db, VERSION_KEY, `${version}`);

const readNotedVersion = (db: Database): number => {
  try {
    // In a forged save, reading the table might never end.
    if (isTableWhole(db, 'game_progress')) return Number(readValueHiddenFromPage(db, VERSION_KEY) ?? Number.NaN);
  } catch {
    // Then the save counts as one without this entry, as older saves are.
  }
  return Number.NaN;
};

export const resolveSaveSchemaVersion = (db: Database, currentVersion = CURRENT_SAVE_SCHEMA_VERSION): SaveSchemaVersionCheck => {
  ensureSaveSchemaVersionColumn(db);
  const invalid = (rowExists: boolean, reason: string): SaveSchemaVersionCheck => ({
    status: 'invalid',
    version: null,
    currentVersion,
    rowExists,
    normalized: false,
    reason,
  });
  const correct = (reason: string, right = BASELINE_SAVE_SCHEMA_VERSION): SaveSchemaVersionCheck => {
    const normalized = writeSaveSchemaVersion(db, right);
    return {
      status: classifySaveSchemaVersion(right, currentVersion),
      version: right,
      currentVersion,
      rowExists: true,
      normalized,
      reason: normalized ? reason : `${reason} (기록 실패, 메모리상으로만 적용)`,
    };
  };

  let row: { value: unknown } | undefined;
  try {
    row = db.prepare<[], { value: unknown }>('SELECT save_schema_version AS value FROM user_status WHERE id = 1').get();
  } catch (error) {
    return invalid(false, `save_schema_version 조회 실패: ${errorText(error)}`);
  }
  if (!row) return { status: 'compatible', version: null, currentVersion, rowExists: false, normalized: false };
  if (row.value === null) return correct(`save_schema_version이 NULL이라 ${BASELINE_SAVE_SCHEMA_VERSION}로 보정`);

  const version = readNumber(row.value);
  const noted = readNotedVersion(db);
  if (!(version <= currentVersion) && noted >= BASELINE_SAVE_SCHEMA_VERSION && noted <= currentVersion) {
    return correct(`save_schema_version=${row.value}이 따로 기록된 버전(${noted})과 달라 보정`, noted);
  }
  if (!Number.isInteger(version)) {
    return invalid(true, `save_schema_version 값을 정수로 해석할 수 없음: ${JSON.stringify(row.value)}`);
  }
  if (version < BASELINE_SAVE_SCHEMA_VERSION) {
    return correct(`save_schema_version=${version}이 기준(${BASELINE_SAVE_SCHEMA_VERSION}) 미만이라 보정`);
  }
  const status = classifySaveSchemaVersion(version, currentVersion);
  return { status, version, currentVersion, rowExists: true, normalized: false };
};

const readNumber = (value: unknown): number => {
  if (typeof value === 'number') return value;
  return typeof value === 'string' && value.trim() !== '' ? Number(value) : Number.NaN;
};

const describeSaveSchemaVersionProblem = (check: SaveSchemaVersionCheck, slot: number | null): string => {
  const { status, version, currentVersion, reason = '원인 불명' } = check;
  const subject = slot === null ? '세이브' : `슬롯 ${slot} 세이브`;
  if (status === 'newerThanApp') {
    return `[save] ${subject}의 스키마 버전(${version})이 현재 앱이 지원하는 버전(${currentVersion})보다 높습니다. 더 최신 버전의 앱에서 만들어진 세이브이므로, 데이터가 손상되는 것을 막기 위해 로딩을 중단합니다. 앱을 최신 버전으로 업데이트한 뒤 다시 실행하세요.`;
  }
  if (status === 'invalid') return `[save] ${subject}의 스키마 버전을 확인할 수 없어 로딩을 중단합니다. (${reason})`;
  return `[save] ${subject} 스키마 버전 상태: ${status} (version=${version}, current=${currentVersion})`;
};

/** Thrown when this program must not open the save, because its version is later or can't be read. */
export class SaveSchemaVersionError extends Error {
  override readonly name = 'SaveSchemaVersionError';
  readonly check: SaveSchemaVersionCheck;
  readonly slot: number | null;

  constructor(check: SaveSchemaVersionCheck, slot: number | null) {
    super(describeSaveSchemaVersionProblem(check, slot));
    this.check = check;
    this.slot = slot;
  }
}

/** Returns the version to migrate from, or null when the save may be used as it is. Throws when this program must not open it. */
export const checkSaveSchemaVersion = (db: Database): number | null => {
  const check = resolveSaveSchemaVersion(db);
  if (isSaveSchemaVersionBlocking(check)) {
    const problem = new SaveSchemaVersionError(check, null);
    console.error(problem.message);
    throw problem;
  }
  if (check.normalized) console.warn(`[save] ${check.reason}`);
  return check.status === 'needsMigration' ? (check.version ?? CURRENT_SAVE_SCHEMA_VERSION) : null;
};
