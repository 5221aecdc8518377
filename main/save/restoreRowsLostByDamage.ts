/**
 * Notes which tables of a damaged database have lost rows, in a small file beside it. The copy on the game server might still
 * have these rows, so they are fetched from there once the player has signed in.
 */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { retryWhileInUse } from '../../desktop/system/retryWhileInUse.ts';
import { list, parseAndCheckJson } from '../../rules/valueShapes.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { describeTablesOfNewSave } from './expectedSaveTables.ts';
import { openSaveInMemory, runOrFalseIfDamaged } from './judgeSaveDamage.ts';
import { addLostRows } from './mendSave.ts';
import { lostRowsPathOf, type SaveName } from './saveFiles.ts';
import { readColumnNames } from './schema/columns.ts';
import { addServerFlightIdColumn, addUniqueFlightKeyColumn } from './schema/flightLogAndLedgerColumns.ts';
import { checkpointTruncate } from './walFile.ts';

export const rememberTablesWithLostRows = (dbPath: string, tables: readonly string[]): void => {
  if (tables.length > 0)
    writeFileAtomicSync(lostRowsPathOf(dbPath), JSON.stringify([...new Set([...readTablesWithLostRows(dbPath), ...tables])]));
};

/**
 * Notes that a whole database was lost. To be called before an older copy takes its place, because the next start would consider
 * that copy complete. Only the flight log is noted, because the company's data comes from the game server anyway.
 */
export const rememberLostDatabase = (saveDir: string, name: SaveName): void => {
  if (name === 'flight_log.db')
    rememberTablesWithLostRows(path.join(saveDir, name), [...describeTablesOfNewSave(name).tables.keys()]);
};

/** Returns the names of the tables that have lost rows. */
export const readTablesWithLostRows = (dbPath: string): readonly string[] => {
  const note = lostRowsPathOf(dbPath);
  if (!existsSync(note)) return [];
  const tables = (parseAndCheckJson(readFileSync(note, 'utf8'), list) ?? []).filter((table) => typeof table === 'string');
  if (path.basename(dbPath) !== 'flight_log.db') return tables;
  // If the file that names the tables is damaged itself, every table may have lost rows.
  const histories = [...describeTablesOfNewSave('flight_log.db').tables.keys()];
  return tables.length > 0 && tables.every((table) => histories.includes(table)) ? tables : histories;
};

/**
 * Deletes the note on lost rows. To be called once the rows are back, or another save takes the place of this one. The returned
 * function restores the note.
 */
export const deleteNoteOfLostRows = (dbPath: string): (() => void) => {
  const tables = readTablesWithLostRows(dbPath);
  retryWhileInUse(() => rmSync(lostRowsPathOf(dbPath), { force: true }));
  return () => rememberTablesWithLostRows(dbPath, tables);
};

/**
 * Restores the rows that `db` has lost, from `copy`: an unencrypted database that may be damaged itself. Intact rows of `db` stay
 * as they are.
 */
export const restoreLostRows = (db: Database, name: SaveName, copy: Buffer, tables: readonly string[]): void => {
  const source = openSaveInMemory(copy);
  try {
    // The indexes are rebuilt first, because no row can be replaced while an index contradicts its table.
    runOrFalseIfDamaged(() => {
      db.exec('REINDEX');
      return true;
    });
    db.transaction(() => {
      // Some columns are added to a flight log only when a flight first needs them. If `copy` has them, `db` gets them, too.
      const columns = readColumnNames(source, 'flight_log');
      if (columns.includes('source_key')) addUniqueFlightKeyColumn(db);
      if (columns.includes('recovery_session_id')) addServerFlightIdColumn(db);
      for (const table of describeTablesOfNewSave(name).tables.keys()) if (tables.includes(table)) addLostRows(db, source, table);
    })();
    // The restored rows have to be in the database file before the note on them is deleted. If they got lost with the `-wal` file
    // afterwards, nothing would look for them again.
    checkpointTruncate(db);
  } finally {
    source.close();
  }
};
