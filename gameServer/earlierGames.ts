/** Earlier versions kept the games of all saves in one folder of the player's home. */
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readdirSync, renameSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';

/** Raises an error while a server writes there. */
const refuseWhenInUse = (file: string): void => {
  try {
    const db = new Sqlite(file, { fileMustExist: true, timeout: 1000 });
    try {
      db.exec('BEGIN EXCLUSIVE; ROLLBACK');
    } finally {
      db.close();
    }
  } catch (error) {
    // What is damaged or gone is mended where the games go.
    if (String(Object(error).code).startsWith('SQLITE_BUSY')) throw error;
  }
};

const copyFolder = (from: string, to: string): void => {
  // Broken off halfway, it leaves nothing that looks whole.
  const unfinished = mkdtempSync(`${to}-`);
  for (const name of readdirSync(from)) copyFileSync(path.join(from, name), path.join(unfinished, name));
  renameSync(unfinished, to);
};

/**
 * Once, and never over newer ones. The usual save takes them; any other gets a copy if it was played before, and else begins
 * with nothing.
 */
export const takeEarlierGames = (
  folder: string,
  usualFolder: string,
  earlierFolder = path.join(homedir(), '.wingloom', 'server'),
): void => {
  const save = path.dirname(folder);
  const isUsual = folder === usualFolder;
  const wasPlayed = isUsual || existsSync(path.join(save, 'account_owner.json'));
  // Where the usual save has taken them already, an earlier version that was started once more has begun new ones.
  const from = [usualFolder, earlierFolder].find((place) => existsSync(place));
  if (existsSync(folder) || !wasPlayed || !from) return;
  refuseWhenInUse(path.join(from, 'server.db'));
  if (!isUsual) {
    copyFolder(from, folder);
    return;
  }
  mkdirSync(save, { recursive: true, mode: 0o700 });
  try {
    renameSync(from, folder);
  } catch (error) {
    if (Object(error).code !== 'EXDEV') throw error;
    // To another disk. A power cut could still take what was written last, so the old ones stay under a name that nobody reads.
    copyFolder(from, folder);
    renameSync(from, `${from}.moved`);
  }
};
