/** The copy of the save that the game server keeps for each account: what is uploaded and when, and how it comes back. */
import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import type { CloudTransfer } from '../../../bridge/saves.ts';
import type { RequestContext, RequestContextService } from '../../requestContext.ts';
import { checkpointTruncate } from '../../save/changeLog.ts';
import {
  bootstrapGameProgress,
  RESTORED_KEY,
  readGameProgress,
  readPrivateProgress,
  writeGameProgress,
  writePrivateProgress,
} from '../../save/gameProgress.ts';
import { type InstallServices, installSave } from '../../save/installSave.ts';
import { noteLostRows, readLostRows } from '../../save/lostRows.ts';
import { isSaveHealthy } from '../../save/saveChecks.ts';
import { openSaveInMemory, unlessDamaged } from '../../save/saveCondition.ts';
import { openSaveFileReadWrite, removeSqliteSidecars, SAVE_NAMES, type SaveName } from '../../save/saveFiles.ts';
import { acceptForeignSave } from '../../save/saveFolder.ts';
import { readSaveReadiness } from '../../save/saveReadiness.ts';
import { isSaveSchemaVersionBlocking, resolveSaveSchemaVersion } from '../../save/saveSchemaVersion.ts';
import type { SaveStore } from '../../save/saveStore.ts';
import { writeFileAtomicSync } from '../../writeFileAtomic.ts';
import { type CloudAuth, type CloudClient, LEGACY_CLOUD_SAVE_SLOT } from './cloudClient.ts';
import type { CloudDownload } from './saveEnvelope.ts';

export interface CloudSaveServices extends InstallServices, Pick<CloudClient, 'uploadSaveToCloud' | 'downloadSaveFromCloud'> {
  readonly requestContext: RequestContextService;
  readonly reconciledAccountContext: () => RequestContext | null;
  /** Its phase is "READY" once the server's state has been applied to the save. */
  readonly authorityStatus: () => { readonly phase: string };
  /** Null while nobody is signed in. */
  readonly getCloudAuth: () => CloudAuth | null;
}

interface CloudSave {
  uploadCurrentCloudSnapshot(): Promise<CloudTransfer>;
  /**
   * Never rejects. A copy older than `minimumRevision` is not installed, nor one that this very save has sent: the answer
   * was lost then, and the player has played on since.
   */
  restoreCloudSave(minimumRevision?: number): Promise<CloudTransfer>;
}

/** Digests of copies that were sent, and may have arrived although no answer came. */
const UNANSWERED_KEY = '@cloud-unanswered';
/** Where earlier versions kept them. */
const EARLIER_KEY = 'wl_cloud_unanswered';
const MAX_UNANSWERED = 100;

const failed: CloudTransfer = { success: false };

const digestOf = (sealed: Uint8Array): string => createHash('sha256').update(sealed).digest('hex');
const readUnanswered = (db: Database): readonly string[] =>
  (readPrivateProgress(db, UNANSWERED_KEY) ?? readGameProgress(db)[EARLIER_KEY])?.split(' ') ?? [];

