/**
 * Repairs the first pages of a database, which say how to read it and where each table begins. When they are damaged, nothing
 * else can be found, but an older save usually has the same first pages.
 */
import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { describeTablesOfNewSave, hasExpectedTables } from './expectedSaveTables.ts';
import {
  ask,
  isDatabaseReadable,
  isSaveSound,
  isTableListSound,
  isWholeExceptUnusedPages,
  openSaveInMemory,
  restoreFileHeader,
  runOrFalseIfDamaged,
} from './judgeSaveDamage.ts';
import type { ReadOlderSave } from './mendSave.ts';
import { openSaveFileReadWrite, replaceDatabase, type SaveName } from './saveFiles.ts';

/**
 * Tries the first pages of older saves, and then those of empty saves. If none makes the file intact, returns false and
 * leaves the file unchanged. `beforeReplacing` is called before the file is replaced. No connection may have the file open.
 */
export const restoreTableList = (
  dbPath: string,
  name: SaveName,
  readOlder: readonly ReadOlderSave[],
  beforeReplacing: () => void,
): boolean => {
  const replaceWith = (correct: (content: Buffer) => Buffer): boolean =>
    replaceDatabase(dbPath, (candidatePath) =>
      runOrFalseIfDamaged(() => {
        writeFileSync(candidatePath, correct(readFileSync(dbPath)));
        // The damaged file couldn't be opened, so its newest changes are still in the `-wal` file.
        if (existsSync(`${dbPath}-wal`)) copyFileSync(`${dbPath}-wal`, `${candidatePath}-wal`);
        if (!isComplete(candidatePath, name) || !isSaveSound(candidatePath, name, 'integrity_check')) return false;
        beforeReplacing();
        return true;
      }),
    );
  const replaceWithListOf = (save: Database): boolean => {
    const replace = (): boolean => replaceWith((content) => takeListOf(save, content));
    if (replace()) return true;
    // An upload to the game server runs VACUUM, which can move the tables within the file. So the list is also tried as VACUUM
    // makes it. In a damaged or forged save, VACUUM could never end.
    if (!hasExpectedTables(save, name) || !isDatabaseReadable(save)) return false;
    save.exec('VACUUM');
    return replace();
  };
  // If the first pages are right, the damage is elsewhere. An older list could make it disappear, together with newer columns.
  if (isTableListSound(dbPath, name)) return false;
  return (
    replaceWith(restoreFileHeader) ||
    readOlder.some((read) => {
      const { content, isIntact } = read();
      return isIntact && ask(openSaveInMemory(content), replaceWithListOf);
    }) ||
    describeTablesOfNewSave(name)
      .files.toReversed()
      .some((file) => ask(openSaveInMemory(Buffer.from(file)), replaceWithListOf))
  );
};

const takeListOf = (older: Database, content: Buffer): Buffer => {
  const pageSize = Number(older.pragma('page_size', { simple: true }));
  const pages = older.prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'sqlite_schema'").pluck().all();
  const source = older.serialize();
  for (const page of pages) source.copy(content, (page - 1) * pageSize, (page - 1) * pageSize, page * pageSize);
  return restoreFileHeader(content);
};

/** Whether the file has all tables, and no other faults than unused pages, which are removed here. */
const isComplete = (dbPath: string, name: SaveName): boolean => {
  const db = openSaveFileReadWrite(dbPath);
  try {
    // The layout is checked first, because the table definitions of a forged save could keep the next check busy for ever.
    if (!hasExpectedTables(db, name) || !isWholeExceptUnusedPages(db, 'integrity_check')) return false;
    db.exec('VACUUM');
    return !db.pragma('wal_checkpoint(TRUNCATE)', { simple: true });
  } finally {
    db.close();
  }
};
