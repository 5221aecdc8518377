/** Uploads the save to the game server, and restores it from there. The server keeps one copy for each account. */
import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import type { CloudSaveTransferResult } from '../../../bridge/saves.ts';
import { isDiskFull } from '../../../desktop/system/diskFull.ts';
import { isDiskFullError } from '../../../rules/isDiskFullError.ts';
import type { RequestContext, RequestContextService } from '../../accountAndSaveOfRequest.ts';
import {
  bootstrapGameProgress,
  RESTORED_SAVE_REVISION_KEY,
  readGameProgress,
  readValueHiddenFromPage,
  writeGameProgress,
  writeValueHiddenFromPage,
} from '../../save/gameProgressValues.ts';
import { type InstallServices, installSave } from '../../save/installSave.ts';
import { readSaveReadiness } from '../../save/isCompanyInSave.ts';
import { openSaveInMemory, runOrFalseIfDamaged } from '../../save/judgeSaveDamage.ts';
import { readTablesWithLostRows, rememberTablesWithLostRows } from '../../save/restoreRowsLostByDamage.ts';
import { isSaveHealthy } from '../../save/saveChecks.ts';
import type { SaveDatabaseAccess } from '../../save/saveDatabaseAccess.ts';
import { openSaveFileReadWrite, removeSqliteSidecars, SAVE_NAMES, type SaveName } from '../../save/saveFiles.ts';
import { makeForeignSaveUsable } from '../../save/saveFolder.ts';
import { isSaveSchemaVersionBlocking, resolveSaveSchemaVersion } from '../../save/saveSchemaVersion.ts';
import { checkpointTruncate } from '../../save/walFile.ts';
import { writeFileAtomicSync } from '../../writeFileAtomic.ts';
import { type CloudAuth, type CloudClient, LEGACY_CLOUD_SAVE_SLOT } from './saveBackupHttpClient.ts';
import type { CloudDownload } from './uploadedSaveFormat.ts';

export interface CloudSaveServices extends InstallServices, Pick<CloudClient, 'uploadSaveToCloud' | 'downloadSaveFromCloud'> {
  readonly requestContext: RequestContextService;
  readonly reconciledAccountContext: () => RequestContext | null;
  /** Its phase is "READY" once the server's state has been applied to the save. */
  readonly authorityStatus: () => { readonly phase: string };
  /** Null while nobody is signed in. */
  readonly getCloudAuth: () => CloudAuth | null;
}

interface CloudSave {
  uploadCurrentCloudSnapshot(): Promise<CloudSaveTransferResult>;
  /**
   * Restores the backup. The save stays as it is if the backup is older than `minimumRevision`, or if the backup was uploaded
   * from this very save, and only the answer to the upload got lost. Never rejects.
   */
  restoreCloudSave(minimumRevision?: number): Promise<CloudSaveTransferResult>;
}

/** The key under which the save keeps the digests of uploads without an answer. The server might have received these uploads. */
const UNANSWERED_KEY = '@cloud-unanswered';
/** The key that earlier versions used in place of `UNANSWERED_KEY`. */
const EARLIER_KEY = 'wl_cloud_unanswered';
const MAX_UNANSWERED = 100;

const failed: CloudSaveTransferResult = { success: false };

const digestOf = (sealed: Uint8Array): string => createHash('sha256').update(sealed).digest('hex');
const readUnanswered = (db: Database): readonly string[] =>
  (readValueHiddenFromPage(db, UNANSWERED_KEY) ?? readGameProgress(db)[EARLIER_KEY])?.split(' ') ?? [];

