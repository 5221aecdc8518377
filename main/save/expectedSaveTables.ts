/**
 * Describes the tables of a save as this program makes them, and checks whether those of another file are acceptable. A save may
 * come from anybody, and its definitions may be damaged.
 */
import Sqlite, { type Database } from 'better-sqlite3';
import type { SaveName } from './saveFiles.ts';
import { readColumnNames } from './schema/columns.ts';
import { tableDefinitionsOfEmptySave } from './schema/emptySaves.ts';
import { addServerFlightIdColumn, addUniqueFlightKeyColumn } from './schema/flightLogAndLedgerColumns.ts';
import { ensureUserStatusSchema } from './schema/playerAndCompanyColumns.ts';
import { upgradeFlightLog } from './upgradeFlightLog.ts';
import { upgradeGameState } from './upgradeGameState.ts';

interface Layout {
  /**
   * Empty saves, one for each layout that a new save can have: some columns are added only with the first flight that needs them.
   */
  readonly files: readonly Buffer[];
  /** The columns of each table, in all these files together. */
  readonly tables: ReadonlyMap<string, readonly string[]>;
  /** The SQL definitions of all tables and indexes in these files. */
  readonly definitions: ReadonlySet<unknown>;
  /** For each table of the very first saves, its columns as `readKeyedColumns` returns them. */
  readonly firstColumns: ReadonlyMap<string, readonly string[]>;
}

const layouts = new Map<SaveName, Layout>();

/** Returns the layout of a new save after its first opening. */
export const describeTablesOfNewSave = (name: SaveName): Layout => {
  const known = layouts.get(name);
  if (known) return known;
  const db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave[name]);
  const firstColumns = new Map(readTableNames(db).map((table) => [table, readKeyedColumns(db, table)]));
  const definitions: unknown[] = [];
  const files: Buffer[] = [];
  const note = (): void => {
    definitions.push(...readDefinitions(db).map(({ sql }) => sql));
    files.push(db.serialize());
  };
  if (name === 'game_state.db') {
    ensureUserStatusSchema(db);
    const nobody = new Sqlite(':memory:');
    nobody.exec('CREATE TABLE employees (id, name, name_kr, role, grade, nationality, gender, image_file)');
    upgradeGameState(db, () => nobody, new Date());
    nobody.close();
  } else {
    upgradeFlightLog(db);
    note();
    addUniqueFlightKeyColumn(db);
    note();
    addServerFlightIdColumn(db);
  }
  note();
  const tables = new Map(readTableNames(db).map((table) => [table, readColumnNames(db, table)]));
  const layout = { files, tables, definitions: new Set(definitions), firstColumns };
  db.close();
  layouts.set(name, layout);
  return layout;
};

const readDefinitions = (db: Database) =>
  db.prepare<[], { type: unknown; name: string; sql: unknown }>('SELECT type, name, sql FROM sqlite_master').all();

export const readTableNames = (db: Database): string[] =>
  db
    .prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite^_%' ESCAPE '^'")
    .pluck()
    .all();

/**
 * Returns the names of the columns. The names of primary keys are followed by their type, because an INTEGER primary key is the
 * id of the row itself.
 */
const readKeyedColumns = (db: Database, table: string): string[] =>
  db
    .prepare<[string], string>("SELECT name || CASE WHEN pk THEN ' ' || pk || upper(type) ELSE '' END FROM pragma_table_info(?)")
    .pluck()
    .all(table);

/**
 * The most tables and indexes that a save may have. Our saves have about two dozen of each. With far more, opening would take too
 * long, because SQLite searches the whole list for each of them.
 */
const MAX_TABLES = 100;
/** The most columns that a table may have. Our widest table has less than half as many. */
const MAX_COLUMNS = 200;

/**
 * Whether the save has each table and column that every save has had from the first version on, and only tables that do nothing
 * but hold rows.
 */
export const hasExpectedTables = (db: Database, name: SaveName): boolean => {
  const { definitions, firstColumns, tables: known } = describeTablesOfNewSave(name);
  const tables = readTableNames(db);
  const foreign = readDefinitions(db).filter(({ sql }) => !definitions.has(sql));
  if (tables.length > MAX_TABLES || foreign.length > MAX_TABLES || hasWrongLetter(tables, [...known.keys()])) return false;
  const fits = (table: string): boolean => {
    const columns = readKeyedColumns(db, table);
    return (
      columns.length <= MAX_COLUMNS &&
      (firstColumns.get(table) ?? []).every((column) => columns.includes(column)) &&
      isPlainTable(db, table) &&
      !hasWrongLetter(readColumnNames(db, table), known.get(table) ?? [])
    );
  };
  return (
    [...firstColumns.keys()].every((table) => tables.includes(table)) &&
    tables.every(fits) &&
    foreign.every((one) => one.type !== 'index' || isPlainIndex(db, one.name))
  );
};

/**
 * Whether damage has changed a letter in one of the names. The table or column would then count as another one, and its values
 * would be lost, although they can still be read.
 */
const hasWrongLetter = (names: readonly string[], known: readonly string[]): boolean => {
  const absent = known.filter((one) => !names.includes(one));
  const isLike = (name: string, other: string): boolean =>
    name.length === other.length && [...name].filter((letter, at) => letter !== other[at]).length === 1;
  return names.some((name) => !known.includes(name) && (name.includes('\uFFFD') || absent.some((other) => isLike(name, other))));
};

/**
 * Whether SQLite has nothing to compute for the rows, such as generated columns or checks. A forged save could keep the game busy
 * with that for ever.
 */
const isPlainTable = (db: Database, table: string): boolean => {
  const count = (sql: string): number => db.prepare<[string], number>(`SELECT COUNT(*) FROM ${sql}`).pluck().get(table) ?? 0;
  const defaults = db
    .prepare<[string], string>('SELECT dflt_value FROM pragma_table_info(?) WHERE dflt_value IS NOT NULL')
    .pluck()
    .all(table);
  const sql = db.prepare<[string], unknown>('SELECT sql FROM sqlite_master WHERE name = ?').pluck().get(table) ?? '';
  return (
    typeof sql === 'string' &&
    !hasCheck(sql) &&
    count("pragma_table_list(?) WHERE type <> 'table' OR wr OR strict") === 0 &&
    count('pragma_table_xinfo(?) WHERE hidden') === 0 &&
    count('pragma_foreign_key_list(?)') === 0 &&
    count("pragma_index_list(?) WHERE origin = 'u'") === 0 &&
    defaults.every(isPlainDefault)
  );
};

/** Whether a column's default value is a constant or the present time. */
export const isPlainDefault = (sql: string): boolean =>
  /^(?:NULL|-?[\d.]+|(['"])[^'"]*\1|CURRENT_\w+|datetime\('now'\))$/i.test(sql);

/** Whether the definition has a CHECK, or something that could hide one, such as a comment or unusual quotes. */
const hasCheck = (sql: string): boolean => /[[`]|--|\/\*/.test(sql) || /\bCHECK\b/i.test(sql.replace(/'[^']*'|"[^"]*"/g, ''));

const isPlainIndex = (db: Database, index: string): boolean =>
  db.prepare('SELECT 1 FROM pragma_index_xinfo(?) WHERE cid = -2').get(index) === undefined &&
  db
    .prepare('SELECT 1 FROM sqlite_master AS one, pragma_index_list(one.tbl_name) AS list WHERE list.name = ? AND list.partial')
    .get(index) === undefined;
