/** Finds the databases that come with the game: the catalogues, such as those of airports and aircraft, and the empty saves. */
import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import type { Desktop } from '../../desktop/desktop.ts';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import type { ReferenceFiles } from '../../reference/databases.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

const isReadable = (matchingDb: string): boolean => {
  if (!existsSync(matchingDb)) return false;
  let db: Database | undefined;
  try {
    db = new Sqlite(matchingDb, { fileMustExist: true });
    db.prepare('SELECT title, atcType, atcModel, aircraft_id, snapshot_id, capturedAt FROM aircraft_matching').all();
    return db.pragma('quick_check', { simple: true }) === 'ok';
  } catch (error) {
    console.error(`[DB] ${matchingDb} can't be read`, error);
    return false;
  } finally {
    db?.close();
  }
};

const putAside = (file: string): void => {
  if (!existsSync(file)) return;
  rmSync(`${file}.damaged`, { recursive: true, force: true });
  moveFile(file, `${file}.damaged`);
  // The old database's journal might hold an unfinished change, which must not be applied to the new database.
  rmSync(`${file}-journal`, { force: true });
};

export const createDatabaseFileFinder = ({ packaged, folders }: Pick<Desktop, 'packaged' | 'folders'>): ReferenceFiles => {
  const places = packaged ? [folders.resources] : [folders.application, process.cwd()];

  const getMasterDbPath = (name: string): string => {
    const candidates = places.map((place) => path.join(place, 'DB', name));
    const found = candidates.find((candidate) => existsSync(candidate));
    if (!found) {
      const searched = candidates.map((candidate) => `\n  ${candidate}`).join('');
      console.error(`[DB] "${name}" not found (packaged=${packaged}). Searched:${searched}`);
    }
    return found ?? path.join(places[0] ?? '', 'DB', name);
  };

  /**
   * Returns the path of the database that assigns the simulator's aircraft to the game's aircraft types. An installed game can't
   * write into its own folder, so it uses a copy in the user-data folder, which no update replaces. A damaged database is
   * replaced.
   */
  const getWritableMatchingDbPath = (): string => {
    const shipped = getMasterDbPath('aircraft_matching.db');
    const copy = packaged ? path.join(folders.userData, 'aircraft_matching.db') : shipped;
    if (isReadable(copy)) return copy;
    const source = packaged ? shipped : getMasterDbPath('aircraft_matching.known.db');
    if (!existsSync(source)) {
      console.error('[DB] aircraft_matching.db 원본을 찾지 못해 사본을 만들 수 없습니다');
      return shipped;
    }
    try {
      putAside(copy);
      writeFileAtomicSync(copy, readFileSync(source));
      return copy;
    } catch (error) {
      console.error('[DB] aircraft_matching.db를 userData로 복사하지 못했습니다', error);
      return shipped;
    }
  };

  return { getMasterDbPath, getWritableMatchingDbPath };
};
