/**
 * The server's file is the career of all who play here. Each start keeps a copy of it, which the next one takes when the
 * file is gone or can't be read any more.
 */
import { copyFileSync, existsSync, renameSync, rmSync, statSync } from 'node:fs';
import type { Database } from 'better-sqlite3';

/** Without these nobody plays. The others hold what has been: the game goes on although a page of them is lost. */
const neededTables = ['settings', 'accounts', 'records'];

const copyOf = (file: string): string => `${file}.copy`;

/** The newest changes may still lie beside the file itself. */
const endings = ['', '-wal', '-shm'];

const isThere = (file: string): boolean => existsSync(file) && statSync(file).size > 0;

/** Anything else, such as a locked file or a full disk, is a trouble of the moment. */
const isDamage = (error: unknown): boolean => /^SQLITE_(CORRUPT|NOTADB|CANTOPEN)/.test(String(Object(error).code));

/** Raises what keeps it from being read. */
const checkTable = (db: Database, table: string): void => {
  const found = db.pragma(`quick_check(${table})`, { simple: true });
  if (found !== 'ok') throw Object.assign(new Error(String(found)), { code: 'SQLITE_CORRUPT' });
};

/** Somebody may still read more of it. */
const setAside = (file: string): void => {
  const aside = `${file}.damaged-${Date.now()}`;
  for (const ending of endings) if (existsSync(file + ending)) renameSync(file + ending, aside + ending);
  console.error(`[sandbox] the games can't be read any more; what is left of them: ${aside}`);
};

const takeCopy = (file: string): void => {
  for (const ending of endings) rmSync(file + ending, { force: true });
  copyFileSync(copyOf(file), file);
  console.warn('[sandbox] the games go on as they were at the last start');
};

/** In one piece: whoever ends the server meanwhile leaves the older one, and so does damage. */
const keepCopy = (db: Database, file: string): void => {
  const unfinished = `${copyOf(file)}.new`;
  try {
    rmSync(unfinished, { force: true });
    // By the database itself: a program that opens its file once more, and closes it, loses its lock.
    db.prepare('VACUUM INTO ?').run(unfinished);
    renameSync(unfinished, copyOf(file));
  } catch (error) {
    console.error('[sandbox] the games have no new copy:', error);
  }
};

interface Opened {
  readonly db: Database;
  /** What has been since the last start is lost. */
  readonly isCopy: boolean;
}

/** `open` raises when it can't read the file. */
export const openWithCopy = (file: string, open: (file: string) => Database): Opened => {
  const openNow = (): Database => {
    const db = open(file);
    try {
      for (const table of neededTables) checkTable(db, table);
    } catch (error) {
      db.close();
      throw error;
    }
    keepCopy(db, file);
    return db;
  };
  const hasCopy = isThere(copyOf(file));
  const isGone = !isThere(file) && hasCopy;
  if (isGone) takeCopy(file);
  try {
    return { db: openNow(), isCopy: isGone };
  } catch (error) {
    if (!isDamage(error)) throw error;
    setAside(file);
    if (hasCopy) takeCopy(file);
    return { db: openNow(), isCopy: hasCopy };
  }
};
