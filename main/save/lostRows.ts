/**
 * A damaged database gets back what its packages have. The copy on the game server may hold more, but nobody is signed in
 * yet at that time: which tables still wait for it, a small file beside the database says.
 */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { onceFree } from '../../desktop/system/onceFree.ts';
import { list, readStored } from '../../rules/shapes.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { checkpointTruncate } from './changeLog.ts';
import { addLostRows } from './mendSave.ts';
import { judgeTable, openSaveInMemory, unlessDamaged } from './saveCondition.ts';
import { lostRowsPathOf, type SaveName } from './saveFiles.ts';
import { todaysLayout } from './saveLayout.ts';
import { readColumnNames } from './schema/columns.ts';
import { ensureFlightKeys, ensureRecoveryKeys } from './schema/flightLog.ts';

export const noteLostRows = (dbPath: string, tables: readonly string[]): void => {
  if (tables.length > 0)
    writeFileAtomicSync(lostRowsPathOf(dbPath), JSON.stringify([...new Set([...readLostRows(dbPath), ...tables])]));
};

/** Before an older one takes its place: the next start would find that sound. Of the company the game server knows the rest. */
export const noteLostDatabase = (saveDir: string, name: SaveName): void => {
  if (name === 'flight_log.db') noteLostRows(path.join(saveDir, name), [...todaysLayout(name).firstColumns.keys()]);
};

/** Names of tables. */
export const readLostRows = (dbPath: string): readonly string[] => {
  const note = lostRowsPathOf(dbPath);
  if (!existsSync(note)) return [];
  const tables = (readStored(readFileSync(note, 'utf8'), list) ?? []).filter((table) => typeof table === 'string');
  if (path.basename(dbPath) !== 'flight_log.db') return tables;
  // A note that is damaged itself may mean any of them.
  const histories = [...todaysLayout('flight_log.db').firstColumns.keys(), 'net_worth_history'];
  return tables.length > 0 && tables.every((table) => histories.includes(table)) ? tables : histories;
};

/** Once they are back, or another save takes the place of this one. What this gives notes them again. */
export const forgetLostRows = (dbPath: string): (() => void) => {
  const tables = readLostRows(dbPath);
  onceFree(() => rmSync(lostRowsPathOf(dbPath), { force: true }));
  return () => noteLostRows(dbPath, tables);
};

/** `copy`: a plain database, which may be damaged itself. What stands in the save stays as it is. */
export const takeLostRows = (db: Database, name: SaveName, copy: Buffer, tables: readonly string[]): void => {
  const source = openSaveInMemory(copy);
  const known = todaysLayout(name).definitions.flatMap((one) => (one.type === 'table' ? one.name : []));
  try {
    // While an index contradicts its table, no row can be replaced.
    unlessDamaged(() => db.exec('REINDEX').open);
    db.transaction(() => {
      // A log that is new has no columns for the keys of its flights.
      const columns = readColumnNames(source, 'flight_log');
      if (columns.includes('source_key')) ensureFlightKeys(db);
      if (columns.includes('recovery_session_id')) ensureRecoveryKeys(db);
      for (const table of tables) {
        if (known.includes(table) && judgeTable(source, table) !== 'foreign') addLostRows(db, source, table);
      }
    })();
    // Nobody misses them from now on: were they lost with the log beside the file, the next backup would hold less.
    checkpointTruncate(db);
  } finally {
    source.close();
  }
};
