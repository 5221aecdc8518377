/** Records that pile up over the years, such as offers: never loaded together with the game. */
import type { Database } from 'better-sqlite3';
import { withChecksum } from './checksums.ts';

export interface Shelf<Kept> {
  get(id: string): Kept | null;
  /** By id. */
  all(): Kept[];
  put(id: string, record: Kept): void;
  remove(id: string): void;
}

export const createShelves = (db: Database) => {
  const read = db.prepare<[number, string, string], string>('SELECT value FROM shelves WHERE owner = ? AND shelf = ? AND id = ?');
  const readAll = db.prepare<[number, string], string>('SELECT value FROM shelves WHERE owner = ? AND shelf = ?');
  const write = db.prepare('REPLACE INTO shelves VALUES (?, ?, ?, ?, ?)');
  const remove = db.prepare('DELETE FROM shelves WHERE owner = ? AND shelf = ? AND id = ?');
  read.pluck();
  readAll.pluck();
  return <Kept extends object>(owner: number, name: string): Shelf<Kept> => ({
    get: (id) => {
      const value = read.get(owner, name, id);
      return value === undefined ? null : JSON.parse(value);
    },
    all: () => readAll.all(owner, name).map((value) => JSON.parse(value)),
    put: (id, record) => void write.run(...withChecksum(owner, name, id, JSON.stringify(record))),
    remove: (id) => void remove.run(owner, name, id),
  });
};
