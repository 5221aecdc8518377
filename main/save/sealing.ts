/**
 * Seals the save databases when the program ends, so that only encrypted packages are left. If a step fails, the unsealed file
 * stays, and the next start uses it.
 */
import { existsSync, linkSync, mkdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { retryWhileInUse } from '../../desktop/system/retryWhileInUse.ts';
import { errorText } from '../errorText.ts';
import { removeAbandonedFiles } from './abandonedFiles.ts';
import { isDatabaseReadable, isReadableOnDisk } from './judgeSaveDamage.ts';
import type { SaveCipher } from './saveCipher.ts';
import type { SaveDatabaseConnections } from './saveDatabaseConnections.ts';
import {
  closeQuietly,
  openSaveFileReadWrite,
  packagePathOf,
  previousPackagePathOf,
  SAVE_NAMES,
  type SaveName,
} from './saveFiles.ts';
import { checkpointTruncate } from './walFile.ts';

type Stage = 'open' | 'vacuum' | 'checkpoint' | 'close' | 'encrypt';

type FinalizeResult =
  | { readonly ok: true; readonly action: 'noPlaintext'; readonly removedOrphanSidecars: boolean }
  | { readonly ok: true; readonly action: 'encrypted' }
  | { readonly ok: false; readonly stage: Stage; readonly reason: string };

type Logger = Pick<Console, 'warn' | 'error'>;

export interface SealingOptions {
  readonly dbPath: string;
  readonly pkgPath: string;
  /** The program's open connection, if there is one: a second connection couldn't empty the `-wal` file. */
  readonly connection: Database | null;
  readonly openDb: (dbPath: string) => Database;
  readonly encrypt: (dbPath: string, pkgPath: string) => void;
  readonly vacuum: boolean;
  readonly logger: Logger;
}

export const finalizeSaveFile = (options: SealingOptions): FinalizeResult => {
  const { dbPath, pkgPath, connection, openDb, encrypt, vacuum, logger } = options;
  if (!existsSync(dbPath)) {
    const removedOrphanSidecars = removeSidecars(dbPath);
    if (removedOrphanSidecars) logger.warn(`[shutdown] ${dbPath}: 평문 DB 없이 남아있던 WAL/SHM 사이드카를 정리했습니다`);
    return { ok: true, action: 'noPlaintext', removedOrphanSidecars };
  }
  const fail = (stage: Stage, reason: string): FinalizeResult => ({ ok: false, stage, reason });

  let db: Database;
  try {
    db = connection ?? openDb(dbPath);
  } catch (error) {
    return fail('open', `DB를 열지 못해 체크포인트할 수 없음: ${errorText(error)}`);
  }
  try {
    const isGood = isReadableOnDisk(dbPath);
    // A damaged database must not replace the last good package, with which the next start can mend it.
    if (!isGood && !isDatabaseReadable(db)) throw new Error('SAVE_DAMAGED');
    if (!isGood || (vacuum && isLoose(db))) db.exec('VACUUM');
  } catch (error) {
    closeQuietly(db);
    return fail('vacuum', `VACUUM 실행 실패: ${errorText(error)}`);
  }
  const checkpoint = checkpointTruncate(db);
  if (!checkpoint.ok) {
    if (!connection) closeQuietly(db);
    return fail('checkpoint', checkpoint.reason);
  }
  try {
    db.close();
  } catch (error) {
    return fail('close', `DB 연결을 닫지 못함: ${errorText(error)}`);
  }
  try {
    encrypt(dbPath, pkgPath);
  } catch (error) {
    return fail('encrypt', `암호화 실패: ${errorText(error)}`);
  }
  try {
    retryWhileInUse(() => rmSync(dbPath));
  } catch (error) {
    logger.error(`[shutdown] ${dbPath}: 암호화 후 평문 삭제 실패: ${errorText(error)}`);
  }
  removeSidecars(dbPath);
  return { ok: true, action: 'encrypted' };
};

/**
 * Whether more than a tenth of the file is unused. Otherwise VACUUM isn't worth its time: it takes as long as the rest of the
 * sealing.
 */
const isLoose = (db: Database): boolean => {
  const [unused, pages] = ['freelist_count', 'page_count'].map((name) => Number(db.pragma(name, { simple: true })));
  return Number(unused) * 10 > Number(pages);
};

/** Deletes the `-wal` and `-shm` files. Returns whether one was deleted. */
const removeSidecars = (dbPath: string): boolean => {
  const present = ['-wal', '-shm'].map((ending) => dbPath + ending).filter(existsSync);
  for (const file of present) {
    try {
      rmSync(file, { force: true });
    } catch {
      // If the file can't be deleted now, the next start deletes it before it puts a database here.
    }
  }
  return present.some((file) => !existsSync(file));
};

interface SealedPlace {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  readonly connections: SaveDatabaseConnections;
}

export const encryptCanonicalSaveFiles = (place: SealedPlace, vacuum: boolean): void => {
  const failed = SAVE_NAMES.filter((name) => !sealDatabase(place, name, vacuum));
  if (failed.length === 0) removeAbandonedFiles(place.saveDir);
  else console.error(`[crypto] ${failed.length}개 파일의 종료 처리가 실패해 평문 상태로 남았습니다`);
};

/**
 * Keeps the last package under a second name, by a hard link. That takes no time, and the package also keeps its own name until
 * the new one is complete.
 */
const keepPreviousPackage = (dbPath: string): void => {
  const [packagePath, previousPath] = [packagePathOf(dbPath), previousPackagePathOf(dbPath)];
  try {
    if (!existsSync(packagePath)) return;
    mkdirSync(path.dirname(previousPath), { recursive: true });
    rmSync(previousPath, { force: true });
    linkSync(packagePath, previousPath);
  } catch (error) {
    // For example, this fails on a file system that has no hard links.
    console.warn('[shutdown] the package before is not kept:', errorText(error));
  }
};

const sealDatabase = ({ saveDir, cipher, connections }: SealedPlace, name: SaveName, vacuum: boolean): boolean => {
  const dbPath = path.join(saveDir, name);
  const connection = connections[name];
  connections[name] = null;
  const result = finalizeSaveFile({
    dbPath,
    pkgPath: packagePathOf(dbPath),
    connection,
    openDb: openSaveFileReadWrite,
    encrypt: (from, to) => {
      keepPreviousPackage(dbPath);
      cipher.encryptFile(from, to);
    },
    vacuum,
    logger: console,
  });
  if (result.ok) return true;
  console.error(
    `[shutdown] ${dbPath} 종료 처리 실패 (단계=${result.stage}): ${result.reason}. 원본 평문 파일을 그대로 두어 다음 실행에서 복구되게 합니다.`,
  );
  return false;
};
