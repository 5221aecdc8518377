/**
 * Finds tables that SQLite would never finish reading, because it doesn't notice that it has read a page before. In a forged
 * save, a few pages can lead to each other so often that a table, or the list of tables itself, has no end.
 */
import { existsSync, readFileSync } from 'node:fs';
import Sqlite from 'better-sqlite3';

/** The greatest depth to which SQLite follows pointers from page to page. */
const DEPTH = 20;

/**
 * Returns the content of the database file, with the newest changes from its `-wal` file, or with the earlier state that SQLite
 * restores from a `-journal` file. For both, this opens and closes a connection, because `wal_checkpoint` would first read the
 * list of tables, which may be endless.
 */
export const readDatabaseFileContent = (dbPath: string): Buffer => {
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
  return readFileSync(dbPath);
};

/**
 * Whether SQLite would never finish reading the tables and indexes that begin on the given pages: whether they have too many
 * pointers to other pages. All of them together have one limit. Otherwise a forged file could have many tables that each stay
 * just below it.
 */
export const areEndless = (content: Buffer, firstPages: readonly number[]): boolean => {
  // How many more pointers can be followed. An intact database has one pointer to each page, and a damaged one perhaps some more.
  let left = 4 * (content.length / readPageSize(content) + 100);
  const isLonger = (page: number, depth: number): boolean => {
    const pointers = depth < DEPTH ? listPointers(content, page) : [];
    left -= pointers.length;
    return left < 0 || pointers.some((place) => isLonger(content.readUInt32BE(place), depth + 1));
  };
  return firstPages.some((page) => isLonger(page, 1));
};

/**
 * Removes repeated pointers to the same page from the tables and indexes that begin on the given pages. SQLite then reports damage
 * there, instead of reading without end.
 */
export const removeRepeatedPagePointers = (content: Buffer, firstPages: readonly number[]): void => {
  const seen = new Set(firstPages);
  // This loop also visits the pages that are added to `seen` while it runs.
  for (const page of seen) {
    for (const place of listPointers(content, page)) {
      const child = content.readUInt32BE(place);
      if (seen.has(child)) content.writeUInt32BE(0, place);
      seen.add(child);
    }
  }
};

/** Returns the length of a page in bytes. For a file that is no database, any length will do. */
const readPageSize = (content: Buffer): number => {
  const size = content.length < 100 ? 0 : content.readUInt16BE(16);
  return size < 512 ? 65_536 : size;
};

/** Returns the positions of a page's pointers to the pages below it in the table's tree. Only inner pages have such pointers. */
const listPointers = (content: Buffer, page: number): readonly number[] => {
  const size = readPageSize(content);
  const start = (page - 1) * size;
  const head = page === 1 ? 100 : start;
  // The last page may have been cut short.
  const end = Math.min(start + size, content.length);
  if (head + 12 > end || ![2, 5].includes(content[head] ?? 0)) return [];
  const cells = content.readUInt16BE(head + 3);
  // More cells than this don't fit on a page, and SQLite refuses such a page.
  if (cells > (size - 8) / 6) return [];
  const places = [head + 8];
  for (let at = head + 12; at < Math.min(head + 12 + 2 * cells, end - 1); at += 2) {
    // If the position is beyond the end of the page, SQLite continues counting at the page's start.
    const place = start + (content.readUInt16BE(at) % size);
    if (place + 4 <= end) places.push(place);
  }
  return places;
};
