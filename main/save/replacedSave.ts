/**
 * When another account takes the save over, the old one is replaced. It waits for its owner. Whose it was is known from one
 * small file only, and when that is lost, the player himself counts as somebody else: then a sealed copy stays.
 */
import { existsSync } from 'node:fs';
import { keepSealedCopy } from './keptCopies.ts';
import type { SaveOwnership } from './ownership.ts';
import { closeSaveConnections } from './saveConnections.ts';
import { packagePathOf, removePackages, SAVE_NAMES } from './saveFiles.ts';
import { readSaveReadiness } from './saveReadiness.ts';
import type { SaveStore } from './saveStore.ts';
import { keepWaitingSave, removeWaitingSave } from './waitingSaves.ts';

/** Raises when the copy can't be written: then nothing may be replaced. Leaves the save closed. */
export const keepSaveOfAnotherOwner = (save: SaveStore, ownership: SaveOwnership, now: number): void => {
  const isOwn = ownership.ownsCanonicalSave();
  const found = isOwn ? null : readSaveReadiness(save.getGameStateDb);
  closeSaveConnections(save.connections);
  if (isOwn) return;

  const owner = ownership.loadAccountOwner();
  if (owner !== null && found === 'READY') keepWaitingSave(save, owner);
  // He has given his game up since.
  if (owner !== null && found === 'NO_GAME') removeWaitingSave(save, owner);
  // What can't be read may hold a game.
  const mustBeKept = found === 'UNREADABLE' || (owner === null && found === 'READY');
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
