/**
 * When another account takes the save over, the old one is replaced. Whose it was is known from one small file only,
 * and when that is lost, the player himself counts as somebody else: so a sealed copy of his save stays.
 */
import { existsSync } from 'node:fs';
import { keepSealedCopy } from './keptCopies.ts';
import type { SaveOwnership } from './ownership.ts';
import { closeSaveConnections } from './saveConnections.ts';
import { packagePathOf, removePackages, SAVE_NAMES } from './saveFiles.ts';
import type { SaveStore } from './saveStore.ts';

/** Raises when the copy can't be written: then nothing may be replaced. Leaves the save closed. */
export const keepSaveOfAnotherOwner = (save: SaveStore, { ownsCanonicalSave }: SaveOwnership, now: number): void => {
  const isOwn = ownsCanonicalSave();
  const mustBeKept = !isOwn && mayHoldGame(save);
  closeSaveConnections(save.connections);
  if (isOwn) return;
  for (const name of SAVE_NAMES) {
    const dbPath = save.getSaveDbPath(name);
    const filePath = [dbPath, packagePathOf(dbPath)].find(existsSync);
    if (mustBeKept && filePath) {
      const copyPath = keepSealedCopy(save, filePath, 'replaced', now);
      console.warn(`[save] ${name} belongs to no known account or to another one: a copy is kept as ${copyPath}`);
    }
    if (filePath === dbPath) removePackages(dbPath);
  }
};

/** What can't be read may hold one. */
const mayHoldGame = (save: SaveStore): boolean => {
  try {
    return save.getGameStateDb().prepare('SELECT 1 FROM user_status').get() !== undefined;
  } catch (error) {
    console.warn('[save] the save to be replaced cannot be read', error);
    return true;
  }
};
