/** The copy of the save that the game server keeps for each account: what is uploaded and when, and how it comes back. */
import { createHash, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import type { CloudTransfer } from '../../../bridge/saves.ts';
import { moveFile, onceFree } from '../../../desktop/system/onceFree.ts';
import type { Clock } from '../../clock.ts';
import type { RequestContext, RequestContextService } from '../../requestContext.ts';
import { checkpointTruncate, takeUpLoggedChanges } from '../../save/changeLog.ts';
import {
  bootstrapGameProgress,
  readGameProgress,
  readPrivateProgress,
  writeGameProgress,
  writePrivateProgress,
} from '../../save/gameProgress.ts';
import { forgetLostRows, noteLostDatabase, noteLostRows, readLostRows } from '../../save/lostRows.ts';
import type { SaveOwnership } from '../../save/ownership.ts';
import { keepSaveOfAnotherOwner } from '../../save/replacedSave.ts';
import { checkSaveFile, isSaveHealthy } from '../../save/saveChecks.ts';
import { closeSaveConnections } from '../../save/saveConnections.ts';
import {
  hasCoreTable,
  openSaveFileReadOnly,
  openSaveFileReadWrite,
  removePackages,
  removeSqliteSidecars,
  requireNoSidecars,
  SAVE_DB_CORE_TABLE,
  SAVE_NAMES,
  type SaveName,
} from '../../save/saveFiles.ts';
import { acceptForeignSave, acceptOwnSave } from '../../save/saveFolder.ts';
import { readSaveReadiness } from '../../save/saveReadiness.ts';
import { isSaveSchemaVersionBlocking, resolveSaveSchemaVersion } from '../../save/saveSchemaVersion.ts';
import type { SaveStore } from '../../save/saveStore.ts';
import { type RestoreLifecycle, restoreCanonicalSave } from '../../save/stagedRestore.ts';
import { removeSwapLeftovers } from '../../save/swapLeftovers.ts';
import { readWaitingSave, removeWaitingSave, setWaitingSaveAside } from '../../save/waitingSaves.ts';
import { writeFileAtomicSync } from '../../writeFileAtomic.ts';

export interface CloudAuth {
  readonly google_sub: string;
  readonly save_token: string;
  readonly baseUrl: string;
}

interface SaveContent {
  readonly gameState: Uint8Array;
  readonly flightLog: Uint8Array | null;
}

/** Both are sealed like the packages of the save folder. */
export type CloudDownload = (SaveContent & { readonly success: true; readonly revision: number }) | { readonly success: false };

export interface CloudSaveServices {
  readonly save: SaveStore;
  readonly getMasterDbPath: (name: string) => string;
  readonly ownership: SaveOwnership;
  readonly requestContext: RequestContextService;
  readonly clock: Pick<Clock, 'now'>;
  readonly reconciledAccountContext: () => RequestContext | null;
  /** Its phase is "READY" once the server's state has been applied to the save. */
  readonly authorityStatus: () => { readonly phase: string };
  /** Null while nobody is signed in. */
  readonly getCloudAuth: () => CloudAuth | null;
  /** Neither of the two ever rejects. */
  readonly uploadSaveToCloud: (
    auth: CloudAuth,
    slot: number,
    gameState: Uint8Array,
    flightLog: Uint8Array | null,
  ) => Promise<CloudTransfer>;
  readonly downloadSaveFromCloud: (auth: CloudAuth, slot: number) => Promise<CloudDownload>;
}

interface CloudSave {
  uploadCurrentCloudSnapshot(): Promise<CloudTransfer>;
  /**
   * Never rejects. A copy older than `minimumRevision` is not installed, nor one that this very save has sent: the answer
   * was lost then, and the player has played on since.
   */
  restoreCloudSave(minimumRevision?: number): Promise<CloudTransfer>;
  /**
   * Whoever signs in goes on with the save that he has left here, if another one's has taken its place since. False when he
   * has left none. Raises when it can't be put back just now.
   */
  takeUpWaitingSave(): boolean;
}

/** The only one that there is. */
export const LEGACY_CLOUD_SAVE_SLOT = 1;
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
    db.prepare('UPDATE user_status SET cloud_synced_revision = ? WHERE id = 1').run(revision);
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

  /** Of plain databases. Gives why it failed, or null. */
  const install = (
    { gameState, flightLog: ownFlights }: SaveContent,
    steps: Pick<RestoreLifecycle, 'afterInstall'> & Partial<RestoreLifecycle>,
  ): string | null => {
    save.refuseWhenSealed();
    // The flights that are here stay with their owner alone: to anybody else they are another one's books.
    const flightLog =
      ownFlights ?? (ownership.ownsCanonicalSave() ? null : readFileSync(services.getMasterDbPath('flight_log.db')));
    keepSaveOfAnotherOwner(save, ownership, services.clock.now());
    mkdirSync(save.saveDir, { recursive: true });
    // What the server still answers was meant for the save of before.
    requestContext.invalidate();
    const replaced = SAVE_NAMES.filter((name) => name === 'game_state.db' || flightLog).map(save.getSaveDbPath);
    // Before the new one is opened, which may have lost some of its own.
    const undo = [ownership.disownReplacedSave(), ...replaced.map(forgetLostRows)];
    const result = restoreCanonicalSave(
      { saveDir: save.saveDir, gameState, flightLog, nonce: `${process.pid}-${randomUUID()}` },
      { exists: existsSync, write: writeFileAtomicSync, rename: moveFile, remove: (file) => onceFree(() => rmSync(file)) },
      { ...createRestoreLifecycle(save), ...steps },
    );
    if (!result.success) {
      if (result.isUntouched) for (const putBack of undo) putBack();
      return result.reason;
    }
    for (const dbPath of replaced) removePackages(dbPath);
    removeSwapLeftovers(save.saveDir);
    return null;
  };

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
      const content = {
        gameState: save.cipher.decryptBuffer(download.gameState),
        flightLog: download.flightLog && save.cipher.decryptBuffer(download.flightLog),
      };
      const failure = install(content, {
        afterInstall: () => {
          bootstrapGameProgress(save.getGameStateDb(), {}, false);
          storeRevision(revision);
        },
      });
      if (failure === null) return { success: true, revision };
      console.error('[cloudSave] 복구 실패', failure);
    } catch (error) {
      console.error('[cloudSave] 복구 실패', error);
    }
    return failed;
  };

  const takeUpWaitingSave = (): boolean => {
    const owner = ownership.currentAccountScope();
    const waiting = owner === null || ownership.ownsCanonicalSave() ? null : readWaitingSave(save, owner);
    if (owner === null || !waiting) return false;
    const takeUp = (flightLog: Buffer | null): string | null =>
      install(
        { ...waiting, flightLog },
        {
          validate: (stagePath, name) => {
            try {
              // In the place of a lost one that of another player would come back.
              return acceptOwnSave(stagePath, name);
            } finally {
              removeSqliteSidecars(stagePath);
            }
          },
          afterInstall: () => {
            const found = readSaveReadiness(save.getGameStateDb);
            if (found !== 'READY') throw new Error(found === 'NO_GAME' ? 'INVALID_WAITING_SAVE' : 'WAITING_SAVE_UNREADABLE');
            for (const name of SAVE_NAMES) noteLostRows(save.getSaveDbPath(name), waiting.lostRows[name]);
            if (!flightLog) noteLostDatabase(save.saveDir, 'flight_log.db');
            ownership.saveAccountOwner();
          },
        },
      );
    let failure = takeUp(waiting.flightLog);
    // A page may have gone bad before it was sealed.
    const isIntact = waiting.isIntact && !failure?.startsWith('INVALID_');
    // The company may be whole all the same, and the copy on the game server has his flights.
    if (failure !== null && !isIntact) failure = takeUp(null);
    // The disk may be full: the next sign-in finds it again.
    if (failure !== null && isIntact) throw new Error(failure);
    if (isIntact) removeWaitingSave(save, owner);
    else setWaitingSaveAside(save, owner, services.clock.now());
    return failure === null;
  };

  return { uploadCurrentCloudSnapshot, restoreCloudSave, takeUpWaitingSave };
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

