/**
 * Brings what only another version of the game stores into a rebuilt save. A migration may still need it, or the player returns to
 * the later version.
 */
import type { Database } from 'better-sqlite3';
import { isPlainDefault } from './expectedSaveTables.ts';
import { isDamageError, quoteSqlName, runOrFalseIfDamaged } from './judgeSaveDamage.ts';

export interface Column {
  readonly name: string;
  readonly type: string;
  readonly notnull: number;
  readonly dflt_value: string | null;
  /** The column's place in the primary key, from 1, or else 0. */
  readonly pk: number;
}

/** Returns the columns of a table, and none when the table is missing or its definition is damaged. */
export const readColumns = (db: Database, table: string): readonly Column[] => {
  try {
    return db.prepare<[string], Column>('SELECT * FROM pragma_table_info(?)').all(table);
  } catch (error) {
    if (!isDamageError(error)) throw error;
    return [];
  }
};

/** Returns the names of all tables, or of those in front of the damage. */
const readUndamagedTableNames = (db: Database): readonly string[] => {
  const found: string[] = [];
  runOrFalseIfDamaged(() => {
    const names = db.prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'").pluck();
    for (const name of names.iterate()) found.push(name);
    return true;
  });
  return found.filter((name) => /^(?!sqlite_)\w+$/.test(name));
};

/** The most columns that are added. A forged save may have thousands, each in a table of its own. */
const MAX_ADDED = 60;

/** Adds the tables and columns that only `source` has. They are written anew, so that nothing else of their definitions counts. */
export const addUnknownColumns = (db: Database, source: Database): void => {
  // In a forged save, a table may have the name of an index. What can't be added is left out.
  const run = (sql: string): boolean => runOrFalseIfDamaged(() => db.prepare(sql).run().changes >= 0);
  let left = MAX_ADDED;
  for (const table of readUndamagedTableNames(source)) {
    if (left <= 0) return;
    const own = readColumns(db, table).map(({ name }) => name.toLowerCase());
    const added = readColumns(source, table)
      .filter((column) => isPlain(column) && !own.includes(column.name.toLowerCase()))
      .slice(0, left);
    left -= added.length;
    if (own.length > 0) {
      for (const column of added) run(`ALTER TABLE ${quoteSqlName(table)} ADD COLUMN ${define(column)}`);
    } else if (added.length > 0) {
      const keys = added.filter(({ pk }) => pk > 0).sort((a, b) => a.pk - b.pk);
      const key = keys.length > 0 ? [`PRIMARY KEY (${keys.map(({ name }) => quoteSqlName(name)).join(', ')})`] : [];
      run(`CREATE TABLE ${quoteSqlName(table)} (${[...added.map(define), ...key].join(', ')})`);
    }
  }
};

const isPlain = ({ name, type, dflt_value }: Column): boolean =>
  /^\w+$/.test(name) && /^\w*$/.test(type) && (dflt_value === null || isPlainDefault(dflt_value));

const define = ({ name, type, notnull, dflt_value }: Column): string => {
  const fallback = dflt_value === null ? '' : ` DEFAULT ${dflt_value.includes('(') ? `(${dflt_value})` : dflt_value}`;
  // SQLite adds no column that must have a value without saying which.
  return `${quoteSqlName(name)} ${type}${fallback}${notnull && fallback ? ' NOT NULL' : ''}`;
};
