/**
 * Finds tables that SQLite would read for ever, since it doesn't notice that it has read a page before. In a forged save, a few
 * pages can lead to each other so often that a table, or the list of tables itself, has no end.
 */
import { closeSync, existsSync, openSync, readSync } from 'node:fs';
import Sqlite from 'better-sqlite3';

/** The most levels of pages that SQLite follows. */
const DEPTH = 20;
/** In bytes. Each size that a page can have divides it. */
const PIECE = 2 ** 18;

/** Reads the file piece by piece, so that a large one needs little memory. */
export const readPieces = function* (dbPath: string): Generator<Buffer> {
  takeUpLog(dbPath);
  const file = openSync(dbPath, 'r');
  try {
    const piece = Buffer.alloc(PIECE);
    for (let length = readSync(file, piece); length > 0; length = readSync(file, piece)) yield piece.subarray(0, length);
  } finally {
    closeSync(file);
  }
};

/**
 * Moves the newest changes from the log into the file, as SQLite does when a file is closed. `wal_checkpoint` would read the list
 * of tables first, which may be endless.
 */
const takeUpLog = (dbPath: string): void => {
  if (!existsSync(`${dbPath}-wal`)) return;
  const db = new Sqlite(dbPath, { fileMustExist: true });
  try {
    db.pragma('schema_version');
  } catch {
    // The same error comes when the file is opened next.
  } finally {
    db.close();
  }
};

/**
 * Returns a function that tells whether the table or index that begins on a page is endless. One limit holds for all that aren't:
 * a forged file could stay just below a limit for each.
 */
export const findEndless = (pieces: Iterable<Buffer>): ((firstPage: number) => boolean) => {
  const { pages, children } = readInnerPages(pieces);
  // A sound database has each page once. Where damage has some pages twice, SQLite still comes to an end.
  let left = 4 * (pages + 100);
  const isLonger = (page: number, depth: number): boolean => {
    left -= 1;
    const below = depth < DEPTH ? (children.get(page) ?? []) : [];
    return left < 0 || below.some((child) => isLonger(child, depth + 1));
  };
  return (firstPage) => {
    const before = left;
    if (!isLonger(firstPage, 1)) return false;
    // An endless table is never read, so its pages don't count.
    left = before;
    return true;
  };
};

/** `children`: the pages to which each inner page of a table or an index leads. */
const readInnerPages = (pieces: Iterable<Buffer>) => {
  const children = new Map<number, readonly number[]>();
  let pages = 0;
  let pageSize = 0;
  for (const piece of pieces) {
    pageSize ||= readPageSize(piece);
    for (let at = 0; at < piece.length; at += pageSize) {
      pages += 1;
      const below = listChildren(piece.subarray(at, at + pageSize), pages === 1 ? 100 : 0);
      if (below.length > 0) children.set(pages, below);
    }
  }
  return { pages, children };
};

/** For a file that is no database, any size will do. */
const readPageSize = (start: Buffer): number => {
  const size = start.length < 100 ? 0 : start.readUInt16BE(16);
  return size < 512 ? 65_536 : size;
};

const listChildren = (page: Buffer, head: number): readonly number[] =>
  listPointers(page, head).map((place) => page.readUInt32BE(place));

/** Where an inner page of a table or an index says which pages follow below it. Empty for every other page. */
const listPointers = (page: Buffer, head: number): readonly number[] => {
  if (![2, 5].includes(page[head] ?? 0) || page.length < head + 12) return [];
  const cells = Math.min(page.readUInt16BE(head + 3), Math.floor((page.length - head - 12) / 2));
  const places = Array.from({ length: cells }, (_, cell) => page.readUInt16BE(head + 12 + 2 * cell));
  return [...places, head + 8].filter((place) => place + 4 <= page.length);
};

/** Leaves only the shortest way to each page of a table or an index. Where another one was, SQLite finds damage. */
export const cutRepeats = (content: Buffer, firstPage: number): void => {
  const pageSize = readPageSize(content);
  const seen = new Set([firstPage]);
  // This loop also comes to the pages that are added to the set meanwhile.
  for (const number of seen) {
    const page = content.subarray((number - 1) * pageSize, number * pageSize);
    for (const place of listPointers(page, number === 1 ? 100 : 0)) {
      const child = page.readUInt32BE(place);
      if (seen.has(child)) page.writeUInt32BE(0, place);
      seen.add(child);
    }
  }
};
