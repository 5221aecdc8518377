/**
 * When another account takes the save over, the old one is replaced. It waits for its owner. Whose it was is known from one
 * small file only, and when that is lost, the player himself counts as somebody else: then a sealed copy stays.
 */
import { existsSync, rmSync } from 'node:fs';
import { keepSealedCopy } from './keptCopies.ts';
import { noteLostDatabase } from './lostRows.ts';
import type { SaveOwnership } from './ownership.ts';
import { unlessDamaged } from './saveCondition.ts';
import { closeSaveConnection, closeSaveConnections } from './saveConnections.ts';
import { packagePathOf, removePackages, requireNoSidecars, SAVE_NAMES, type SaveName } from './saveFiles.ts';
import { readSaveReadiness } from './saveReadiness.ts';
import type { SaveStore } from './saveStore.ts';
import { keepWaitingSave, removeWaitingSave } from './waitingSaves.ts';

/** Raises when the copy can't be written: then nothing may be replaced. Leaves the save closed. */
export const keepSaveOfAnotherOwner = (save: SaveStore, ownership: SaveOwnership, now: number): void => {
  const isOwn = ownership.ownsCanonicalSave();
  const found = isOwn ? null : readSaveReadiness(save.getGameStateDb);
  // Damage may have left the flights alone. The game server knows the company.
  const isPlayed = found === 'READY' || (found === 'NO_GAME' && holdsFlights(save));
  closeSaveConnections(save.connections);
  if (isOwn) return;

  const owner = ownership.loadAccountOwner();
  if (owner !== null && isPlayed) keepWaitingSave(save, owner);
  // He has given his game up since.
  if (owner !== null && found === 'NO_GAME' && !isPlayed) removeWaitingSave(save, owner);
  // What can't be read may hold a game.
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

/** Whoever gives his game up leaves none. */
const holdsFlights = (save: SaveStore): boolean =>
  unlessDamaged(
    () =>
      save.getFlightLogDb().prepare('SELECT 1 FROM flight_log UNION ALL SELECT 1 FROM transaction_log LIMIT 1').get() !==
      undefined,
  );

/** An older one, from when another account played here: its owner has a newer one, and nobody else may see it. */
export const setForeignDatabaseAside = (save: SaveStore, name: SaveName, now: number): void => {
  const dbPath = save.getSaveDbPath(name);
  closeSaveConnection(save.connections, name);
  const copyPath = keepSealedCopy(save, dbPath, 'replaced', now);
  console.warn(`[save] ${name} belongs to another account than the rest of the save: a copy is kept as ${copyPath}`);
  removePackages(dbPath);
  requireNoSidecars(dbPath);
  rmSync(dbPath);
  noteLostDatabase(save.saveDir, name);
  save.ensureCanonicalSaveDir();
};
