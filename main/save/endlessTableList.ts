/**
 * Recognises a forged database whose list of tables has no end. SQLite reads this list before anything else, and doesn't notice
 * when its pages lead back to each other. For all other pages, `PRAGMA quick_check` notices that.
 */
import { closeSync, existsSync, fstatSync, openSync, readSync } from 'node:fs';
import Sqlite from 'better-sqlite3';

/** The first byte of a page that only leads to other pages. */
const INNER_PAGE = 5;

/** Returns these bytes of a database, or fewer if it is shorter. */
type Read = (start: number, end: number) => Buffer;

/**
 * Whether two places in the list of tables lead to the same page. In an intact list, none do. `length` is that of the database, in
 * bytes.
 */
export const isTableListEndless = (length: number, read: Read): boolean => {
  const head = read(0, 100);
  const stated = head.length < 100 ? 0 : head.readUInt16BE(16);
  // The number 1 stands for pages of 65,536 bytes.
  const size = stated < 512 ? 65_536 : stated;
  const found = new Set([1]);
  // This loop also visits the pages that are found while it runs.
  for (const number of found) {
    // SQLite also follows a pointer that is cut off by the end of the page.
    const page = Buffer.alloc(size + 4);
    read((number - 1) * size, number * size).copy(page);
    const start = number === 1 ? 100 : 0;
    if (page[start] !== INNER_PAGE) continue;
    const places = [start + 8];
    for (let at = start + 12; at < Math.min(start + 12 + 2 * page.readUInt16BE(start + 3), size); at += 2) {
      places.push(page.readUInt16BE(at) % size);
    }
    for (const place of places) {
      const next = page.readUInt32BE(place);
      // SQLite stops reading when a damaged pointer leads out of the file.
      if (next === 0 || next > length / size) continue;
      if (found.has(next)) return true;
      found.add(next);
    }
  }
  return false;
};

/**
 * Whether the list of tables in this file has no end, together with the newest changes from its `-wal` file, or with the earlier
 * state that SQLite restores from a `-journal` file. For both, this opens and closes a connection, because `wal_checkpoint` would
 * first read the list of tables.
 */
export const isTableListOfFileEndless = (dbPath: string): boolean => {
  if (['-wal', '-journal'].some((ending) => existsSync(dbPath + ending))) {
    const db = new Sqlite(dbPath, { fileMustExist: true });
    try {
      db.pragma('schema_version');
    } catch {
      // If the database can't be read, the caller gets the same error when it opens the file itself.
    } finally {
      db.close();
    }
  }
  const file = openSync(dbPath, 'r');
  try {
    return isTableListEndless(fstatSync(file).size, (start, end) => {
      const bytes = Buffer.alloc(end - start);
      return bytes.subarray(0, readSync(file, bytes, 0, bytes.length, start));
    });
  } finally {
    closeSync(file);
  }
};