export const createSaveUploaderAndRestorer = (services: CloudSaveServices): CloudSave => {
  const { save, ownership, requestContext } = services;

  const mayUpload = (): boolean => {
    const reconciled = services.reconciledAccountContext();
    return (
      ownership.ownsCanonicalSave() &&
      services.authorityStatus().phase === 'READY' &&
      reconciled !== null &&
      requestContext.isCurrent(reconciled) &&
      // If this save has lost rows, the backup might still contain them. Until they are restored, the backup must not be
      // replaced.
      SAVE_NAMES.every((name) => readTablesWithLostRows(save.getSaveDbPath(name)).length === 0)
    );
  };

  const snapshotFlightLog = (): Buffer | null => {
    try {
      return snapshotEncryptedDbBytes(save, save.getFlightLogDb(), 'flight_log.db');
    } catch (error) {
      console.error('[cloudSave] flight log snapshot failed', error);
      return null;
    }
  };

  const storeRevision = (revision: number): void => {
    const db = save.getGameStateDb();
    const { changes } = db.prepare('UPDATE user_status SET cloud_synced_revision = ? WHERE id = 1').run(revision);
    writeValueHiddenFromPage(db, RESTORED_SAVE_REVISION_KEY, changes === 0 ? `${revision}` : null);
    writeValueHiddenFromPage(db, UNANSWERED_KEY, null);
    writeGameProgress(db, EARLIER_KEY, null);
    // Writes the revision into the database file itself. If it were lost with the write-ahead log, the backup would count as
    // newer than the save, and replace what is played from now on.
    checkpointTruncate(db);
  };

  const uploadCurrentCloudSnapshot = async (): Promise<CloudSaveTransferResult> => {
    const context = requestContext.capture();
    const auth = mayUpload() ? services.getCloudAuth() : null;
    // If the database is closed, nothing is uploaded. It isn't opened for an upload, because the save may just have been reset.
    const game = save.connections['game_state.db'];
    if (!auth || !game || !isSaveHealthy(game)) return failed;
    const gameState = snapshotEncryptedDbBytes(save, game, 'game_state.db');
    const flightLog = gameState && snapshotFlightLog();
    if (!flightLog) return failed;
    writeValueHiddenFromPage(
      game,
      UNANSWERED_KEY,
      [...readUnanswered(game), digestOf(gameState)].slice(-MAX_UNANSWERED).join(' '),
    );

    const answer = await services.uploadSaveToCloud(auth, LEGACY_CLOUD_SAVE_SLOT, gameState, flightLog);
    // If the player has signed out meanwhile, or the save has been replaced, this answer must not change the save.
    if (!requestContext.isCurrent(context) || !ownership.ownsCanonicalSave()) return failed;
    if (!answer.success) return answer;
    try {
      storeRevision(answer.revision);
    } catch (error) {
      console.error('[cloudSave] 로컬 리비전 갱신 실패', error);
    }
    return answer;
  };

  const wasSentFromHere = ({ gameState }: CloudDownload & { success: true }): boolean =>
    ownership.ownsCanonicalSave() &&
    readSaveReadiness(save.getGameStateDb) === 'READY' &&
    readUnanswered(save.getGameStateDb()).includes(digestOf(gameState));

  const reportFailedRestore = (error: unknown): CloudSaveTransferResult => {
    console.error('[cloudSave] 복구 실패', error);
    return isDiskFullError(error) || isDiskFull(save.saveDir) ? { ...failed, isDiskFull: true } : failed;
  };

  const restoreCloudSave = async (minimumRevision = 0): Promise<CloudSaveTransferResult> => {
    const context = requestContext.capture();
    const auth = services.getCloudAuth();
    if (!auth) return failed;
    const download = await services.downloadSaveFromCloud(auth, LEGACY_CLOUD_SAVE_SLOT);
    if (!requestContext.isCurrent(context) || !download.success) return failed;
    const { revision } = download;
    if (!Number.isSafeInteger(revision) || revision < 1 || revision < minimumRevision) return failed;
    try {
      if (wasSentFromHere(download)) {
        storeRevision(revision);
        return { success: true, revision };
      }
      const gameState = save.cipher.unseal(download.gameState, 'the copy of game_state.db');
      const flightLog = download.flightLog && save.cipher.unseal(download.flightLog, 'the copy of flight_log.db');
      const isDamaged = { 'game_state.db': !gameState.isIntact, 'flight_log.db': flightLog?.isIntact === false };
      const ownLog = ownership.ownsCanonicalSave() ? save.getSaveDbPath('flight_log.db') : null;
      const lostFlights = ownLog === null ? [] : readTablesWithLostRows(ownLog);
      const found = readSaveReadiness(save.getGameStateDb);
      const failure = installSave(
        services,
        { gameState: gameState.content, flightLog: flightLog?.content ?? null },
        {
          validate: (stagePath, name) => {
            if (!acceptCopy(stagePath, name, isDamaged[name])) return false;
            if (ownLog === null) return true;
            if (name === 'game_state.db') {
              // If the backup's game state has no company, the game state of this computer is kept. The server then brings it up
              // to date.
              if (found === 'READY' && !holdsPlayer(stagePath))
                writeFileAtomicSync(stagePath, readFileSync(save.getSaveDbPath(name)));
              return true;
            }
            // Only the flight log of this computer has the flights since the last backup. So it is kept, unless it lacks entries
            // that the backup has.
            if (runOrFalseIfDamaged(() => holdsAllOf(ownLog, stagePath) ?? (found === 'NO_GAME' || isDamaged[name])))
              writeFileAtomicSync(stagePath, readFileSync(ownLog));
            return true;
          },
          afterInstall: () => {
            // Installing a save deletes the list of its lost rows. The list is written again, so that these rows are still
            // fetched from the backup.
            if (ownLog !== null) rememberTablesWithLostRows(ownLog, lostFlights);
            bootstrapGameProgress(save.getGameStateDb(), {}, false);
            storeRevision(revision);
          },
        },
      );
      return failure === null ? { success: true, revision } : reportFailedRestore(failure);
    } catch (error) {
      return reportFailedRestore(error);
    }
  };

  return { uploadCurrentCloudSnapshot, restoreCloudSave };
};