const createRestoreLifecycle = (save: SaveStore): RestoreLifecycle => ({
  closeCurrent: () => {
    closeSaveConnections(save.connections);
    for (const name of SAVE_NAMES) {
      const log = takeUpLoggedChanges(save.getSaveDbPath(name));
      if (!log.ok) throw new Error(log.reason);
    }
  },
  validate: (stagePath, name) => {
    try {
      // Whatever else it brings goes before a question runs it.
      if (!acceptForeignSave(stagePath, name)) return false;
      return name === 'game_state.db' ? isUsableGame(stagePath) : isUsableLog(stagePath);
    } finally {
      removeSqliteSidecars(stagePath);
    }
  },
  cleanupSidecars: requireNoSidecars,
  reopenCurrent: () => {
    save.getGameStateDb();
    save.getFlightLogDb();
  },
});

const isUsableLog = (dbPath: string): boolean =>
  checkSaveFile(dbPath, openSaveFileReadOnly, { structureOnly: true }).ok &&
  hasCoreTable(dbPath, SAVE_DB_CORE_TABLE['flight_log.db']);

const isUsableGame = (dbPath: string): boolean => {
  if (!checkSaveFile(dbPath, openSaveFileReadOnly).ok) return false;
  // Once it lies in the place of the save, a game of a newer program keeps this one from starting.
  const db = openSaveFileReadWrite(dbPath);
  try {
    return !isSaveSchemaVersionBlocking(resolveSaveSchemaVersion(db));
  } finally {
    db.close();
  }
};