export const createCloudSave = (services: CloudSaveServices): CloudSave => {
  const { save, ownership, requestContext } = services;

  const mayUpload = (): boolean => {
    const reconciled = services.reconciledAccountContext();
    return (
      ownership.ownsCanonicalSave() &&
      services.authorityStatus().phase === 'READY' &&
      reconciled !== null &&
      requestContext.isCurrent(reconciled) &&
      // Only the copy of before still has them.
      SAVE_NAMES.every((name) => readLostRows(save.getSaveDbPath(name)).length === 0)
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
    writePrivateProgress(db, RESTORED_KEY, changes === 0 ? `${revision}` : null);
    writePrivateProgress(db, UNANSWERED_KEY, null);
    writeGameProgress(db, EARLIER_KEY, null);
    // Were it lost with the log, the copy would count as newer, and take the place of what is played from now on.
    checkpointTruncate(db);
  };

  const uploadCurrentCloudSnapshot = async (): Promise<CloudTransfer> => {
    const context = requestContext.capture();
    const auth = mayUpload() ? services.getCloudAuth() : null;
    // An upload doesn't open the save: it may just have been reset.
    const game = save.connections['game_state.db'];
    if (!auth || !game || !isSaveHealthy(game)) return failed;
    const gameState = snapshotEncryptedDbBytes(save, game, 'game_state.db');
    const flightLog = gameState && snapshotFlightLog();
    if (!flightLog) return failed;
    writePrivateProgress(game, UNANSWERED_KEY, [...readUnanswered(game), digestOf(gameState)].slice(-MAX_UNANSWERED).join(' '));

    const answer = await services.uploadSaveToCloud(auth, LEGACY_CLOUD_SAVE_SLOT, gameState, flightLog);
    // The player may have signed out meanwhile, and the save be another one.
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

  const restoreCloudSave = async (minimumRevision = 0): Promise<CloudTransfer> => {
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
      const lostFlights = ownLog === null ? [] : readLostRows(ownLog);
      const found = readSaveReadiness(save.getGameStateDb);
      const failure = installSave(
        services,
        { gameState: gameState.content, flightLog: flightLog?.content ?? null },
        {
          validate: (stagePath, name) => {
            if (!acceptCopy(stagePath, name, isDamaged[name])) return false;
            if (ownLog === null) return true;
            if (name === 'game_state.db') {
              // Where the player is lost in the copy, the save that is here knows more. The server then brings it up to date.
              if (found === 'READY' && !holdsPlayer(stagePath))
                writeFileAtomicSync(stagePath, readFileSync(save.getSaveDbPath(name)));
              return true;
            }
            // What was flown since the copy stands only there, whatever has become of the game state beside it.
            if (unlessDamaged(() => holdsAllOf(ownLog, stagePath) ?? (found === 'NO_GAME' || isDamaged[name])))
              writeFileAtomicSync(stagePath, readFileSync(ownLog));
            return true;
          },
          afterInstall: () => {
            // They are asked for again, also where the copy has brought them.
            if (ownLog !== null) noteLostRows(ownLog, lostFlights);
            bootstrapGameProgress(save.getGameStateDb(), {}, false);
            storeRevision(revision);
          },
        },
      );
      if (failure === null) return { success: true, revision };
      console.error('[cloudSave] 복구 실패', failure);
    } catch (error) {
      console.error('[cloudSave] 복구 실패', error);
    }
    return failed;
  };

  return { uploadCurrentCloudSnapshot, restoreCloudSave };
};

/** The whole database, compacted and sealed. Null when its newest changes can't be brought into the file. */
export const snapshotEncryptedDbBytes = (save: SaveStore, db: Database, fileName: SaveName): Buffer | null => {
  try {
    db.exec('VACUUM');
    const checkpoint = checkpointTruncate(db);
    if (!checkpoint.ok) throw new Error(checkpoint.reason);
  } catch (error) {
    console.error(`[cloudSave] ${fileName} vacuum/checkpoint 실패`, error);
    return null;
  }
  // By the database itself: a program that opens its file once more, and closes it, loses its lock.
  return existsSync(save.getSaveDbPath(fileName)) ? save.cipher.encryptBuffer(db.serialize()) : null;
};

/** `isDamaged`: the server fills in what has been lost, be it the player himself. */
const acceptCopy = (dbPath: string, name: SaveName, isDamaged: boolean): boolean => {
  try {
    // Whatever else it brings goes before a question runs it.
    return acceptForeignSave(dbPath, name, isDamaged) && (name === 'flight_log.db' || isUsableGame(dbPath, isDamaged));
  } finally {
    removeSqliteSidecars(dbPath);
  }
};

const isUsableGame = (dbPath: string, isDamaged: boolean): boolean => {
  const db = openSaveFileReadWrite(dbPath);
  try {
    // Once it lies in the place of the save, a game of a newer program keeps this one from starting.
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

/** A log only grows: one that has the last lines of an older one has them all. Null when there are none. */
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
