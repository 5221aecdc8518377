/** Recognises a save that a later version of the game has written, so that this version doesn't change it. */
import type { Database } from 'better-sqlite3';
import { judgeTable } from './judgeSaveDamage.ts';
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
    if (!isPlain(db)) return null;
    const check = resolveSaveSchemaVersion(db);
    // Damage, too, can make a save claim a later version. So the claim counts only if the player's table is intact.
    const isLater = check.status === 'newerThanApp' && judgeTable(db, 'user_status') === 'sound';
    return isLater ? new SaveSchemaVersionError(check, null) : null;
  } catch {
    // If the file can't be read, the checks that follow find out what is wrong with it.
    return null;
  } finally {
    db?.close();
  }
};

/** Whether `user_status` is an ordinary table. In a forged save, reading a view or a generated column might never end. */
const isPlain = (db: Database): boolean =>
  db.prepare("SELECT 1 FROM pragma_table_list('user_status') WHERE type = 'table'").get() !== undefined &&
  db.prepare("SELECT 1 FROM pragma_table_xinfo('user_status') WHERE hidden").get() === undefined;
