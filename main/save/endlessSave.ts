/**
 * SQLite doesn't notice that it has read a page before. In a forged save a few pages can lead to each other so often that a table,
 * or the list of tables itself, is never read to its end.
 */

/** SQLite goes no deeper. */
const DEPTH = 20;

const listChildren = (bytes: Buffer, page: number): number[] => {
  const head = page === 1 ? 100 : 0;
  const type = bytes[head] ?? 0;
  if (![2, 5].includes(type) || bytes.length < head + 12) return [];
  const cells = Math.min(bytes.readUInt16BE(head + 3), Math.floor((bytes.length - head - 12) / 2));
  const places = Array.from({ length: cells }, (_, at) => bytes.readUInt16BE(head + 12 + 2 * at));
  return [...places, head + 8].flatMap((place) => (place + 4 <= bytes.length ? bytes.readUInt32BE(place) : []));
};

/**
 * Asked before SQLite opens the file. A damaged page may lead back to earlier ones, too, which costs some ten times as many steps
 * as there are pages. The limit holds for all pages together: a forged file could stay just below one for each of them.
 */
export const isEndless = (content: Buffer): boolean => {
  const size = content.length < 100 ? 0 : content.readUInt16BE(16);
  const pageSize = size === 1 ? 65_536 : size;
  // Then it is no database.
  if (pageSize < 512) return false;
  const pages = Math.ceil(content.length / pageSize);
  let left = 100 * (pages + 100);
  const isLonger = (page: number, depth: number): boolean => {
    left -= 1;
    const below = depth < DEPTH ? listChildren(content.subarray((page - 1) * pageSize, page * pageSize), page) : [];
    return left < 0 || below.some((child) => isLonger(child, depth + 1));
  };
  for (let page = 1; page <= pages; page += 1) if (isLonger(page, 1)) return true;
  return false;
};
