/** Restores lost rows of a damaged save, with the help of the account's backup on the game server. */

import { FileUnavailableError } from '../fileUnavailableError.ts';
import { runOrThrowFileUnavailable } from '../save/makeFilesAccessible.ts';
import { deleteNoteOfLostRows, readTablesWithLostRows, restoreLostRows } from '../save/restoreRowsLostByDamage.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { SAVE_NAMES, type SaveName } from '../save/saveFiles.ts';
import { type CloudAuth, type CloudClient, LEGACY_CLOUD_SAVE_SLOT } from '../serverLink/cloud/saveBackupHttpClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface LostRowRecoveryServices
  extends Pick<CloudClient, 'getCloudSaveStatus' | 'downloadSaveFromCloud'>,
    Pick<SharedServices, 'requestContext'> {
  readonly save: Pick<SaveDatabaseAccess, 'cipher' | 'getSaveDbPath' | 'getGameStateDb' | 'getFlightLogDb'>;
  readonly getCloudAuth: () => CloudAuth | null;
}

export interface LostRowRecovery {
  /**
   * Returns false when the backup can't be read, or the save can't be written, at the moment. Until the rows are back, no newer
   * backup may replace this one.
   */
  fetchLostRows(): Promise<boolean>;
}

export const createLostRowRecovery = (services: LostRowRecoveryServices): LostRowRecovery => ({
  fetchLostRows: () => fetchLostRows(services),
});

const fetchLostRows = async (services: LostRowRecoveryServices): Promise<boolean> => {
  const { save, requestContext } = services;
  const lost = SAVE_NAMES.map((name) => ({ name, tables: readTablesWithLostRows(save.getSaveDbPath(name)) })).filter(
    ({ tables }) => tables.length > 0,
  );
  if (lost.length === 0) return true;
  const context = requestContext.capture();
  const auth = services.getCloudAuth();
  const status = auth && (await services.getCloudSaveStatus(auth, LEGACY_CLOUD_SAVE_SLOT));
  if (!status) return false;
  const copy = status.exists ? await services.downloadSaveFromCloud(auth, LEGACY_CLOUD_SAVE_SLOT) : null;
  if (copy?.success === false || !requestContext.isCurrent(context)) return false;
  for (const { name, tables } of lost) {
    const sealed = copy && (name === 'game_state.db' ? copy.gameState : copy.flightLog);
    if (sealed && !takeFrom(services, name, sealed, tables)) return false;
    deleteNoteOfLostRows(save.getSaveDbPath(name));
  }
  return true;
};

/** Returns false when the save can't be written at the moment. */
const takeFrom = ({ save }: LostRowRecoveryServices, name: SaveName, sealed: Uint8Array, tables: readonly string[]): boolean => {
  try {
    const { content } = save.cipher.unseal(sealed, `the copy of ${name}`);
    const open = name === 'game_state.db' ? save.getGameStateDb : save.getFlightLogDb;
    runOrThrowFileUnavailable(save.getSaveDbPath(name), () => restoreLostRows(open(), name, content, tables));
    console.log(`[save] ${tables.join(', ')}: lost rows are taken from the copy on the game server`);
    return true;
  } catch (error) {
    // If the backup is unusable, another attempt wouldn't help, and the player must still get into the game.
    console.error(`[save] the copy of ${name} on the game server can't be used`, error);
    return !(error instanceof FileUnavailableError);
  }
};
