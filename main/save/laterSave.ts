/** A save that a later version of the program has written holds what this one doesn't know. */
import type { Database } from 'better-sqlite3';
import { judgeTable } from './saveCondition.ts';
import { openSaveFileReadOnly } from './saveFiles.ts';
import { resolveSaveSchemaVersion, SaveSchemaVersionError } from './saveSchemaVersion.ts';

/** Asked before anything changes it: to this program it may look damaged. Null for every other file. */
export const findLaterSave = (dbPath: string): SaveSchemaVersionError | null => {
  let db: Database | undefined;
  try {
    db = openSaveFileReadOnly(dbPath);
    if (!isPlain(db)) return null;
    const check = resolveSaveSchemaVersion(db);
    // Damage could say so, too.
    const isLater = check.status === 'newerThanApp' && judgeTable(db, 'user_status') === 'sound';
    return isLater ? new SaveSchemaVersionError(check, null) : null;
  } catch {
    // Whoever judges it next finds out what is wrong.
    return null;
  } finally {
    db?.close();
  }
};

/** Else the mere question could take for ever. */
const isPlain = (db: Database): boolean =>
  db.prepare("SELECT 1 FROM pragma_table_list('user_status') WHERE type = 'table'").get() !== undefined &&
  db.prepare("SELECT 1 FROM pragma_table_xinfo('user_status') WHERE hidden").get() === undefined;