/** Returns the whole database, compacted and sealed, or null when its newest changes can't be written into its file. */
export const snapshotEncryptedDbBytes = (save: SaveDatabaseAccess, db: Database, fileName: SaveName): Buffer | null => {
  try {
    db.exec('VACUUM');
    const checkpoint = checkpointTruncate(db);
    if (!checkpoint.ok) throw new Error(checkpoint.reason);
  } catch (error) {
    console.error(`[cloudSave] ${fileName} vacuum/checkpoint 실패`, error);
    return null;
  }
  // `serialize` reads the file through the open connection. Opening and closing the file a second time would release the
  // program's lock on it.
  return existsSync(save.getSaveDbPath(fileName)) ? save.cipher.encryptBuffer(db.serialize()) : null;
};

/**
 * Whether a database from the backup can be installed. A damaged one is accepted even without the player's data, because the
 * server adds that data afterwards.
 */
const acceptCopy = (dbPath: string, name: SaveName, isDamaged: boolean): boolean => {
  try {
    // `makeForeignSaveUsable` comes first. It leaves only tables and rows, so that no trigger or view of the copy ever runs.
    return makeForeignSaveUsable(dbPath, name, isDamaged) && (name === 'flight_log.db' || isUsableGame(dbPath, isDamaged));
  } finally {
    removeSqliteSidecars(dbPath);
  }
};

const isUsableGame = (dbPath: string, isDamaged: boolean): boolean => {
  const db = openSaveFileReadWrite(dbPath);
  try {
    // A save of a newer version must not be installed: this program couldn't start with it.
    const version = resolveSaveSchemaVersion(db);
    return (version.rowExists || isDamaged) && !isSaveSchemaVersionBlocking(version);
  } finally {
    db.close();
  }
};

const holdsPlayer = (dbPath: string): boolean => {
  const db = openSaveInMemory(readFileSync(dbPath));
  try {
    return readSaveReadiness(() => db) === 'READY';
  } finally {
    db.close();
  }
};

/**
 * Whether the flight log at `dbPath` has all entries of the log at `olderPath`. Entries are only ever added, so it is enough to
 * look for the last ones of the older log. Null when the older log is empty.
 */
const holdsAllOf = (dbPath: string, olderPath: string): boolean | null => {
  const [own, older] = [openSaveFileReadWrite(dbPath), openSaveFileReadWrite(olderPath)];
  try {
    const found = Object.entries({ flight_log: 'dep', transaction_log: 'amount' }).flatMap(([table, column]) => {
      const last = older.prepare<[], unknown[]>(`SELECT id, created_at, ${column} FROM ${table} ORDER BY id DESC LIMIT 1`);
      const find = own.prepare(`SELECT 1 FROM ${table} WHERE (id, created_at, ${column}) IS (?, ?, ?)`);
      return last
        .raw()
        .all()
        .map((line) => find.get(line) !== undefined);
    });
    return found.length === 0 ? null : found.every(Boolean);
  } finally {
    own.close();
    older.close();
  }
};
