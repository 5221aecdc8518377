/**
 * The first pages of a database say how it is to be read, and where each table begins. Where they are damaged, nothing else
 * can be found; but as a rule they read as they did in an older save.
 */
import { randomUUID } from 'node:crypto';
import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { editSchema } from './plainSchema.ts';
import { judgeSave, listFaults, openSaveInMemory, restoreHead, unlessDamaged } from './saveCondition.ts';
import { openSaveFileReadWrite, removeDatabaseFile, requireNoSidecars, type SaveName } from './saveFiles.ts';
import { type Definition, findMisspelt, fitsLayout, readDefinitions } from './saveLayout.ts';

/** Gives the content of the damaged file as it may have been. Null when it can't have been so. */
type Correction = (content: Buffer) => Buffer | null;

/** The rows lie there as they did: only what they are called is wrong. */
const correctLetters =
  (known: readonly Definition[]): Correction =>
  (content) => {
    const db = openSaveInMemory(content);
    try {
      const misspelt = findMisspelt(readDefinitions(db), known);
      if (misspelt.length === 0) return null;
      editSchema(db, () => {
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
    return restoreHead(content);
  };

export interface Restoring {
  readonly name: SaveName;
  /** Older saves, which may know how the first pages read. Null for one that is damaged itself. */
  readonly openOlder: readonly (() => Database | null)[];
  /** May copy the damaged file before it goes. */
  readonly keep: () => void;
}

/** No connection may hold the file. False when nothing makes it sound: then it hasn't changed. What changes least comes first. */
export const restoreTableList = (dbPath: string, restoring: Restoring): boolean => {
  const takeList = (prepare: (older: Database) => Database): boolean =>
    restoring.openOlder.some((open) => ask(open, (older) => replaceWith(dbPath, takeListOf(prepare(older)), restoring)));
  return (
    replaceWith(dbPath, restoreHead, restoring) ||
    restoreLetters(dbPath, restoring) ||
    takeList((older) => older) ||
    // Each backup brings the tables into the order that they get here.
    takeList((older) => older.exec('VACUUM'))
  );
};

/** Also in a file that can be read from end to end: false when there was nothing to correct. */
export const restoreLetters = (dbPath: string, restoring: Restoring): boolean => {
  const known = restoring.openOlder.flatMap((open) => ask(open, readDefinitions) ?? []);
  return replaceWith(dbPath, correctLetters(known), restoring);
};

const ask = <Answer>(open: Restoring['openOlder'][number], question: (older: Database) => Answer): Answer | null => {
  const older = open();
  try {
    return older && question(older);
  } finally {
    older?.close();
  }
};

const replaceWith = (dbPath: string, correct: Correction, { name, keep }: Restoring): boolean =>
  unlessDamaged(() => {
    const content = correct(readFileSync(dbPath));
    if (!content) return false;
    const candidatePath = `${dbPath}.mended-${process.pid}-${randomUUID()}.tmp`;
    try {
      writeFileSync(candidatePath, content);
      // While a file can't be opened, nobody takes up what stands there.
      if (existsSync(`${dbPath}-wal`)) copyFileSync(`${dbPath}-wal`, `${candidatePath}-wal`);
      if (!isComplete(candidatePath, name) || judgeSave(candidatePath, name, 'integrity_check') !== 'sound') return false;
      keep();
      requireNoSidecars(dbPath);
      moveFile(candidatePath, dbPath);
      return true;
    } finally {
      removeDatabaseFile(candidatePath);
    }
  });

/** As many as there may be unused pages. */
const MAX_FAULTS = '100000';

/** Writes it anew, without what is unused. */
const isComplete = (dbPath: string, name: SaveName): boolean => {
  const db = openSaveFileReadWrite(dbPath);
  try {
    // First: what else definitions have SQLite work out may take for ever.
    if (!fitsLayout(db, name)) return false;
    if (!listFaults(db, 'integrity_check', MAX_FAULTS).every((fault) => fault === 'ok' || /never used/.test(fault))) return false;
    db.exec('VACUUM');
    return !db.pragma('wal_checkpoint(TRUNCATE)', { simple: true });
  } finally {
    db.close();
  }
};
