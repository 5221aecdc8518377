/**
 * A save may come from anybody, and SQLite runs what its schema holds: a trigger with each change, a view in the place of
 * a table. Ours has tables, indexes and one trigger. Everything else goes before anything is read or written.
 */
import type { Database } from 'better-sqlite3';
import { NOTICE_TRIGGER } from './schema/emails.ts';

// SQLite itself writes these beginnings, whatever a statement looked like. Virtual tables have another one.
const isForeign = `sql NOT GLOB 'CREATE TABLE *' AND sql NOT GLOB 'CREATE INDEX *' AND sql NOT GLOB 'CREATE UNIQUE INDEX *'
  AND sql <> 'CREATE TRIGGER ' || ?`;

export const dropForeignSchema = (db: Database): void => {
  // What it calls elsewhere, as a default or in an index, may have no effect.
  db.pragma('trusted_schema = OFF');
  if (!holdsForeignSchema(db)) return;
  // Deleted by name, one could keep itself from going by an odd name.
  db.unsafeMode(true);
  db.pragma('writable_schema = ON');
  const { changes } = db.prepare(`DELETE FROM sqlite_master WHERE ${isForeign}`).run(NOTICE_TRIGGER);
  db.pragma('writable_schema = RESET');
  db.unsafeMode(false);
  console.warn(`[save] ${changes} foreign triggers or views were removed from ${db.name}`);
};

const holdsForeignSchema = (db: Database): boolean => {
  try {
    return db.prepare(`SELECT 1 FROM sqlite_master WHERE ${isForeign}`).get(NOTICE_TRIGGER) !== undefined;
  } catch {
    // A file that can't be read runs nothing either, and whoever opened it is about to hear so.
    return false;
  }
};
