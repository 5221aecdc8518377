/** Replaces the save on this computer by another one. If the old save belongs to another player, it is kept for that player. */
import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { moveFile, retryWhileInUse } from '../../desktop/system/retryWhileInUse.ts';
import type { RequestContextService } from '../accountAndSaveOfRequest.ts';
import type { Clock } from '../clock.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { removeAbandonedFiles } from './abandonedFiles.ts';
import type { AccountSaveOwnership } from './accountSaveOwnership.ts';
import { keepSaveOfAnotherPlayer } from './keepSaveOfAnotherPlayer.ts';
import { type RestoreLifecycle, restoreCanonicalSave } from './replaceSaveFilesWithRollback.ts';
import { deleteNoteOfLostRows } from './restoreRowsLostByDamage.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { closeSaveConnections } from './saveDatabaseConnections.ts';
import { removePackages, removeSidecarsOrThrow, SAVE_NAMES } from './saveFiles.ts';
import { writeWalIntoDatabase } from './walFile.ts';

export interface InstallServices {
  readonly save: SaveDatabaseAccess;
  readonly getMasterDbPath: (name: string) => string;
  readonly ownership: AccountSaveOwnership;
  readonly requestContext: Pick<RequestContextService, 'invalidate'>;
  readonly clock: Pick<Clock, 'now'>;
}

export interface SaveContent {
  readonly gameState: Uint8Array;
  readonly flightLog: Uint8Array | null;
}

/** Replaces the save by these databases, which are not encrypted. Returns the reason if that fails, or else null. */
export const installSave = (
  { save, getMasterDbPath, ownership, requestContext, clock }: InstallServices,
  { gameState, flightLog: ownFlights }: SaveContent,
  steps: Pick<RestoreLifecycle, 'validate' | 'afterInstall'>,
): string | null => {
  save.refuseWhenSealed();
  // If the new save comes without a flight log, the player keeps the current one. If that belongs to another player, an empty
  // flight log takes its place.
  const flightLog = ownFlights ?? (ownership.ownsCanonicalSave() ? null : readFileSync(getMasterDbPath('flight_log.db')));
  keepSaveOfAnotherPlayer(save, ownership, clock.now());
  mkdirSync(save.saveDir, { recursive: true });
  // From now on, late answers that were meant for the earlier save are ignored.
  requestContext.invalidate();
  const replaced = SAVE_NAMES.filter((name) => name === 'game_state.db' || flightLog).map(save.getSaveDbPath);
  // If a database has lost rows, a file beside it lists their tables. The lists of the earlier databases are deleted before the
  // new save is opened, because opening it can create new lists.
  const undo = [ownership.disownReplacedSave(), ...replaced.map(deleteNoteOfLostRows)];
  const result = restoreCanonicalSave(
    { saveDir: save.saveDir, gameState, flightLog, nonce: `${process.pid}-${randomUUID()}` },
    { exists: existsSync, write: writeFileAtomicSync, rename: moveFile, remove: (file) => retryWhileInUse(() => rmSync(file)) },
    { ...createRestoreLifecycle(save), ...steps },
  );
  if (!result.success) {
    if (result.isUntouched) for (const putBack of undo) putBack();
    return result.reason;
  }
  for (const dbPath of replaced) removePackages(dbPath);
  removeAbandonedFiles(save.saveDir);
  return null;
};

const createRestoreLifecycle = (save: SaveDatabaseAccess): Omit<RestoreLifecycle, 'validate'> => ({
  closeCurrent: () => {
    closeSaveConnections(save.connections);
    for (const name of SAVE_NAMES) {
      const log = writeWalIntoDatabase(save.getSaveDbPath(name));
      if (!log.ok) throw new Error(log.reason);
    }
  },
  cleanupSidecars: removeSidecarsOrThrow,
  reopenCurrent: () => {
    save.getGameStateDb();
    save.getFlightLogDb();
  },
});
