/**
 * Stores records that pile up over the years, such as offers, in the table `shelves`. They are read one by one, and never loaded
 * with the game.
 */
import type { Database } from 'better-sqlite3';
import { withChecksum } from './databaseRowChecksums.ts';

export interface RecordStore<Kept> {
  get(id: string): Kept | null;
  put(id: string, record: Kept): void;
}

export const createRecordStores = (db: Database) => {
  const read = db.prepare<[number, string, string], string>('SELECT value FROM shelves WHERE owner = ? AND shelf = ? AND id = ?');
  const write = db.prepare('REPLACE INTO shelves VALUES (?, ?, ?, ?, ?)');
  read.pluck();
  return <Kept extends object>(owner: number, name: string): RecordStore<Kept> => ({
    get: (id) => {
      const value = read.get(owner, name, id);
      return value === undefined ? null : JSON.parse(value);
    },
    put: (id, record) => void write.run(...withChecksum(owner, name, id, JSON.stringify(record))),
  });
};
