/** Two builds at once would draw everything twice. The second waits, and then finds it drawn. */
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { setTimeout } from 'node:timers/promises';
import Sqlite, { type Database } from 'better-sqlite3';

// A handle to which nothing refers would end its transaction with the next garbage collection.
let turn: Database;

/**
 * A transaction held open is the sign: the operating system ends it with this process, however that dies. Closing what this
 * gives ends it before.
 */
export const takeTurn = async (folder: string): Promise<Database> => {
  mkdirSync(folder, { recursive: true });
  turn = new Sqlite(path.join(folder, 'turn.lock'), { timeout: 0 });
  while (!isMine()) await setTimeout(300);
  return turn;
};

const isMine = (): boolean => {
  try {
    turn.exec('BEGIN EXCLUSIVE');
    return true;
  } catch (error) {
    if (error instanceof Sqlite.SqliteError && error.code === 'SQLITE_BUSY') return false;
    throw error;
  }
};
