import Sqlite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { type AircraftFilter, createAircraftQueries } from './aircraft.ts';

const db = new Sqlite(':memory:');
db.exec(`
  CREATE TABLE aircraft (aircraft_id, category, grade, is_starter, price_new);
  INSERT INTO aircraft VALUES ('SP003', 'Single Piston', 'C', 0, 80000), ('JT001', 'Jet', 'C', 0, 900000),
    ('SP002', 'Single Piston', 'B', 1, 45000)`);

test.each<[filter: AircraftFilter | null | undefined, found: string]>([
  [undefined, 'JT001 SP002 SP003'],
  [{ category: '', grade: null, is_starter: null }, 'JT001 SP002 SP003'],
  [{ category: 'Single Piston' }, 'SP002 SP003'],
  [{ is_starter: false }, 'JT001 SP003'],
  [{ grade: 'C', category: 'Single Piston', is_starter: false }, 'SP003'],
])('a search of the aircraft catalogue with the filter %o finds %s', (filter, found) => {
  const rows = createAircraftQueries(db).getAll(filter);
  expect(rows.map(({ aircraft_id }) => aircraft_id).join(' ')).toBe(found);
});
