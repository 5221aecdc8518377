/**
 * Most of the first bytes of a database can have one value only. Where one of them is wrong, SQLite refuses the file or
 * takes it for one that nobody may write to, whatever lies behind.
 */
import { closeSync, fsyncSync, openSync, readSync, writeSync } from 'node:fs';

const magic = Buffer.from('SQLite format 3\0');
const pageSize = 0x1000;
/** What SQLite accepts at an offset, and what each of our saves has there. */
const rules: readonly (readonly [at: number, isRight: (byte: number) => boolean, right: number])[] = [
  ...[...magic].map((right, at) => [at, (byte: number) => byte === right, right] as const),
  // With a log or without one.
  ...[18, 19].map((at) => [at, (byte: number) => byte === 1 || byte === 2, 2] as const),
  ...[0, 64, 32, 32].map((right, index) => [20 + index, (byte: number) => byte === right, right] as const),
  ...[0, 0, 0].map((right, index) => [44 + index, (byte: number) => byte === right, right] as const),
  [47, (byte) => byte >= 1 && byte <= 4, 4],
];
const headLength = 100;
/** With more of them it is no database. */
const MAX_WRONG_BYTES = 8;

/** Null when there is nothing to restore. */
export const rightHead = (content: Uint8Array): Buffer | null => {
  if (content.length < headLength) return null;
  const head = Buffer.from(content.subarray(0, headLength));
  const wrong = rules.filter(([at, isRight]) => !isRight(head[at] ?? 0));
  const size = head.readUInt16BE(16);
  const isSize = size === 1 || (size >= 512 && (size & (size - 1)) === 0);
  if (wrong.length > MAX_WRONG_BYTES || (wrong.length === 0 && isSize)) return null;
  for (const [at, , right] of wrong) head[at] = right;
  if (!isSize) head.writeUInt16BE(pageSize, 16);
  return head;
};

/** In the file itself: nothing is lost with bytes that can't be right. */
export const restoreHead = (dbPath: string): void => {
  const right = rightHead(readHead(dbPath));
  if (!right) return;
  const file = openSync(dbPath, 'r+');
  try {
    writeSync(file, right, 0, headLength, 0);
    fsyncSync(file);
    console.warn(`[save] the head of ${dbPath} was damaged and is restored`);
  } finally {
    closeSync(file);
  }
};

const readHead = (dbPath: string): Buffer => {
  const file = openSync(dbPath, 'r');
  try {
    const head = Buffer.alloc(headLength);
    return head.subarray(0, readSync(file, head, 0, headLength, 0));
  } finally {
    closeSync(file);
  }
};
