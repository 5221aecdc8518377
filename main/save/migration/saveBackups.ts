/** Makes an encrypted backup of the save before a migration, and keeps only the newest five. */
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../../desktop/system/retryWhileInUse.ts';
import { errorText } from '../../errorText.ts';
import { checkSaveFile } from '../saveChecks.ts';
import type { SaveCipher } from '../saveCipher.ts';
import { removeDatabaseFile } from '../saveFiles.ts';

const MAX_SAVE_BACKUPS = 5;
const BACKUP_DIR_NAME = 'backups';

/**
 * The names of backups, such as "game_state.schema1.20260131T094500123.wlbak". A second backup in the same millisecond has "-1"
 * before the ending.
 */
const BACKUP_NAME_PATTERN = /^game_state\.schema(\d+)\.(\d{8}T\d{9})(?:-(\d+))?\.wlbak$/;

/** The names of the unencrypted copies that exist only while a backup is made. */
export const BACKUP_TEMP_PATTERN = /^game_state\.backup-(?:src|verify)\.[\w-]+\.db$/;

interface SaveBackup {
  readonly name: string;
  readonly path: string;
  readonly schemaVersion: number;
  readonly sortKey: string;
}

/** Returns the backups, the newest first. */
export const listBackups = (backupDir: string): SaveBackup[] => {
  let names: string[];
  try {
    names = readdirSync(backupDir);
  } catch {
    // If the folder is missing or can't be read, there are no backups to list.
    return [];
  }
  const backups = names.flatMap((name) => {
    const [, schemaVersion, time, attempt = '0'] = BACKUP_NAME_PATTERN.exec(name) ?? [];
    if (!time) return [];
    const sortKey = `${time}-${attempt.padStart(6, '0')}`;
    return [{ name, path: path.join(backupDir, name), schemaVersion: Number(schemaVersion), sortKey }];
  });
  return backups.sort((a, b) => (a.sortKey < b.sortKey ? 1 : -1));
};

/** Deletes all but the newest `keep` backups, and returns the names of the deleted ones. */
export const pruneOldBackups = (backupDir: string, keep = MAX_SAVE_BACKUPS): string[] => {
  const old = keep < 0 ? [] : listBackups(backupDir).slice(keep);
  return old.flatMap((backup) => {
    try {
      rmSync(backup.path);
      return [backup.name];
    } catch {
      // If a backup can't be deleted now, the next backup tries again.
      return [];
    }
  });
};

interface SaveBackupOptions {
  /** The save. It must not be open, and its `-wal` file must be empty. */
  readonly sourcePath: string;
  readonly slotDir: string;
  readonly schemaVersion: number;
  readonly cipher: SaveCipher;
  readonly openDb: (dbPath: string) => Database;
  readonly maxBackups?: number;
  readonly now?: () => number;
  readonly uniqueId?: () => string;
}

type SaveBackupResult =
  | { readonly ok: true; readonly path: string; readonly pruned: readonly string[] }
  | { readonly ok: false; readonly reason: string };

/**
 * Makes ids for the names of temporary copies. They contain the process id, so that they differ from those of a killed process.
 */
export const createUniqueId = (): (() => string) => {
  let count = 0;
  return () => {
    count += 1;
    return `${process.pid}-${count}`;
  };
};

const nextBackupId = createUniqueId();

/** Makes a backup, and checks that it can be decrypted and is intact. */
export const createSaveBackup = (options: SaveBackupOptions): SaveBackupResult => {
  const { sourcePath, slotDir, schemaVersion, cipher, openDb, maxBackups, now = Date.now, uniqueId = nextBackupId } = options;
  const id = uniqueId();
  const sourceCopy = path.join(slotDir, `game_state.backup-src.${id}.db`);
  const decryptedCopy = path.join(slotDir, `game_state.backup-verify.${id}.db`);
  const backupDir = path.join(slotDir, BACKUP_DIR_NAME);
  let sealedCopy: string | null = null;
  const requireSound = (dbPath: string, failure: string): void => {
    const check = checkSaveFile(dbPath, openDb, { structureOnly: true });
    if (!check.ok) throw new Error(`${failure}: ${check.reason}`);
  };

  try {
    if (!existsSync(sourcePath)) throw new Error(`백업할 원본이 없음: ${sourcePath}`);
    const size = during('원본 스냅샷 실패', () => {
      copyFileSync(sourcePath, sourceCopy);
      return statSync(sourceCopy).size;
    });
    if (size === 0) throw new Error('원본 파일 크기가 0');
    requireSound(sourceCopy, '원본 스냅샷 검증 실패');

    during('백업 디렉터리 생성 실패', () => mkdirSync(backupDir, { recursive: true }));
    const backupPath = findFreePath(backupDir, schemaVersion, new Date(now()));
    const sealed = `${backupPath}.tmp`;
    sealedCopy = sealed;
    during('백업 암호화 실패', () => writeFileSync(sealed, cipher.encryptBuffer(readFileSync(sourceCopy)), { flush: true }));
    during('백업 복호화 검증 실패', () => writeFileSync(decryptedCopy, cipher.decryptBuffer(readFileSync(sealed))));
    const decryptedSize = during('복호화 결과 확인 실패', () => statSync(decryptedCopy).size);
    if (decryptedSize !== size) throw new Error(`복호화 결과 크기 불일치: 원본 ${size}, 복호화 ${decryptedSize}`);
    requireSound(decryptedCopy, '복호화 결과 검증 실패');

    during('백업 파일 확정 실패', () => moveFile(sealed, backupPath));
    return { ok: true, path: backupPath, pruned: pruneOldBackups(backupDir, maxBackups) };
  } catch (error) {
    return { ok: false, reason: errorText(error) };
  } finally {
    removeDatabaseFile(sourceCopy);
    removeDatabaseFile(decryptedCopy);
    if (sealedCopy) removeDatabaseFile(sealedCopy);
  }
};

const during = <Answer>(failure: string, work: () => Answer): Answer => {
  try {
    return work();
  } catch (error) {
    throw new Error(`${failure}: ${errorText(error)}`, { cause: error });
  }
};

const findFreePath = (backupDir: string, schemaVersion: number, time: Date): string => {
  const start = path.join(backupDir, `game_state.schema${schemaVersion}.${localTimestamp(time)}`);
  for (let attempt = 0; attempt < 100; attempt += 1) {
    const backupPath = `${start}${attempt ? `-${attempt}` : ''}.wlbak`;
    if (!existsSync(backupPath)) return backupPath;
  }
  throw new Error('백업 파일명 충돌을 회피하지 못함');
};

const localTimestamp = (time: Date): string => {
  const digits = (value: number, length = 2): string => String(value).padStart(length, '0');
  const day = [time.getFullYear(), digits(time.getMonth() + 1), digits(time.getDate())];
  const hour = [digits(time.getHours()), digits(time.getMinutes()), digits(time.getSeconds()), digits(time.getMilliseconds(), 3)];
  return `${day.join('')}T${hour.join('')}`;
};
