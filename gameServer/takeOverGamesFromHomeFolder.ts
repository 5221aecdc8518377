/**
 * Takes over the game server's files from earlier versions, which had one folder for all saves in the player's home directory.
 */
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readdirSync, renameSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';

/** Throws `SQLITE_BUSY` while another server has locked the file. */
const refuseWhenInUse = (file: string): void => {
  try {
    const db = new Sqlite(file, { fileMustExist: true, timeout: 1000 });
    try {
      db.exec('BEGIN EXCLUSIVE; ROLLBACK');
    } finally {
      db.close();
    }
  } catch (error) {
    // Any other error means that the file is damaged or missing. The folder can still be moved, because the server mends the file
    // later.
    if (String(Object(error).code).startsWith('SQLITE_BUSY')) throw error;
  }
};

const copyFolder = (from: string, to: string): void => {
  // An interrupted copy keeps its temporary name, so that nobody takes it for a complete one.
  const unfinished = mkdtempSync(`${to}-`);
  for (const name of readdirSync(from)) copyFileSync(path.join(from, name), path.join(unfinished, name));
  renameSync(unfinished, to);
};

/**
 * Puts the server's files from earlier versions into `folder`, unless `folder` already exists. The default save gets the original
 * files. Any other save gets a copy, but only if it has been played before.
 */
export const takeOverGamesFromHomeFolder = (
  folder: string,
  usualFolder: string,
  earlierFolder = path.join(homedir(), '.wingloom', 'server'),
): void => {
  const save = path.dirname(folder);
  const isUsual = folder === usualFolder;
  const wasPlayed = isUsual || existsSync(path.join(save, 'account_owner.json'));
  // Looks in `usualFolder` first. Once the old files have been moved there, any `earlierFolder` is a new one, made by an earlier
  // version that the player has started since.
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
    // `EXDEV` means that the new folder is on another disk, so the files have to be copied. The old folder is renamed, not
    // deleted, because a power cut could still destroy the copy.
    copyFolder(from, folder);
    renameSync(from, `${from}.moved`);
  }
};
