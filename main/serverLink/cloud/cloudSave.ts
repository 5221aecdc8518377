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
  RESTORED_KEY,
  readGameProgress,
  readPrivateProgress,
  writeGameProgress,
  writePrivateProgress,
} from '../../save/gameProgress.ts';
import { forgetLostRows, noteLostDatabase, noteLostRows, readLostRows } from '../../save/lostRows.ts';
import type { SaveOwnership } from '../../save/ownership.ts';
import { keepSaveOfAnotherOwner } from '../../save/replacedSave.ts';
import { isSaveHealthy } from '../../save/saveChecks.ts';
import { unlessDamaged } from '../../save/saveCondition.ts';
import { closeSaveConnections } from '../../save/saveConnections.ts';
import {
  openSaveFileReadWrite,
  removePackages,
  removeSqliteSidecars,
  requireNoSidecars,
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

  /** Of plain databases. Gives why it failed, or null. */
  const install = (
    { gameState, flightLog: ownFlights }: SaveContent,
    steps: Pick<RestoreLifecycle, 'validate' | 'afterInstall'>,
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
      const gameState = save.cipher.unseal(download.gameState, 'the copy of game_state.db');
      const flightLog = download.flightLog && save.cipher.unseal(download.flightLog, 'the copy of flight_log.db');
      const isDamaged = { 'game_state.db': !gameState.isIntact, 'flight_log.db': flightLog?.isIntact === false };
      const ownLog = ownership.ownsCanonicalSave() ? save.getSaveDbPath('flight_log.db') : null;
      const lostFlights = ownLog === null ? [] : readLostRows(ownLog);
      const hasLostGame = readSaveReadiness(save.getGameStateDb) === 'NO_GAME';
      const failure = install(
        { gameState: gameState.content, flightLog: flightLog?.content ?? null },
        {
          validate: (stagePath, name) => {
            if (!acceptCopy(stagePath, name, isDamaged[name])) return false;
            if (name === 'game_state.db' || ownLog === null) return true;
            // What was flown since the copy stands only there, whatever has become of the game state beside it.
            if (unlessDamaged(() => holdsAllOf(ownLog, stagePath) ?? (hasLostGame || isDamaged[name])))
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

  const takeUpWaitingSave = (): boolean => {
    const owner = ownership.currentAccountScope();
    const waiting = owner === null || ownership.ownsCanonicalSave() ? null : readWaitingSave(save, owner);
    if (owner === null || !waiting) return false;
    const takeUp = (isDamaged: boolean): string | null =>
      install(waiting, {
        // In the place of a lost one that of another player would come back.
        validate: (stagePath, name) => acceptOwn(stagePath, name, isDamaged),
        afterInstall: () => {
          const found = readSaveReadiness(save.getGameStateDb);
          if (found === 'UNREADABLE') throw new Error('WAITING_SAVE_UNREADABLE');
          if (found === 'NO_GAME' && !isDamaged) throw new Error('INVALID_WAITING_SAVE');
          for (const name of SAVE_NAMES) noteLostRows(save.getSaveDbPath(name), waiting.lostRows[name]);
          if (isDamaged || !waiting.flightLog) noteLostDatabase(save.saveDir, 'flight_log.db');
          ownership.saveAccountOwner();
        },
      });
    let failure = takeUp(false);
    // A page may have gone bad before it was sealed.
    const isIntact = waiting.isIntact && !failure?.startsWith('INVALID_');
    // Of what is lost, the game server knows the company, and its copy has the flights.
    if (failure !== null && !isIntact) failure = takeUp(true);
    // The disk may be full, or a later version have written it: the next sign-in finds it again.
    if (failure !== null && !failure.startsWith('INVALID_')) {
      console.error('[cloudSave] 복구 실패', failure);
      throw new Error('SAVE_UNREADABLE');
    }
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

const createRestoreLifecycle = (save: SaveStore): Omit<RestoreLifecycle, 'validate'> => ({
  closeCurrent: () => {
    closeSaveConnections(save.connections);
    for (const name of SAVE_NAMES) {
      const log = takeUpLoggedChanges(save.getSaveDbPath(name));
      if (!log.ok) throw new Error(log.reason);
    }
  },
  cleanupSidecars: requireNoSidecars,
  reopenCurrent: () => {
    save.getGameStateDb();
    save.getFlightLogDb();
  },
});

const acceptOwn = (dbPath: string, name: SaveName, isDamaged: boolean): boolean => {
  try {
    return acceptOwnSave(dbPath, name) || (isDamaged && acceptForeignSave(dbPath, name, isDamaged));
  } finally {
    removeSqliteSidecars(dbPath);
  }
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
