/**
 * Repairs the first pages of a database, which say how to read it and where each table begins. When they are damaged, nothing
 * else can be found, but an older save usually has the same first pages.
 */
import { randomUUID } from 'node:crypto';
import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import {
  findDamagedTableDefinitions,
  hasExpectedTables,
  readTableDefinitions,
  type SchemaDefinition,
} from './expectedSaveTables.ts';
import {
  isDamageError,
  judgeSaveDamage,
  listFaults,
  openSaveInMemory,
  restoreFileHeader,
  runOrFalseIfDamaged,
} from './judgeSaveDamage.ts';
import { openSaveFileReadWrite, removeDatabaseFile, removeSidecarsOrThrow, type SaveName } from './saveFiles.ts';
import { runWithEditableSchema } from './schemaCleanup.ts';

/** Returns the content of the damaged file with a possible correction, or null when the correction doesn't apply. */
type Correction = (content: Buffer) => Buffer | null;

/** Corrects wrong letters in the names of tables and columns. The rows themselves are still in their places. */
const correctLetters =
  (known: readonly SchemaDefinition[]): Correction =>
  (content) => {
    const db = openSaveInMemory(content);
    try {
      const misspelt = findDamagedTableDefinitions(readTableDefinitions(db), known);
      if (misspelt.length === 0) return null;
      runWithEditableSchema(db, () => {
        const correct = db.prepare(
          'UPDATE sqlite_master SET type = @type, name = @name, tbl_name = @tbl_name, sql = @sql WHERE rowid = @place',
        );
        for (const { found, meant } of misspelt) correct.run({ ...meant, place: found.rowid });
      });
      return db.serialize();
    } finally {
      db.close();
    }
  };

const takeListOf =
  (older: Database): Correction =>
  (content) => {
    const pageSize = Number(older.pragma('page_size', { simple: true }));
    const pages = older.prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'sqlite_schema'").pluck().all();
    if (content.length < Math.max(1, ...pages) * pageSize) return null;
    const source = older.serialize();
    for (const page of pages) source.copy(content, (page - 1) * pageSize, (page - 1) * pageSize, page * pageSize);
    return restoreFileHeader(content);
  };

export interface TableListRepairServices {
  readonly name: SaveName;
  /**
   * Functions that open older saves, whose first pages may be the right ones. They return null for a save that is damaged itself.
   */
  readonly openOlder: readonly (() => Database | null)[];
  /** Called before the damaged file is replaced, so that a copy can be kept. */
  readonly keep: () => void;
}

/**
 * Tries several corrections, the smallest first. If none makes the file intact, returns false and leaves the file unchanged. No
 * connection may have the file open.
 */
export const restoreTableList = (dbPath: string, services: TableListRepairServices): boolean => {
  const takeList = (prepare: (older: Database) => Database): boolean =>
    services.openOlder.some((open) => ask(open, (older) => replaceWith(dbPath, takeListOf(prepare(older)), services)));
  return (
    replaceWith(dbPath, restoreFileHeader, services) ||
    correctDamagedTableDefinitions(dbPath, services) ||
    takeList((older) => older) ||
    // An upload to the game server runs VACUUM, which can move the tables within the file. So each older save is also tried after
    // a VACUUM of its own.
    takeList((older) => older.exec('VACUUM'))
  );
};

/**
 * Corrects wrong letters in the names of tables and columns. SQLite sees only other names there, and reports no damage. Returns
 * false when the file stays as it is.
 */
export const correctDamagedTableDefinitions = (dbPath: string, services: TableListRepairServices): boolean => {
  const known = services.openOlder.flatMap((open) => ask(open, readTableDefinitions) ?? []);
  return replaceWith(dbPath, correctLetters(known), services);
};

const ask = <Answer>(
  open: TableListRepairServices['openOlder'][number],
  question: (older: Database) => Answer,
): Answer | null => {
  const older = open();
  try {
    return older && question(older);
  } catch (error) {
    // The older save can be damaged, too, even if its package is intact.
    if (!isDamageError(error)) throw error;
    return null;
  } finally {
    older?.close();
  }
};

const replaceWith = (dbPath: string, correct: Correction, { name, keep }: TableListRepairServices): boolean =>
  runOrFalseIfDamaged(() => {
    const content = correct(readFileSync(dbPath));
    if (!content) return false;
    const candidatePath = `${dbPath}.mended-${process.pid}-${randomUUID()}.tmp`;
    try {
      writeFileSync(candidatePath, content);
      // The damaged file couldn't be opened, so its newest changes are still in the `-wal` file.
      if (existsSync(`${dbPath}-wal`)) copyFileSync(`${dbPath}-wal`, `${candidatePath}-wal`);
      if (!isComplete(candidatePath, name) || judgeSaveDamage(candidatePath, name, 'integrity_check') !== 'sound') return false;
      keep();
      removeSidecarsOrThrow(dbPath);
      moveFile(candidatePath, dbPath);
      return true;
    } finally {
      removeDatabaseFile(candidatePath);
    }
  });

/** The most faults that SQLite is asked to list. The number is high, because each unused page counts as a fault. */
const MAX_FAULTS = '100000';

/** Whether the file has all tables, and no other faults than unused pages, which are removed here. */
const isComplete = (dbPath: string, name: SaveName): boolean => {
  const db = openSaveFileReadWrite(dbPath);
  try {
    // The layout is checked first, because the table definitions of a forged save could keep the next check busy for ever.
    if (!hasExpectedTables(db, name)) return false;
    if (!listFaults(db, 'integrity_check', MAX_FAULTS).every((fault) => fault === 'ok' || /never used/.test(fault))) return false;
    db.exec('VACUUM');
    return !db.pragma('wal_checkpoint(TRUNCATE)', { simple: true });
  } finally {
    db.close();
  }
};
