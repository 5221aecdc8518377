/** Recognises a save that a later version of the game has written, so that this version doesn't change it. */
import type { Database } from 'better-sqlite3';
import { isTableWhole } from './judgeSaveDamage.ts';
import { openSaveFileReadOnly } from './saveFiles.ts';
import { resolveSaveSchemaVersion, SaveSchemaVersionError } from './saveSchemaVersion.ts';

/**
 * Returns an error if a later version has written the save, or else null. To be called before any repair, because such a save can
 * look damaged to this version.
 */
export const detectSaveOfNewerVersion = (dbPath: string): SaveSchemaVersionError | null => {
  let db: Database | undefined;
  try {
    db = openSaveFileReadOnly(dbPath);
    // Damage, too, can make a save claim a later version. So the claim counts only if the player's table is intact.
    if (!isTableWhole(db, 'user_status')) return null;
    const check = resolveSaveSchemaVersion(db);
    return check.status === 'newerThanApp' ? new SaveSchemaVersionError(check, null) : null;
  } catch {
    // If the file can't be read, the checks that follow find out what is wrong with it.
    return null;
  } finally {
    db?.close();
  }
};
