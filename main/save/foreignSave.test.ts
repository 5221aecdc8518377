import { copyFileSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { isSaveSound } from './judgeSaveDamage.ts';
import { readTablesWithLostRows } from './restoreRowsLostByDamage.ts';
import { packagePathOf } from './saveFiles.ts';
import { makeForeignSaveUsable } from './saveFolder.ts';
import { createTemporarySave } from './testSave.ts';

vi.spyOn(console, 'warn').mockReturnValue(undefined);

const endless = 'WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i FROM n) SELECT i AS id FROM n';
/** SQL that would keep the game busy for half a second with each row. SQLite refuses a much longer text at once. */
const heavy = 'length(hex(zeroblob(200000000)))';

/** Creates a save with a company, and closes it. */
const createClosedSave = () => {
  const save = createTemporarySave();
  onTestFinished(() => save.remove());
  const run = save.start();
  run.getGameStateDb().exec("INSERT INTO user_status (id, company_name) VALUES (1, 'mine')");
  save.close();
  return { save, dbPath: run.getSaveDbPath('game_state.db') };
};

const rewrite = (db: Database, sql: string): void => {
  db.unsafeMode(true).pragma('writable_schema = ON');
  db.exec(sql);
  db.pragma('writable_schema = RESET');
};

test.each<[string, (db: Database) => void]>([
  ['a generated column', (db) => db.exec(`ALTER TABLE owned_aircraft ADD COLUMN big AS (${heavy})`)],
  [
    'a check constraint',
    (db) => rewrite(db, `UPDATE sqlite_master SET sql = replace(sql, 'range_nm REAL', 'range_nm REAL CHECK (${heavy} > 0)')`),
  ],
  [
    'a table without row ids',
    (db) => db.exec('DROP TABLE emails; CREATE TABLE emails (id INTEGER PRIMARY KEY, subject TEXT) WITHOUT ROWID'),
  ],
  [
    'a computed default',
    (db) => rewrite(db, `UPDATE sqlite_master SET sql = replace(sql, 'range_nm REAL', 'range_nm REAL DEFAULT (${heavy})')`),
  ],
  [
    'an endless view that hides its version',
    (db) => db.exec(`DROP TABLE game_progress; CREATE VIEW game_progress AS SELECT id AS key, id AS value FROM (${endless})`),
  ],
  ['an index on an expression', (db) => db.exec(`CREATE INDEX one ON airport_missions (${heavy})`)],
  [
    'an endless view and an unreadable definition',
    (db) => {
      db.exec(`ALTER TABLE hubs RENAME TO other; CREATE VIEW hubs AS ${endless}`);
      rewrite(db, "UPDATE sqlite_master SET sql = 'CREATE TABLE visited_airports (' WHERE name = 'visited_airports'");
    },
  ],
])(
  'if a forged save contains harmful definitions, only its plain tables and their rows are kept (a save with %s)',
  (_, bring) => {
    const save = createTemporarySave();
    onTestFinished(() => save.remove());
    const run = save.start();
    run.getGameStateDb().exec("INSERT INTO user_status (id, company_name) VALUES (1, 'mine')");
    run.getGameStateDb().exec("INSERT INTO owned_aircraft (name, range_nm) VALUES ('first', 7)");
    save.close();
    const [own, other] = [run.getSaveDbPath('game_state.db'), path.join(save.userData, 'other.db')];
    const db = new Sqlite(own);
    bring(db);
    db.close();
    writeFileSync(other, readFileSync(own));

    const read = (from: Database) => {
      from.exec("INSERT INTO owned_aircraft (name) VALUES ('second')");
      return [
        from.prepare('SELECT company_name FROM user_status').pluck().get(),
        ...from.prepare('SELECT name, range_nm FROM owned_aircraft').raw().all(),
        from.prepare("SELECT COUNT(*) FROM sqlite_master WHERE type = 'view' OR sql LIKE '%zeroblob%'").pluck().get(),
      ];
    };
    const expected = ['mine', ['first', 7], ['second', null], 0];
    expect(read(save.start().getGameStateDb())).toEqual(expected);
    expect(makeForeignSaveUsable(other, 'game_state.db')).toBe(true);
    const accepted = new Sqlite(other);
    onTestFinished(() => void accepted.close());
    expect(read(accepted)).toEqual(expected);
  },
);

test('a computed column in a forged package never holds up the repair of the save beside it', () => {
  const { save, dbPath } = createClosedSave();
  const own = readFileSync(dbPath);
  const db = new Sqlite(dbPath);
  db.exec(`WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1000)
    INSERT INTO owned_aircraft (name) SELECT 'a' FROM n`);
  const column = 'big INTEGER NOT NULL AS (length(hex(zeroblob(200000000))))';
  rewrite(db, `UPDATE sqlite_master SET sql = substr(sql, 1, length(sql) - 1) || ', ${column})' WHERE name = 'owned_aircraft'`);
  db.close();
  save.cipher.encryptFile(dbPath, packagePathOf(dbPath));
  writeFileSync(dbPath, own.fill(0, 0, 4096));
  expect(save.start().getGameStateDb().prepare('SELECT company_name FROM user_status').pluck().get()).toBe('mine');
});

/** Encodes a number in the way SQLite stores it, in three bytes. */
const encode = (value: number): Buffer => Buffer.from([128 | (value >> 14), 128 | ((value >> 7) & 127), value & 127]);

const replaceAll = (content: Buffer, from: Buffer, to: Buffer): void => {
  for (let at = content.indexOf(from); at >= 0; at = content.indexOf(from, at + 1)) to.copy(content, at);
};

/** Forges a file that claims to hold far more text than fits into it: 60 rows use the pages of one long text as their own. */
const shareLongText = (file: string): void => {
  const [short, long] = [20_000, 20_000 + 4092 * 200];
  const db = new Sqlite(file);
  const insert = db.prepare('INSERT INTO airport_development (grade) VALUES (?)');
  for (const length of [long, ...Array.from({ length: 60 }, () => short)]) insert.run('a'.repeat(length));
  const [first = 0, ...others] = db
    .prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'airport_development' AND path LIKE '%+000000' ORDER BY path")
    .pluck()
    .all();
  db.close();
  const content = readFileSync(file);
  const pointTo = (page: number): Buffer => Buffer.from([0, 0, page >> 8, page & 255]);
  for (const page of others)
    replaceAll(content, Buffer.concat([Buffer.from('a'), pointTo(page)]), Buffer.concat([Buffer.from('a'), pointTo(first)]));
  // The 60 rows now claim the length of the long text. SQLite stores a length twice: for the text, and for the whole row with its
  // header of seven bytes.
  replaceAll(content, encode(2 * short + 13), encode(2 * long + 13));
  replaceAll(content, encode(short + 7), encode(long + 7));
  writeFileSync(file, content);
};

const bringTables = (file: string): void => {
  const db = new Sqlite(file);
  const root = db.prepare("SELECT rootpage FROM sqlite_master WHERE name = 'hubs'").pluck().get();
  rewrite(
    db,
    `WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 3000)
    INSERT INTO sqlite_master SELECT 'table', 't' || i, 't' || i, ${root}, 'CREATE TABLE t' || i || ' (a)' FROM n`,
  );
  db.close();
};

const bringEach =
  (count: number, describe: (number: number) => string) =>
  (file: string): void => {
    const db = new Sqlite(file);
    // In this journal mode, each statement outside a transaction would wait for the disk.
    db.pragma('journal_mode = DELETE');
    db.exec(`BEGIN; ${Array.from({ length: count }, (_, number) => `CREATE ${describe(number)};`).join('\n')} COMMIT`);
    db.close();
  };
const columns = Array.from({ length: 1900 }, (_, number) => `c${number}`).join(', ');

test.each([
  ['rows that share their pages', shareLongText],
  ['thousands of tables', bringTables],
  ['hundreds of indexes', bringEach(300, (number) => `INDEX i${number} ON owned_aircraft (name, reg, type)`)],
  ['thousands of views', bringEach(5000, (number) => `VIEW v${number} AS SELECT 1`)],
  ['thousands of columns', bringEach(20, (number) => `TABLE t${number} (${columns})`)],
])('repairing a forged save makes its file at most five times as large (a save with %s)', (_, bring) => {
  const { save, dbPath } = createClosedSave();
  bring(dbPath);
  const { size } = statSync(dbPath);
  const db = save.start().getGameStateDb();
  expect(db.prepare('SELECT company_name FROM user_status').pluck().get()).toBe('mine');
  expect(db.prepare('SELECT COUNT(*) FROM sqlite_master').pluck().get()).toBeLessThan(200);
  expect(db.prepare('SELECT COUNT(*) FROM sqlite_master AS one, pragma_table_info(one.name)').pluck().get()).toBeLessThan(1000);
  save.close();
  expect(statSync(dbPath).size).toBeLessThan(5 * size);
  expect(isSaveSound(dbPath, 'game_state.db')).toBe(true);
});

/** Adds pages that each point to the next one 300 times, so that SQLite would never finish reading the table on `firstPage`. */
const makeEndless = (content: Buffer, firstPage: number): Buffer => {
  const size = content.readUInt16BE(16);
  const pages = content.length / size;
  const leadTo = (page: number, bytes: Buffer = Buffer.alloc(size), head = 0) => {
    bytes.fill(0, head).writeUInt8(5, head);
    bytes.writeUInt16BE(300, head + 3);
    bytes.writeUInt32BE(page, head + 8);
    bytes.writeUInt32BE(page, size - 5);
    // SQLite takes these positions modulo the page size. So each of them leads to the page number at `size - 5`.
    for (let cell = 0; cell < 300; cell += 1) bytes.writeUInt16BE(2 * size - 5, head + 12 + 2 * cell);
    return bytes;
  };
  leadTo(pages + 1, content.subarray((firstPage - 1) * size, firstPage * size), firstPage === 1 ? 100 : 0);
  content.writeUInt32BE(pages + 6, 28);
  const others = [2, 3, 4, 5, 6].map((next) => leadTo(pages + next));
  return Buffer.concat([content, ...others, leadTo(2)]);
};

const bringEndless = (file: string, table?: string): void => {
  const db = new Sqlite(file);
  const firstPage = db.prepare<[unknown], number>('SELECT rootpage FROM sqlite_master WHERE name = ?').pluck().get(table) ?? 1;
  db.close();
  writeFileSync(file, makeEndless(readFileSync(file), firstPage));
};

/** Makes the list of tables endless, but only in the `-wal` file. */
const bringEndlessLog = async (file: string): Promise<void> => {
  const forged = `${file}.forged`;
  copyFileSync(file, forged);
  bringEndless(forged);
  // SQLite deletes the `-wal` file when the last connection closes, so this one stays open.
  const reader = new Sqlite(file);
  reader.prepare('SELECT 1 FROM user_status').get();
  const source = new Sqlite(forged);
  await source.backup(file);
  source.close();
  for (const ending of ['', '-wal']) copyFileSync(file + ending, forged + ending);
  reader.close();
  for (const ending of ['', '-wal']) copyFileSync(forged + ending, file + ending);
};

/** Makes the list of tables endless, but only in the earlier state that SQLite restores from the `-journal` file. */
const bringEndlessJournal = (file: string): void => {
  const db = new Sqlite(file);
  db.pragma('journal_mode = DELETE');
  const [firstPage, journal] = [readFileSync(file).subarray(0, 4096), `${file}-journal`];
  bringEndless(file);
  // With this setting, the journal is complete as soon as a page changes.
  db.pragma('synchronous = OFF');
  db.exec('BEGIN; PRAGMA user_version = 1');
  const kept = readFileSync(journal);
  db.close();
  writeFileSync(journal, kept);
  writeFileSync(file, Buffer.concat([firstPage, readFileSync(file).subarray(4096)]));
};

test.each<[string, (file: string) => void | Promise<void>]>([
  ['the list of tables', bringEndless],
  ['the list of tables in the log', bringEndlessLog],
  ['the list of tables in the journal', bringEndlessJournal],
  ['a table', (file) => bringEndless(file, 'hubs')],
  ['the index of a table', (file) => bringEndless(file, 'sqlite_autoindex_hubs_1')],
  [
    'a table without an index',
    (file) => {
      const db = new Sqlite(file);
      db.exec('DROP TABLE game_progress; CREATE TABLE game_progress (key, value)');
      db.close();
      bringEndless(file, 'game_progress');
    },
  ],
])(
  'if SQLite would never finish reading one part of a forged save, the rest can still be read (endless part: %s)',
  async (_, bring) => {
    const { save, dbPath } = createClosedSave();
    await bring(dbPath);
    expect(save.start().getGameStateDb().prepare('SELECT company_name FROM user_status').pluck().all()).toEqual(['mine']);
  },
);

test('when a forged save claims more data than its file can hold, the rows that are left out are noted as lost', () => {
  const save = createTemporarySave();
  onTestFinished(() => save.remove());
  const run = save.start();
  run.getGameStateDb().exec(`INSERT INTO user_status (id, company_name) VALUES (1, 'mine');
    INSERT INTO inventory (item_id, acquired_at, source) VALUES ('coupon', '', '')`);
  save.close();
  const dbPath = run.getSaveDbPath('game_state.db');
  shareLongText(dbPath);
  const items = save.start().getGameStateDb().prepare('SELECT item_id FROM inventory').all();
  expect(items.length > 0 || readTablesWithLostRows(dbPath).includes('inventory')).toBe(true);
});

test("a forged history with a hundred thousand unused ids doesn't use up the memory when it is repaired", () => {
  const save = createTemporarySave();
  onTestFinished(() => save.remove());
  const first = save.start();
  first.getFlightLogDb().exec(`WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 2 FROM n WHERE i < 199999)
    INSERT INTO transaction_log (id, type) SELECT i, 'SALE' FROM n`);
  first.finalizeAllSaves();
  const second = save.start();
  const pages = second.getFlightLogDb().prepare("SELECT MAX(pageno) FROM dbstat WHERE name = 'transaction_log'");
  const damaged = Number(pages.pluck().get());
  save.close();
  const dbPath = second.getSaveDbPath('flight_log.db');
  writeFileSync(dbPath, readFileSync(dbPath).fill(0, (damaged - 1) * 4096, damaged * 4096));
  const before = process.memoryUsage.rss();
  expect(save.start().getFlightLogDb().prepare('SELECT COUNT(*) FROM transaction_log').pluck().get()).toBe(100_000);
  expect(process.memoryUsage.rss() - before).toBeLessThan(1e9);
});
