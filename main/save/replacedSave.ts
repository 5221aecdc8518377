/**
 * When another account takes the save over, the old one is replaced. Whose it was is known from one small file only,
 * and when that is lost, the player himself counts as somebody else: so a sealed copy of his save stays.
 */
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { SaveOwnership } from './ownership.ts';
import { closeSaveConnections } from './saveConnections.ts';
import { asidePath, packagePathOf, SAVE_NAMES } from './saveFiles.ts';
import type { SaveStore } from './saveStore.ts';
import { writeFileAtomicSync } from './writeFileAtomic.ts';

/** Raises when the copy can't be written: then nothing may be replaced. Leaves the save closed. */
export const keepSaveOfAnotherOwner = (save: SaveStore, { ownsCanonicalSave }: SaveOwnership, now: number): void => {
  const mustBeKept = !ownsCanonicalSave() && mayHoldGame(save);
  closeSaveConnections(save.connections);
  if (!mustBeKept) return;
  const backups = path.join(save.saveDir, 'backups');
  mkdirSync(backups, { recursive: true });
  for (const name of SAVE_NAMES) {
    const dbPath = save.getSaveDbPath(name);
    const copyPath = asidePath(path.join(backups, packagePathOf(name)), 'replaced', now);
    if (existsSync(dbPath)) {
      save.cipher.encryptFile(dbPath, copyPath);
      // Left by a crash, and not yet taken up: it holds the newest changes.
      if (existsSync(`${dbPath}-wal`)) save.cipher.encryptFile(`${dbPath}-wal`, `${copyPath}-wal`);
    } else if (existsSync(packagePathOf(dbPath))) {
      writeFileAtomicSync(copyPath, readFileSync(packagePathOf(dbPath)));
    } else continue;
    console.warn(`[save] ${name} belongs to no known account or to another one: a copy is kept as ${copyPath}`);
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
