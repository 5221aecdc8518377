/**
 * Removes everything from a save's schema except tables, indexes and our one trigger, before anything is read or written. A save
 * may come from anybody, and SQLite would run its triggers and views.
 */
import type { Database } from 'better-sqlite3';
import { REMEMBER_DELETED_NOTICES_TRIGGER } from './schema/emails.ts';

/**
 * Whether the SQL defines a plain table, an index, or our one trigger. SQLite itself writes the first words of a stored
 * definition, so they can be trusted. Never run any other SQL from a save: it could attach another file and write into it.
 */
const isPlainDefinition = (sql: string): boolean =>
  /^CREATE (TABLE|INDEX|UNIQUE INDEX) /.test(sql) || sql === `CREATE TRIGGER ${REMEMBER_DELETED_NOTICES_TRIGGER}`;

export const dropForeignSchema = (db: Database): void => {
  // Without this, the defaults and indexes of a forged save could call functions with side effects.
  db.pragma('trusted_schema = OFF');
  // Our tables have no CHECK constraints, and checking those of a forged save might never end.
  db.pragma('ignore_check_constraints = ON');
  const foreign = readList(db).filter(({ sql }) => sql !== null && !isPlainDefinition(sql));
  if (foreign.length === 0) return;
  console.warn(`[save] foreign triggers or views are removed from ${db.name}: ${foreign.length}`);
  runWithEditableSchema(db, () => {
    const drop = db.prepare('DELETE FROM sqlite_master WHERE rowid = ?');
    for (const { rowid } of foreign) drop.run(rowid);
  });
};

/**
 * Lets `edit` change `sqlite_master` directly, since SQLite refuses to drop some entries by name. Then reads the list of tables
 * again.
 */
export const runWithEditableSchema = (db: Database, edit: () => void): void => {
  db.unsafeMode(true);
  db.pragma('writable_schema = ON');
  // Without a transaction, each change would wait for the disk.
  db.transaction(edit)();
  db.pragma('writable_schema = RESET');
  db.unsafeMode(false);
};

interface ListEntry {
  readonly rowid: number;
  /** Null for an index that SQLite has created itself, because a column must be unique. */
  readonly sql: string | null;
}

const readList = (db: Database): readonly ListEntry[] => {
  const found: ListEntry[] = [];
  try {
    const entries = db.prepare<[], ListEntry>('SELECT rowid, sql FROM sqlite_master');
    for (const entry of entries.iterate()) found.push(entry);
  } catch {
    // If SQLite can't read the rest of the list, the caller is about to get the same error.
  }
  return found;
};
