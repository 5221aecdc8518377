/**
 * A save may come from anybody, and SQLite runs what its schema holds: a trigger with each change, a view in the place of
 * a table. Ours has tables, indexes and one trigger. Everything else goes before anything is read or written.
 */
import type { Database } from 'better-sqlite3';
import { NOTICE_TRIGGER } from './schema/emails.ts';

/**
 * SQLite itself writes these beginnings, whatever the statement looked like; virtual tables have another one. Never run a
 * definition from a save that isn't one of these, not even by itself: two in a row could attach a file and write into it.
 */
const isPlainDefinition = (sql: string): boolean =>
  /^CREATE (TABLE|INDEX|UNIQUE INDEX) /.test(sql) || sql === `CREATE TRIGGER ${NOTICE_TRIGGER}`;

export const dropForeignSchema = (db: Database): void => {
  // What it calls elsewhere, as a default or in an index, may have no effect.
  db.pragma('trusted_schema = OFF');
  // Ours has none, and others may take for ever.
  db.pragma('ignore_check_constraints = ON');
  const foreign = readList(db).filter(({ sql }) => sql !== null && !isPlainDefinition(sql));
  if (foreign.length === 0) return;
  console.warn(`[save] foreign triggers or views are removed from ${db.name}: ${foreign.length}`);
  editSchema(db, () => {
    const drop = db.prepare('DELETE FROM sqlite_master WHERE rowid = ?');
    for (const { rowid } of foreign) drop.run(rowid);
  });
};

/** SQLite would refuse to change some by their names. Reads the list of tables anew. */
export const editSchema = (db: Database, edit: () => void): void => {
  db.unsafeMode(true);
  db.pragma('writable_schema = ON');
  // Else each change waits for the disk.
  db.transaction(edit)();
  db.pragma('writable_schema = RESET');
  db.unsafeMode(false);
};

/** The first page of each table and index. */
export const listFirstPages = (db: Database): readonly number[] => readList(db).map(({ rootpage }) => rootpage);

interface ListEntry {
  readonly rowid: number;
  readonly rootpage: number;
  /** Null for an index that belongs to the definition of its table. */
  readonly sql: string | null;
}

const readList = (db: Database): readonly ListEntry[] => {
  const found: ListEntry[] = [];
  try {
    const entries = db.prepare<[], ListEntry>('SELECT rowid, rootpage, sql FROM sqlite_master');
    for (const entry of entries.iterate()) found.push(entry);
  } catch {
    // SQLite can't read any further either, and the caller is about to get the same error.
  }
  return found;
};
