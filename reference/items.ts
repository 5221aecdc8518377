/** The item catalogue. */
import type { Database } from 'better-sqlite3';
import type { ItemDefinition } from '../rules/records/items.ts';

export interface ItemQueries {
  getAll(): ItemDefinition[];
  getByType(type: string): ItemDefinition[];
  getByRegion(regionCode: string): ItemDefinition[];
}

export const createItemQueries = (db: Database): ItemQueries => {
  const all = db.prepare<[], ItemDefinition>('SELECT * FROM item_definitions');
  const byType = db.prepare<[string], ItemDefinition>('SELECT * FROM item_definitions WHERE item_type = ?');
  const byRegion = db.prepare<[string], ItemDefinition>('SELECT * FROM item_definitions WHERE region_code = ?');
  return {
    getAll: () => all.all(),
    getByType: (type) => byType.all(type),
    getByRegion: (regionCode) => byRegion.all(regionCode),
  };
};
