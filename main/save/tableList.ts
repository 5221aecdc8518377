/**
 * The first pages of a database say where each table begins. Where they are damaged, nothing else can be found; but as a rule
 * they read as they did in an older save.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { listFaults, unlessDamaged } from './saveCondition.ts';
import { openSaveFileReadWrite, removeDatabaseFile, requireNoSidecars } from './saveFiles.ts';

/**
 * No connection may hold the file, whose log is empty. False when the list of tables in `older` doesn't fit it: then nothing
 * has changed. `isSound` looks at the file as it would be, `keep` may copy the damaged one before it goes.
 */
export const restoreTableList = (
  dbPath: string,
  older: Database,
  isSound: (candidatePath: string) => boolean,
  keep: () => void,
): boolean => {
  const candidatePath = `${dbPath}.mended-${process.pid}-${randomUUID()}.tmp`;
  const isRestored = (): boolean => {
    const content = putTableList(readFileSync(dbPath), older);
    if (!content) return false;
    try {
      writeFileSync(candidatePath, content);
      if (!isComplete(candidatePath) || !isSound(candidatePath)) return false;
      keep();
      requireNoSidecars(dbPath);
      moveFile(candidatePath, dbPath);
      return true;
    } finally {
      removeDatabaseFile(candidatePath);
    }
  };
  // Each backup brings the tables into the order that the second one has.
  return unlessDamaged(isRestored) || unlessDamaged(() => older.exec('VACUUM').open && isRestored());
};

/** Null when the file ends before them. */
const putTableList = (content: Buffer, older: Database): Buffer | null => {
  const pageSize = Number(older.pragma('page_size', { simple: true }));
  const pages = older.prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'sqlite_schema'").pluck().all();
  if (content.length < Math.max(1, ...pages) * pageSize) return null;
  const source = older.serialize();
  for (const page of pages) source.copy(content, (page - 1) * pageSize, (page - 1) * pageSize, page * pageSize);
  // With a log.
  content.fill(2, 18, 20);
  content.writeUInt32BE(Math.floor(content.length / pageSize), 28);
  // Which pages are unused was true of the older one only.
  return content.fill(0, 32, 40);
};

/** As many as there may be unused pages. */
const MAX_FAULTS = '100000';

/** Writes it anew, without what is unused. */
const isComplete = (dbPath: string): boolean => {
  const db = openSaveFileReadWrite(dbPath);
  try {
    if (!listFaults(db, 'integrity_check', MAX_FAULTS).every((fault) => fault === 'ok' || /never used/.test(fault))) return false;
    db.exec('VACUUM');
    return !db.pragma('wal_checkpoint(TRUNCATE)', { simple: true });
  } finally {
    db.close();
  }
};
