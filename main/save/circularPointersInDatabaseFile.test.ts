import { copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { areEndless } from './circularPointersInDatabaseFile.ts';
import { openSaveInMemory } from './judgeSaveDamage.ts';
import { openSaveFileReadOnly } from './saveFiles.ts';
import { createTemporarySave } from './testSave.ts';

vi.spyOn(console, 'warn').mockReturnValue(undefined);

const folder = mkdtempSync(path.join(tmpdir(), 'endless-'));
afterAll(() => rmSync(folder, { recursive: true }));

const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(Math.random() * values.length)] as Value;

/** Fills the table with random rows. Every 50th row contains bytes that could be mistaken for pointers to other pages. */
const fill = (table: string): string =>
  `WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${oneOf([40, 900, 5000])})
  INSERT INTO ${table} (a) SELECT CASE WHEN i % 50 THEN hex(randomblob(${oneOf([1, 20, 300])}))
    ELSE replace(zeroblob(${oneOf([9, 900])}), x'00', x'0500000002') END FROM n`;
const changes: readonly ((table: string) => string)[] = [
  fill,
  fill,
  (table) => `DELETE FROM ${table} WHERE id % ${oneOf([2, 3, 9])}`,
  (table) => `DROP TABLE ${table}`,
  (table) => `CREATE INDEX IF NOT EXISTS of_${table} ON ${table} (a)`,
  (table) => `DROP INDEX IF EXISTS of_${table}`,
];

const describe = (db: Database): unknown[] =>
  db
    .prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'")
    .pluck()
    .all()
    .map((table) => [table, db.prepare(`SELECT COUNT(*), MAX(a), SUM(length(a)) FROM ${table}`).raw().get()]);

test('an undamaged database is never mistaken for one that SQLite would read without end', () => {
  for (let round = 0; round < 15; round += 1) {
    const [used, left] = [path.join(folder, `${round}.db`), path.join(folder, `${round}.left.db`)];
    const db = new Sqlite(used);
    db.pragma(`page_size = ${oneOf([512, 1024, 4096, 32_768])}`);
    db.pragma('journal_mode = WAL');
    db.pragma('synchronous = OFF');
    for (let step = 0; step < 12; step += 1) {
      const table = oneOf(['one', 'two', 'three']);
      db.exec(`CREATE TABLE IF NOT EXISTS ${table} (id INTEGER PRIMARY KEY, a); ${oneOf(changes)(table)}`);
    }
    // A killed program leaves the newest changes in the `-wal` file.
    for (const ending of ['', '-wal']) copyFileSync(used + ending, left + ending);
    const expected = describe(db);
    db.close();
    for (const reopened of [openSaveFileReadOnly(left), openSaveInMemory(readFileSync(left))]) {
      expect(describe(reopened)).toEqual(expected);
      reopened.close();
    }
  }
});

test('a table that SQLite would read without end is detected quickly, even if each of its pages points to thousands of others', () => {
  const size = 32_768;
  const page = Buffer.alloc(size, '0008', 'hex');
  page.writeUInt8(5);
  page.writeUInt16BE(5000, 3);
  page.writeUInt32BE(3, 8);
  const content = Buffer.concat(Array<Buffer>(20).fill(page));
  content.writeUInt16BE(size, 16);
  const read = vi.spyOn(content, 'readUInt16BE');
  expect(areEndless(content, [2])).toBe(true);
  expect(read.mock.calls.length).toBeLessThan(2 * 5000);
});

test('when three pages of a table are overwritten with copies of its first page, only the rows of those three pages are lost', () => {
  const save = createTemporarySave();
  onTestFinished(() => save.remove());
  const run = save.start();
  run.getFlightLogDb().exec(`WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 9000)
    INSERT INTO transaction_log (type, amount) SELECT 'SALE', i FROM n`);
  const pages = run
    .getFlightLogDb()
    .prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'transaction_log' ORDER BY path")
    .pluck()
    .all();
  save.close();
  const dbPath = run.getSaveDbPath('flight_log.db');
  const content = readFileSync(dbPath);
  const [first = 0] = pages;
  for (const at of [20, 40, 60]) content.copy(content, ((pages[at] ?? 0) - 1) * 4096, (first - 1) * 4096, first * 4096);
  writeFileSync(dbPath, content);
  const left = save.start().getFlightLogDb().prepare('SELECT COUNT(*) FROM transaction_log WHERE amount = id').pluck().get();
  expect(left).toBeGreaterThan(8000);
});
