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

/** A row of SQLite's list of tables and indexes. */
export interface SchemaDefinition {
  readonly rowid: number;
  readonly type: string;
  readonly name: string;
  readonly tbl_name: string;
  readonly sql: string;
}

const parts = ['type', 'name', 'tbl_name', 'sql'] as const;

/**
 * Returns the definitions of tables and indexes. Damage can bring rows of another table into this list: they lack a name, and are
 * left out.
 */
export const readTableDefinitions = (db: Database): readonly SchemaDefinition[] =>
  db
    .prepare<[], SchemaDefinition>('SELECT rowid, type, name, tbl_name, sql FROM sqlite_master')
    .all()
    .filter((one) => parts.every((part) => typeof one[part] === 'string'));

const isSame = (a: SchemaDefinition, b: SchemaDefinition): boolean => parts.every((part) => a[part] === b[part]);

interface Layout {
  /**
   * Empty saves, one for each layout that a new save can have: some columns are added only with the first flight that needs them.
   */
  readonly files: readonly Buffer[];
  /**
   * The definitions of all tables and indexes, with and without the columns that are added only with the first flight that needs
   * them.
   */
  readonly definitions: readonly SchemaDefinition[];
  /** For each table of the very first saves, its columns as `readKeyedColumns` returns them. */
  readonly firstColumns: ReadonlyMap<string, readonly string[]>;
  /** Every column that a save can have, as `describeColumns` returns it. */
  readonly columns: ReadonlySet<string>;
}

const layouts = new Map<SaveName, Layout>();

/** Returns the layout of a new save after its first opening. */
export const describeTablesOfNewSave = (name: SaveName): Layout => {
  const known = layouts.get(name);
  if (known) return known;
  const db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave[name]);
  const firstColumns = new Map(readTableNames(db).map((table) => [table, readKeyedColumns(db, table)]));
  const definitions: SchemaDefinition[] = [];
  const files: Buffer[] = [];
  const note = (): void => {
    definitions.push(...readTableDefinitions(db));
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
  const columns = new Set(readTableNames(db).flatMap((table) => describeColumns(db, table)));
  const layout = { files, definitions, firstColumns, columns };
  db.close();
  layouts.set(name, layout);
  return layout;
};

const readTableNames = (db: Database): string[] =>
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

const describeColumns = (db: Database, table: string): string[] =>
  db
    .prepare<[string], string>(`SELECT concat_ws(' ', name, type, "notnull", dflt_value, pk) FROM pragma_table_info(?)`)
    .pluck()
    .all(table)
    .map((column) => `${table}.${column}`);

/**
 * Whether this program could have made each definition. In older saves, the columns of a table may have another order, so the
 * definitions of tables are also compared column by column.
 */
export const hasOnlyKnownTables = (db: Database, name: SaveName): boolean => {
  const { definitions, columns } = describeTablesOfNewSave(name);
  return readTableDefinitions(db).every(
    (one) =>
      definitions.some(({ sql }) => sql === one.sql) ||
      (one.type === 'table' && describeColumns(db, one.name).every((column) => columns.has(column))),
  );
};

/**
 * The most tables and indexes that a save may have. Our saves have about two dozen of each. With far more, opening would take too
 * long, because SQLite searches the whole list for each of them.
 */
export const MAX_TABLES = 100;
/** The most columns that a table may have. Our widest table has less than half as many. */
const MAX_COLUMNS = 200;

/**
 * Whether the save has each table and column that every save has had from the first version on, and only tables that do nothing
 * but hold rows.
 */
export const hasExpectedTables = (db: Database, name: SaveName): boolean => {
  const { definitions, firstColumns } = describeTablesOfNewSave(name);
  const tables = readTableNames(db);
  if (tables.length > MAX_TABLES) return false;
  const own = new Set(definitions.map(({ sql }) => sql));
  const foreign = readTableDefinitions(db).filter(({ sql }) => !own.has(sql));
  return (
    foreign.length <= MAX_TABLES &&
    [...firstColumns.keys()].every((table) => tables.includes(table)) &&
    tables.every((table) => fitsTableLayout(db, table, firstColumns)) &&
    foreign.every((one) => one.type !== 'index' || isPlainIndex(db, one.name))
  );
};

export const fitsTableLayout = (db: Database, table: string, firstColumns: Layout['firstColumns']): boolean => {
  const columns = readKeyedColumns(db, table);
  return (
    columns.length <= MAX_COLUMNS &&
    (firstColumns.get(table) ?? []).every((column) => columns.includes(column)) &&
    isPlainTable(db, table) &&
    isNamed(db, table)
  );
};

/** Whether all names of columns can be read. No query can use a column whose name is damaged. */
const isNamed = (db: Database, table: string): boolean => !readColumnNames(db, table).some((name) => name.includes('\uFFFD'));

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
    defaults.every((value) => /^(?:NULL|-?[\d.]+|(['"])[^'"]*\1|CURRENT_\w+|datetime\('now'\))$/i.test(value))
  );
};

/** Whether the definition has a CHECK, or something that could hide one, such as a comment or unusual quotes. */
const hasCheck = (sql: string): boolean => /[[`]|--|\/\*/.test(sql) || /\bCHECK\b/i.test(sql.replace(/'[^']*'|"[^"]*"/g, ''));

const isPlainIndex = (db: Database, index: string): boolean =>
  db.prepare('SELECT 1 FROM pragma_index_xinfo(?) WHERE cid = -2').get(index) === undefined &&
  db
    .prepare('SELECT 1 FROM sqlite_master AS one, pragma_index_list(one.tbl_name) AS list WHERE list.name = ? AND list.partial')
    .get(index) === undefined;

/** How many letters may differ between a damaged definition and the right one. With more, it counts as another definition. */
const MAX_WRONG_LETTERS = 8;

const countWrongLetters = (found: string, meant: string): number => {
  if (found.length !== meant.length) return Number.POSITIVE_INFINITY;
  let wrong = 0;
  for (let at = 0; at < found.length; at += 1) if (found[at] !== meant[at]) wrong += 1;
  return wrong;
};

/** Finds the definitions that differ from a known one by only a few letters, and returns each with the right definition. */
export const findDamagedTableDefinitions = (
  definitions: readonly SchemaDefinition[],
  known: readonly SchemaDefinition[],
): readonly { readonly found: SchemaDefinition; readonly meant: SchemaDefinition }[] => {
  const absent = known.filter((one) => !definitions.some((found) => isSame(found, one)));
  return definitions.flatMap((found) => {
    if (known.some((one) => isSame(one, found))) return [];
    const meant = absent.find(
      (one) => parts.reduce((wrong, part) => wrong + countWrongLetters(found[part], one[part]), 0) <= MAX_WRONG_LETTERS,
    );
    return meant ? [{ found, meant }] : [];
  });
};
