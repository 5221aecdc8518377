/**
 * Keeps the old save when the save of another account replaces it. If the old save's owner is known, the save waits until the
 * owner signs in again. If the file that names the owner is lost, even the player's own save seems to be somebody else's, so a
 * sealed copy of it is kept.
 */
import { existsSync, rmSync } from 'node:fs';
import type { AccountSaveOwnership } from './accountSaveOwnership.ts';
import { readSaveReadiness } from './isCompanyInSave.ts';
import { runOrFalseIfDamaged } from './judgeSaveDamage.ts';
import { keepSealedCopy } from './keepSealedCopy.ts';
import { rememberLostDatabase } from './restoreRowsLostByDamage.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { closeSaveConnection, closeSaveConnections } from './saveDatabaseConnections.ts';
import { packagePathOf, removePackages, removeSidecarsOrThrow, SAVE_NAMES, type SaveName } from './saveFiles.ts';
import { deleteSaveKeptForOwner, keepSaveForOwner } from './savesKeptForSignedOutPlayers.ts';

/**
 * Closes the current save, and keeps a copy if it belongs to another account. Throws when it can't be copied, and therefore must
 * not be replaced.
 */
export const keepSaveOfAnotherPlayer = (save: SaveDatabaseAccess, ownership: AccountSaveOwnership, now: number): void => {
  const isOwn = ownership.ownsCanonicalSave();
  const found = isOwn ? null : readSaveReadiness(save.getGameStateDb);
  // A damaged save that has lost its company may still have its flights. It is worth keeping, because the game server still has
  // the company's data.
  const isPlayed = found === 'READY' || (found === 'NO_GAME' && holdsFlights(save));
  closeSaveConnections(save.connections);
  if (isOwn) return;

  const owner = ownership.loadAccountOwner();
  if (owner !== null && isPlayed) keepSaveForOwner(save, owner);
  // If the save no longer holds a game, its owner has given up the game. An earlier copy that waits for the owner is out of date.
  if (owner !== null && found === 'NO_GAME' && !isPlayed) deleteSaveKeptForOwner(save, owner);
  // A save that can't be read may still hold a game.
  const mustBeKept = found === 'UNREADABLE' || (owner === null && isPlayed);
  for (const name of SAVE_NAMES) {
    const dbPath = save.getSaveDbPath(name);
    const filePath = [dbPath, packagePathOf(dbPath)].find(existsSync);
    if (mustBeKept && filePath) {
      const copyPath = keepSealedCopy(save, filePath, 'replaced', now);
      console.warn(`[save] ${name} belongs to no known account or cannot be read: a copy is kept as ${copyPath}`);
    }
    if (filePath === dbPath) removePackages(dbPath);
  }
};

/** Whether the flight log has flights or transactions. A player who has given up their game leaves none. */
const holdsFlights = (save: SaveDatabaseAccess): boolean =>
  runOrFalseIfDamaged(
    () =>
      save.getFlightLogDb().prepare('SELECT 1 FROM flight_log UNION ALL SELECT 1 FROM transaction_log LIMIT 1').get() !==
      undefined,
  );

/**
 * Removes a database that belongs to another account than the rest of the save: an old file from when its owner played here. The
 * owner has a newer one, and no other player may see it. A sealed copy is kept all the same.
 */
export const setForeignDatabaseAside = (save: SaveDatabaseAccess, name: SaveName, now: number): void => {
  const dbPath = save.getSaveDbPath(name);
  closeSaveConnection(save.connections, name);
  const copyPath = keepSealedCopy(save, dbPath, 'replaced', now);
  console.warn(`[save] ${name} belongs to another account than the rest of the save: a copy is kept as ${copyPath}`);
  removePackages(dbPath);
  removeSidecarsOrThrow(dbPath);
  rmSync(dbPath);
  rememberLostDatabase(save.saveDir, name);
  save.ensureCanonicalSaveDir();
};
