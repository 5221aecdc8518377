/** Makes sure that only one build draws at a time. The second one waits, and then finds the pictures finished. */
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { setTimeout } from 'node:timers/promises';
import Sqlite, { type Database } from 'better-sqlite3';

// The database whose open transaction is the lock. Without this variable, the garbage collector would close the database, and so
// release the lock.
let lock: Database;

/**
 * Waits until no other build is drawing. The lock is an open transaction, which the operating system ends with this process, even
 * if the process crashes. Close the returned database to release the lock earlier.
 */
export const takeDrawingLock = async (folder: string): Promise<Database> => {
  mkdirSync(folder, { recursive: true });
  lock = new Sqlite(path.join(folder, 'turn.lock'), { timeout: 0 });
  while (!isMine()) await setTimeout(300);
  return lock;
};

const isMine = (): boolean => {
  try {
    lock.exec('BEGIN EXCLUSIVE');
    return true;
  } catch (error) {
    if (error instanceof Sqlite.SqliteError && error.code === 'SQLITE_BUSY') return false;
    throw error;
  }
};
