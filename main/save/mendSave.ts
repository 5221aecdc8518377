/**
 * Rebuilds a damaged database: an empty save gets all rows that can still be read. The rows of damaged pages come from older
 * copies, as far as those have them.
 */
import { writeFileSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';
import { addUnknownColumns, type Column, readColumns } from './columnsOfOtherVersions.ts';
import { describeTablesOfNewSave, readTableNames } from './expectedSaveTables.ts';
import { isTableWhole, openDamagedSave, openSaveInMemory, quoteSqlName, runOrFalseIfDamaged } from './judgeSaveDamage.ts';
import { everyRow, type Row, type RowRange, readRowsAroundDamage } from './readRowsAroundDamage.ts';
import { replaceDatabase, type SaveName, withDatabase } from './saveFiles.ts';

/** Reads an older save. It is read only when its turn has come, because it takes up much memory. */
export type ReadOlderSave = () => { readonly content: Buffer; readonly isIntact: boolean };

interface MendingOptions {
  /** Called before the file is replaced, with the names of the tables that have lost rows. */
  readonly beforeReplacing: (lacking: readonly string[]) => void;
  /** Whether nothing else has helped. The save then gets only today's tables and columns, and is left empty if necessary. */
  readonly isLastResort: boolean;
}

/**
 * Rebuilds the database with the help of older saves, the newest first. Returns false and leaves the file unchanged if it has
 * nothing to add to them, or if no player is left. No connection may have the file open.
 */
export const mendSave = (
  dbPath: string,
  name: SaveName,
  readOlder: readonly ReadOlderSave[],
  { beforeReplacing, isLastResort }: MendingOptions,
): boolean =>
  replaceDatabase(dbPath, (mendedPath) => {
    writeFileSync(mendedPath, describeTablesOfNewSave(name).files.at(-1) ?? '');
    const { isWorthUsing, lacking } = withDatabase(new Sqlite(mendedPath), (mended) =>
      mended.transaction(fill)(mended, dbPath, name, readOlder, isLastResort),
    );
    if (!isWorthUsing && !isLastResort) return false;
    beforeReplacing(lacking);
    return true;
  });

/** A table that is being copied. */
interface Copy {
  readonly table: string;
  /** Where rows are still missing. */
  missing: readonly RowRange[];
  /** Functions that add the rows of which only a part is damaged. */
  readonly addDamagedRows: readonly (() => void)[];
}

const fill = (mended: Database, dbPath: string, name: SaveName, readOlder: readonly ReadOlderSave[], isLastResort: boolean) => {
  const known = [...describeTablesOfNewSave(name).tables.keys()];
  const isHistory = name === 'flight_log.db';
  let hasFlights = false;
  const { copies, isLeft } = withDatabase(openDamagedSave(dbPath), (damaged) => {
    if (!isLastResort) addUnknownColumns(mended, damaged);
    if (!isHistory) copyNumbersGiven(mended, damaged);
    hasFlights = readColumns(damaged, 'flight_log').length > 0;
    return {
      copies: readTableNames(mended).map((table) => copyDamagedTable(mended, damaged, table, isHistory)),
      isLeft: known.some((table) => readColumns(damaged, table).length > 0),
    };
  });
  const lacking = copies.flatMap(({ table, missing }) => (missing.length > 0 && known.includes(table) ? table : []));
  // Only one save is in memory at a time, because a long career has several hundred megabytes.
  for (const read of readOlder) {
    withDatabase(openSaveInMemory(read().content), (older) => {
      hasFlights ||= readColumns(older, 'flight_log').length > 0;
      if (!isHistory) copyNumbersGiven(mended, older);
      for (const copy of copies) {
        const left = addMissingRows(mended, older, copy);
        // This copy, too, may lack rows without causing an error. In a history, the next one may add them.
        if (!isHistory) copy.missing = left;
      }
    });
  }
  // If no older copy has these rows, damaged ones are better than none.
  for (const { addDamagedRows } of copies) for (const add of addDamagedRows) add();
  if (isHistory) return { lacking, isWorthUsing: isLeft && hasFlights };
  keepOnePlayer(mended);
  return { lacking, isWorthUsing: isLeft && mended.prepare('SELECT 1 FROM user_status').get() !== undefined };
};

/** Keeps the player with the id 1. If there is none, the first player gets this id. */
const keepOnePlayer = (mended: Database): void => {
  mended.exec(`
    DELETE FROM user_status WHERE id <> (SELECT id FROM user_status ORDER BY id <> 1, id LIMIT 1);
    UPDATE user_status SET id = 1;
  `);
};

/** Returns the names in the order in which a `Row` has its values. */
const listNames = (columns: readonly Column[]): string => ['rowid', ...columns.map(({ name }) => quoteSqlName(name))].join(', ');

/** Returns a function that adds a row unless its id is taken. It returns false when the row can't belong to this table. */
const prepareInsert = (db: Database, table: string, columns: readonly Column[], how = 'INSERT OR IGNORE') => {
  // A single wrong byte can empty a value that must be there. The rest of the row is still good.
  const values = columns.map(({ type, notnull, dflt_value }) =>
    notnull ? `COALESCE(?, ${dflt_value ?? (type === 'TEXT' ? "''" : 0)})` : '?',
  );
  const insert = db.prepare(`${how} INTO ${quoteSqlName(table)} (${listNames(columns)}) VALUES (${['?', ...values].join(', ')})`);
  return (row: Row): boolean => runOrFalseIfDamaged(() => insert.run(row).changes >= 0);
};

const hasRowIds = (db: Database, table: string): boolean =>
  runOrFalseIfDamaged(() => db.prepare(`SELECT rowid FROM ${quoteSqlName(table)}`).reader);

/** "gappy": a value is missing that each row of the table must have. "torn": a text is partly overwritten. */
type RowState = 'whole' | 'gappy' | 'torn';
/** Adds a row, or notes it. Returns false when the row is still missing. */
type Take = (row: Row, state: RowState) => boolean;

/** How many rows of a table may be gappy. One wrong byte empties one value. More such rows are those of another table. */
const MAX_GAPPY = 3;

/** Returns null for a row that belongs to another table. */
const judgeRow = ([, ...values]: Row, columns: readonly Column[]): RowState | null => {
  let [gaps, isTorn] = [0, false];
  for (const [at, { type, notnull }] of columns.entries()) {
    const value = values[at];
    // Texts of the game never contain a zero byte, or bytes that can't be decoded.
    if (typeof value === 'string') isTorn ||= /[\0\uFFFD]/.test(value);
    else if (value === null) gaps += notnull;
    // One wrong bit can turn a text into bytes.
    else if (Buffer.isBuffer(value)) isTorn = true;
    // SQLite never stores a number in a column for texts.
    else if (type === 'TEXT') return null;
  }
  if (gaps > 1) return null;
  if (gaps > 0) return 'gappy';
  return isTorn ? 'torn' : 'whole';
};

/** Reads the columns that both databases have. Returns where rows are still missing. */
const readShared = (
  into: Database,
  source: Database,
  table: string,
  missing: readonly RowRange[],
  takeWith: (columns: readonly Column[]) => Take,
): readonly RowRange[] => {
  const known = readColumns(source, table);
  const shared = readColumns(into, table).filter(({ name }) => known.some((one) => one.name === name));
  // Only a forged save has tables without row ids.
  if (shared.length === 0 || !hasRowIds(source, table)) return missing;
  const names = shared.map(({ name }) => name);
  const take = takeWith(shared);
  return readRowsAroundDamage(source, table, names, missing, (row) => {
    const state = judgeRow(row, shared);
    return state !== null && take(row, state);
  });
};

/** With `isHistory`, no row is ever deleted, so each id that is not in use may be that of a lost row. */
const copyDamagedTable = (mended: Database, damaged: Database, table: string, isHistory: boolean): Copy => {
  const damagedRows: { readonly state: RowState; readonly add: () => void }[] = [];
  const unused: RowRange[] = [];
  let last = everyRow.after;
  const missing = readShared(mended, damaged, table, [everyRow], (columns) => {
    const insert = prepareInsert(mended, table, columns);
    return (row, state) => {
      if (state !== 'whole') damagedRows.push({ state, add: () => insert(row) });
      if (state !== 'whole' || !insert(row)) return false;
      if (row[0] > last + 1n) unused.push({ after: last, before: row[0] });
      [last] = row;
      return true;
    };
  });
  unused.push({ after: last, before: everyRow.before });
  // Damage can also take rows away without causing an error.
  const isLacking = missing.length > 0 || (isHistory && !isTableWhole(damaged, table));
  const isForeign = damagedRows.filter(({ state }) => state === 'gappy').length > MAX_GAPPY;
  return {
    table,
    missing: isHistory && isLacking ? unused : missing,
    addDamagedRows: damagedRows.flatMap(({ state, add }) => (isForeign && state === 'gappy' ? [] : add)),
  };
};

/** Adds the missing rows that an older copy has. Returns where rows are still missing. */
const addMissingRows = (mended: Database, older: Database, { table, missing }: Copy): readonly RowRange[] =>
  readShared(mended, older, table, missing, (columns) => prepareInsert(mended, table, columns));

/** Restores rows of `db` from `copy`: those that are missing, and those that are partly overwritten. */
export const addLostRows = (db: Database, copy: Database, table: string): void => {
  readShared(db, copy, table, [everyRow], (columns) => {
    const [add, replace] = [prepareInsert(db, table, columns), prepareInsert(db, table, columns, 'REPLACE')];
    const find = db.prepare<[bigint], Row>(`SELECT ${listNames(columns)} FROM ${quoteSqlName(table)} WHERE rowid = ?`);
    find.raw().safeIntegers();
    const isTorn = (id: bigint): boolean => {
      const own = find.get(id);
      return own !== undefined && judgeRow(own, columns) !== 'whole';
    };
    return (row, state) => state === 'whole' && runOrFalseIfDamaged(() => (isTorn(row[0]) ? replace(row) : add(row)));
  });
};

/** Copies the counters for new ids, so that no aircraft, employee or mail gets the id of a deleted one. */
const copyNumbersGiven = (mended: Database, source: Database): void => {
  const raise = mended.prepare('UPDATE sqlite_sequence SET seq = MAX(seq, ?) WHERE name = ?');
  const add = mended.prepare('INSERT INTO sqlite_sequence (seq, name) VALUES (?, ?)');
  readShared(mended, source, 'sqlite_sequence', [everyRow], () => ([, name, seq]) => {
    if (raise.run(seq, name).changes === 0) add.run(seq, name);
    return true;
  });
};
