/** Creates a player's save for tests, with real files in a folder of its own. */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { cipherSettings, createSaveCipher, type SaveCipher } from './saveCipher.ts';
import { createSaveDatabaseAccess, type SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { closeSaveConnections } from './saveDatabaseConnections.ts';
import { SAVE_NAMES } from './saveFiles.ts';
import { createEmptySave } from './schema/emptySaves.ts';

export interface TemporarySave {
  readonly userData: string;
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  readonly getMasterDbPath: (name: string) => string;
  /**
   * Opens the save as the program does when it starts. If the save wasn't sealed before, this simulates a start after the
   * program was killed.
   */
  start(): SaveDatabaseAccess;
  /** Closes all connections to the save. On Windows, a file that is open can't be replaced or deleted. */
  close(): void;
  remove(): void;
}

// All tests share one cipher, because deriving its key takes longer than most tests.
let sharedCipher: SaveCipher | undefined;

export const createTemporarySave = (masterEmployees: Database = createFewEmployees()): TemporarySave => {
  sharedCipher ??= createSaveCipher(cipherSettings);
  const cipher = sharedCipher;
  const root = mkdtempSync(path.join(tmpdir(), 'save-'));
  const userData = path.join(root, 'userData');
  const shipped = path.join(root, 'DB');
  for (const folder of [userData, shipped]) mkdirSync(folder);
  const getMasterDbPath = (name: string): string => path.join(shipped, name);
  for (const name of SAVE_NAMES) createEmptySave(getMasterDbPath(name), name);
  const started: SaveDatabaseAccess[] = [];
  const close = (): void => {
    for (const { connections } of started) closeSaveConnections(connections);
  };

  return {
    userData,
    saveDir: path.join(userData, 'save'),
    cipher,
    getMasterDbPath,
    start: () => {
      let sealed = false;
      const run = createSaveDatabaseAccess({
        userData,
        cipher,
        getMasterDbPath,
        getMasterEmployeesDb: () => masterEmployees,
        refuseWhenSealed: () => {
          if (sealed) throw new Error('SAVE_SEALED');
        },
      });
      started.push(run);
      return {
        ...run,
        finalizeAllSaves: () => {
          sealed = true;
          run.finalizeAllSaves();
        },
      };
    },
    close,
    remove: () => {
      close();
      try {
        rmSync(root, { recursive: true, force: true });
      } catch (error) {
        // On Windows, a file that a test has left open can't be deleted.
        if (process.platform !== 'win32') throw error;
      }
    },
  };
};

/** Creates a catalogue with the one employee whom every company gets. */
const createFewEmployees = (): Database => {
  const db = new Sqlite(':memory:');
  db.exec(`
    CREATE TABLE employees (id TEXT PRIMARY KEY, name TEXT, name_kr TEXT, name_jp TEXT, nationality TEXT, role TEXT, grade TEXT,
      gender TEXT, rating TEXT, init_rating TEXT, intro TEXT, image_file TEXT, skill_1 TEXT, skill_2 TEXT, skill_3 TEXT, skill_4 TEXT);
    INSERT INTO employees (id, name, name_kr, name_jp, nationality, role, grade, gender, image_file)
    VALUES ('HRM005', 'Yui', '유이', 'ユイ', 'Japanese', 'HR', 'R', NULL, 'h_yui.png');
  `);
  return db;
};
