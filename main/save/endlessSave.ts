/**
 * Finds tables that SQLite would read for ever, since it doesn't notice that it has read a page before. In a forged save, a few
 * pages can lead to each other so often that a table, or the list of tables itself, has no end.
 */
import { existsSync, readFileSync } from 'node:fs';
import Sqlite from 'better-sqlite3';

/** The most levels of pages that SQLite follows. */
const DEPTH = 20;

/**
 * Returns the file with the newest changes from its log, which SQLite brings into it when the file is closed. `wal_checkpoint`
 * would read the list of tables first, which may be endless.
 */
export const readWithLog = (dbPath: string): Buffer => {
  if (existsSync(`${dbPath}-wal`)) {
    const db = new Sqlite(dbPath, { fileMustExist: true });
    try {
      db.pragma('schema_version');
    } catch {
      // The same error comes when the file is opened next.
    } finally {
      db.close();
    }
  }
  return readFileSync(dbPath);
};

/**
 * Returns a function that tells whether the table or index that begins on a page is endless. One limit holds for all that aren't:
 * a forged file could stay just below a limit for each.
 */
export const findEndless = (content: Buffer): ((firstPage: number) => boolean) => {
  // In a sound database, one pointer leads to each page. Where damage has some pointers twice, SQLite still comes to an end.
  let left = 4 * (content.length / readPageSize(content) + 100);
  const isLonger = (page: number, depth: number): boolean => {
    const pointers = depth < DEPTH ? listPointers(content, page) : [];
    left -= pointers.length;
    return left < 0 || pointers.some((place) => isLonger(content.readUInt32BE(place), depth + 1));
  };
  return (firstPage) => {
    const before = left;
    if (!isLonger(firstPage, 1)) return false;
    // An endless table is never read, so its pages don't count.
    left = before;
    return true;
  };
};

/** Leaves only the shortest way to each page of a table or an index. Where another one was, SQLite finds damage. */
export const cutRepeats = (content: Buffer, firstPage: number): void => {
  const seen = new Set([firstPage]);
  // This loop also comes to the pages that are added to the set meanwhile.
  for (const page of seen) {
    for (const place of listPointers(content, page)) {
      const child = content.readUInt32BE(place);
      if (seen.has(child)) content.writeUInt32BE(0, place);
      seen.add(child);
    }
  }
};

/** For a file that is no database, any size will do. */
const readPageSize = (content: Buffer): number => {
  const size = content.length < 100 ? 0 : content.readUInt16BE(16);
  return size < 512 ? 65_536 : size;
};

/** Where an inner page of a table or an index says which pages follow below it, as SQLite reads it. Empty for every other page. */
const listPointers = (content: Buffer, page: number): readonly number[] => {
  const size = readPageSize(content);
  const start = (page - 1) * size;
  const head = page === 1 ? 100 : start;
  // The last page may have been cut short.
  const end = Math.min(start + size, content.length);
  if (head + 12 > end || ![2, 5].includes(content[head] ?? 0)) return [];
  const cells = content.readUInt16BE(head + 3);
  // More of them don't fit on a page: SQLite refuses it.
  if (cells > (size - 8) / 6) return [];
  const places = [head + 8];
  for (let at = head + 12; at < Math.min(head + 12 + 2 * cells, end - 1); at += 2) {
    // Where a place lies beyond the page, SQLite goes on counting from the page's start.
    const place = start + (content.readUInt16BE(at) % size);
    if (place + 4 <= end) places.push(place);
  }
  return places;
};
