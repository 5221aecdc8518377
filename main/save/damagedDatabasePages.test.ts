import fs, {
  closeSync,
  existsSync,
  openSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { copyFolder } from '../testFolderCopier.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { packagePathOf, removePackages, SAVE_NAMES, type SaveName } from './saveFiles.ts';
import { addUniqueFlightKeyColumn } from './schema/flightLogAndLedgerColumns.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

/** The test damages each 13th page. With `PAGES=all npx vitest run main/save/damagedDatabasePages`, it damages every page. */
const every = process.env.PAGES === 'all' ? 1 : 13;
const pageLength = 4096;

for (const output of ['log', 'warn', 'error'] as const) vi.spyOn(console, output).mockReturnValue(undefined);

/** `sealed` is what the save holds after 200 flights, when it is sealed. `newest` is what it holds after ten more flights. */
const sealed = { dollars: 200, landings: 200, flights: 200, aircraft: 40 };
const newest = { dollars: 210, landings: 210, flights: 210, aircraft: 40 };

const fly = (run: SaveDatabaseAccess, flights: number): void => {
  const [game, log] = [run.getGameStateDb(), run.getFlightLogDb()];
  game.prepare('INSERT INTO user_status (id) VALUES (1) ON CONFLICT DO NOTHING').run();
  game
    .prepare('UPDATE user_status SET balance = COALESCE(balance, 0) + @flights, total_flights = total_flights + @flights')
    .run({ flights });
  const insert = log.prepare("INSERT INTO flight_log (dep, arr, aircraft_id) VALUES ('RKSI', 'RJTT', 'a longer name')");
  log.transaction(() => Array.from({ length: flights }, () => insert.run()))();
};

const count = (run: SaveDatabaseAccess): typeof newest => {
  const ask = (name: SaveName, sql: string): number => {
    const db = name === 'game_state.db' ? run.getGameStateDb() : run.getFlightLogDb();
    return db.prepare<[], number>(sql).pluck().get() ?? 0;
  };
  return {
    dollars: ask('game_state.db', 'SELECT balance FROM user_status'),
    landings: ask('game_state.db', 'SELECT total_flights FROM user_status'),
    flights: ask('flight_log.db', 'SELECT COUNT(*) FROM flight_log'),
    aircraft: ask('game_state.db', 'SELECT COUNT(*) FROM owned_aircraft'),
  };
};

let save: TemporarySave;
/** Copies of the save folder: as a killed program leaves it, and after the program was shut down properly. */
let killed: string;
let ended: string;

beforeAll(() => {
  save = createTemporarySave();
  [killed, ended] = ['killed', 'ended'].map((name) => path.join(save.userData, name)) as [string, string];
  const first = save.start();
  const insert = first.getGameStateDb().prepare('INSERT INTO owned_aircraft (name, registration) VALUES (?, ?)');
  for (let number = 0; number < newest.aircraft; number += 1) insert.run('of a long name '.repeat(20), `HL${number}`);
  fly(first, sealed.flights);
  first.finalizeAllSaves();
  const second = save.start();
  fly(second, newest.flights - sealed.flights);
  for (const db of Object.values(second.connections)) db?.pragma('wal_checkpoint(TRUNCATE)');
  copyFolder(save.saveDir, killed);
  second.finalizeAllSaves();
  copyFolder(save.saveDir, ended);
});
afterAll(() => save.remove());

const layOut = (folder: string): void => {
  save.close();
  rmSync(save.saveDir, { recursive: true, force: true });
  copyFolder(folder, save.saveDir);
};

const overwrite = (filePath: string, page: number): void => {
  const file = openSync(filePath, 'r+');
  writeSync(file, Buffer.alloc(pageLength, `page ${page}`), 0, pageLength, page * pageLength);
  closeSync(file);
};

const moments: Readonly<Record<string, (dbPath: string, page: number) => void>> = {
  'after the program was killed': (dbPath, page) => {
    layOut(killed);
    overwrite(dbPath, page);
  },
  'while the game runs': (dbPath, page) => {
    layOut(killed);
    const run = save.start();
    count(run);
    // In every second round, SQLite's cache is emptied, so that SQLite has to read the damaged file again.
    if (page % 2) for (const db of Object.values(run.connections)) db?.pragma('shrink_memory');
    overwrite(dbPath, page);
    run.finalizeAllSaves();
  },
  'before the save was sealed': (dbPath, page) => {
    layOut(ended);
    writeFileSync(dbPath, save.cipher.decryptBuffer(readFileSync(packagePathOf(dbPath))));
    overwrite(dbPath, page);
    save.cipher.encryptFile(dbPath, packagePathOf(dbPath));
    rmSync(dbPath);
  },
  'in its sealed package': (dbPath, page) => {
    layOut(ended);
    overwrite(packagePathOf(dbPath), page);
  },
};

const pagesOf = (name: SaveName): number[] => {
  const pages = statSync(path.join(killed, name)).size / pageLength;
  return Array.from({ length: Math.ceil(pages / every) }, (_, index) => index * every);
};

const copiesKept = (): string[] => {
  const backups = path.join(save.saveDir, 'backups');
  return [...readdirSync(save.saveDir), ...(existsSync(backups) ? readdirSync(backups) : [])].filter((name) =>
    /damaged|tmp/.test(name),
  );
};

test.each(Object.keys(moments).flatMap((moment) => SAVE_NAMES.map((name) => [name, moment] as const)))(
  'when one page of the database %s is damaged, only changes since the last proper shutdown can be lost (time or place of the damage: %s)',
  { timeout: 120_000 },
  (name, moment) => {
    for (const page of pagesOf(name)) {
      moments[moment]?.(path.join(save.saveDir, name), page);
      const found = count(save.start());
      const about = `page ${page}: ${JSON.stringify(found)}`;
      for (const what of ['dollars', 'landings', 'flights', 'aircraft'] as const) {
        expect(found[what], about).toBeGreaterThanOrEqual(sealed[what]);
        expect(found[what], about).toBeLessThanOrEqual(newest[what]);
      }
      save.close();
      const copies = copiesKept();
      const next = save.start();
      expect(count(next), about).toEqual(found);
      next.finalizeAllSaves();
      expect(count(save.start()), about).toEqual(found);
      expect(copiesKept(), about).toEqual(copies);
    }
  },
);

test.each(SAVE_NAMES)('nothing is lost when the pages that contain the list of tables of the database %s are damaged', (name) => {
  const dbPath = path.join(save.saveDir, name);
  const db = new Sqlite(readFileSync(path.join(killed, name)).fill(1, 18, 20));
  const pages = db.prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'sqlite_schema'").pluck().all();
  db.close();
  for (const page of pages) {
    for (const packages of ['intact', 'damaged in the same way', 'missing']) {
      layOut(killed);
      if (packages === 'missing') for (const one of SAVE_NAMES) removePackages(path.join(save.saveDir, one));
      overwrite(dbPath, page - 1);
      if (packages.startsWith('damaged')) save.cipher.encryptFile(dbPath, packagePathOf(dbPath));
      expect(count(save.start()), `page ${page}, packages ${packages}`).toEqual(newest);
      expect(copiesKept()).not.toEqual([]);
    }
  }
});

test.each([
  ["the inventory's rows", 'inventory'],
  ['a page that no file has', ''],
])('nothing is lost when a damaged pointer leads from the list of tables to %s', (_, table) => {
  layOut(killed);
  const game = save.start().getGameStateDb();
  game.exec("INSERT INTO inventory (id, item_id, acquired_at, source) VALUES (999, 'coupon', '', '')");
  const page = game.prepare('SELECT rootpage FROM sqlite_master WHERE name = ?').pluck().get(table) ?? 0;
  save.close();
  const dbPath = path.join(save.saveDir, 'game_state.db');
  const content = readFileSync(dbPath);
  content.writeUInt32BE(Number(page), content.readUInt16BE(112));
  writeFileSync(dbPath, content);
  expect(count(save.start())).toEqual(newest);
});

test.each(['', 'VACUUM'])(
  'nothing is lost if the first page is damaged while the newest changes are only in the write-ahead log (SQL run before these changes: "%s")',
  (backup) => {
    layOut(killed);
    const run = save.start();
    run.getFlightLogDb().exec(backup);
    run.getFlightLogDb().pragma('wal_checkpoint(TRUNCATE)');
    fly(run, 1);
    const crashed = path.join(save.userData, 'crashed');
    copyFolder(save.saveDir, crashed);
    layOut(crashed);
    overwrite(path.join(save.saveDir, 'flight_log.db'), 0);
    expect(count(save.start()).flights).toBe(newest.flights + 1);
  },
);

test('if another program holds the damaged file while it is repaired, or the program is killed, the next start finds the newest changes', () => {
  layOut(killed);
  fly(save.start(), 1);
  const crashed = path.join(save.userData, 'held');
  copyFolder(save.saveDir, crashed);
  layOut(crashed);
  const dbPath = path.join(save.saveDir, 'flight_log.db');
  overwrite(dbPath, 0);
  const { renameSync } = fs;
  const killedLate = path.join(save.userData, 'killed late');
  const held = vi.spyOn(fs, 'renameSync').mockImplementation((from, to) => {
    if (to !== dbPath) return renameSync(from, to);
    copyFolder(save.saveDir, killedLate);
    throw Object.assign(new Error('EBUSY'), { code: 'EBUSY', syscall: 'rename' });
  });
  syncBuiltinESMExports();
  const first = save.start();
  expect(() => first.getFlightLogDb()).toThrow(dbPath);
  held.mockRestore();
  syncBuiltinESMExports();
  expect(count(save.start()).flights).toBe(newest.flights + 1);
  layOut(killedLate);
  expect(count(save.start()).flights).toBe(newest.flights + 1);
});

/** Returns a function that finds the byte to damage: the second-last letter of `text`. */
const letterOf = (text: string) => (content: Buffer) => content.indexOf(text) + text.length - 2;

test.each<[string, SaveName, (content: Buffer) => number]>([
  ['the file format version', 'game_state.db', () => 18],
  ['the schema format number', 'flight_log.db', () => 47],
  ['the name of a table', 'game_state.db', letterOf('CREATE TABLE owned_aircraft')],
  ['the name of a column', 'game_state.db', letterOf('total_flights')],
  ['the comma behind a column', 'flight_log.db', (content) => content.indexOf('arr TEXT,') + 8],
])('nothing is lost when one byte of the unsealed save or of its package is wrong (a byte of %s)', (_, name, find) => {
  const dbPath = path.join(save.saveDir, name);
  const spoil = (content: Buffer): Buffer => {
    const at = find(content);
    return content.fill((content[at] ?? 0) ^ 0x20, at, at + 1);
  };
  layOut(killed);
  writeFileSync(dbPath, spoil(readFileSync(dbPath)));
  expect(count(save.start())).toEqual(newest);
  layOut(ended);
  writeFileSync(
    packagePathOf(dbPath),
    save.cipher.encryptBuffer(spoil(save.cipher.decryptBuffer(readFileSync(packagePathOf(dbPath))))),
  );
  expect(count(save.start())).toEqual(newest);
});

test("when the end of a save's last page is missing, all its tables can still be read", () => {
  layOut(killed);
  const dbPath = path.join(save.saveDir, 'game_state.db');
  const db = new Sqlite(dbPath);
  db.prepare("INSERT INTO game_progress (key, value) VALUES ('long', ?)").run('a'.repeat(50_000));
  db.close();
  truncateSync(dbPath, statSync(dbPath).size - 100);
  const run = save.start();
  expect(() => run.getGameStateDb().prepare('SELECT * FROM game_progress').all()).not.toThrow();
  expect(count(run)).toEqual(newest);
});

test('a damaged save without any package keeps the rows that can still be read', () => {
  const dbPath = path.join(save.saveDir, 'flight_log.db');
  layOut(killed);
  for (const name of SAVE_NAMES) removePackages(path.join(save.saveDir, name));
  const db = new Sqlite(dbPath);
  const [leaf] = db
    .prepare<[], number>("SELECT pageno FROM dbstat WHERE name = 'flight_log' AND pagetype = 'leaf'")
    .pluck()
    .all();
  db.close();
  overwrite(dbPath, (leaf ?? 0) - 1);
  const { flights, ...rest } = count(save.start());
  expect({ ...rest, flights: newest.flights }).toEqual(newest);
  expect(flights).toBeGreaterThan(newest.flights / 2);
  expect(flights).toBeLessThan(newest.flights);
});

test('when a forged save defines a table by a query, the query is never run', () => {
  layOut(killed);
  const db = new Sqlite(path.join(save.saveDir, 'game_state.db'));
  db.exec('CREATE TABLE endless (i)');
  db.unsafeMode(true).pragma('writable_schema = ON');
  const sql = 'CREATE TABLE endless /*(*/ AS WITH n (i) AS (VALUES (1)) SELECT i FROM n';
  db.prepare("UPDATE sqlite_master SET sql = ? WHERE name = 'endless'").run(sql);
  db.close();
  const run = save.start();
  expect(count(run)).toEqual(newest);
  expect(run.getGameStateDb().prepare("SELECT 1 FROM sqlite_master WHERE name = 'endless'").all()).toEqual([]);
});

test('if a damaged package lacks flights without causing an error, they come from the package before it', () => {
  layOut(ended);
  const dbPath = path.join(save.saveDir, 'flight_log.db');
  const content = save.cipher.decryptBuffer(readFileSync(packagePathOf(dbPath)));
  const db = new Sqlite(Buffer.from(content).fill(1, 18, 20));
  const page = Number(db.prepare("SELECT rootpage FROM sqlite_master WHERE name = 'flight_log'").pluck().get());
  db.close();
  writeFileSync(dbPath, content);
  overwrite(dbPath, page - 1);
  // The number of entries on the table's first page. SQLite notices nothing when it is too low.
  content.writeUInt16BE(1, (page - 1) * pageLength + 3);
  writeFileSync(packagePathOf(dbPath), save.cipher.encryptBuffer(content));
  expect(count(save.start()).flights).toBeGreaterThanOrEqual(sealed.flights);
});

test.each([
  ['first', 0],
  ['second', pageLength / 2],
])('when the %s half of a page is full of zeros, only the rows of that page can be lost', (_, start) => {
  layOut(killed);
  const dbPath = path.join(save.saveDir, 'flight_log.db');
  const db = new Sqlite(dbPath);
  const leaves = db.prepare<[], number>(
    "SELECT pageno FROM dbstat WHERE name = 'flight_log' AND pagetype = 'leaf' ORDER BY path",
  );
  const at = (leaves.pluck().all()[0] ?? 0) * pageLength - pageLength + start;
  db.close();
  writeFileSync(dbPath, readFileSync(dbPath).fill(0, at, at + pageLength / 2));
  // The older package has the rows of the first page.
  expect(count(save.start()).flights).toBe(newest.flights);
});

test('when three pages of a table are overwritten with copies of its first page, only the rows of those three pages are lost', () => {
  layOut(killed);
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
  const start = (at: number): number => ((pages[at] ?? 0) - 1) * pageLength;
  for (const at of [20, 40, 60]) content.copy(content, start(at), start(0), start(0) + pageLength);
  writeFileSync(dbPath, content);
  const left = save.start().getFlightLogDb().prepare('SELECT COUNT(*) FROM transaction_log WHERE amount = id').pluck().get();
  expect(left).toBeGreaterThan(8000);
});

test("when the index of the flights' keys is damaged, the flights keep their keys", () => {
  layOut(killed);
  const run = save.start();
  const log = run.getFlightLogDb();
  addUniqueFlightKeyColumn(log);
  log.exec('UPDATE flight_log SET source_key = id');
  const page = Number(log.prepare("SELECT rootpage FROM sqlite_master WHERE name = 'uq_flight_source_key'").pluck().get());
  save.close();
  overwrite(run.getSaveDbPath('flight_log.db'), page - 1);
  const keys = save.start().getFlightLogDb().prepare('SELECT COUNT(source_key) FROM flight_log').pluck().get();
  expect(keys).toBe(newest.flights);
});

test('when the table of flights is lost, the newest entries of the ledger are kept', () => {
  layOut(killed);
  const run = save.start();
  const log = run.getFlightLogDb();
  log.exec("INSERT INTO transaction_log (type, amount) VALUES ('newest', 1)");
  const page = Number(log.prepare("SELECT rootpage FROM sqlite_master WHERE name = 'gacha_log'").pluck().get());
  log.unsafeMode(true).pragma('writable_schema = ON');
  log.exec("DELETE FROM sqlite_master WHERE name = 'flight_log'");
  save.close();
  overwrite(run.getSaveDbPath('flight_log.db'), page - 1);
  const next = save.start();
  expect(next.getFlightLogDb().prepare('SELECT type FROM transaction_log').pluck().all()).toContain('newest');
  expect(count(next).flights).toBe(sealed.flights);
});

test('the next start deletes what an interrupted repair has left behind', () => {
  layOut(killed);
  const dbPath = path.join(save.saveDir, 'game_state.db');
  const copies = ['mended', 'repair'].map((kind) => `${dbPath}.${kind}-1-a.tmp`);
  for (const copy of copies) writeFileSync(copy, '');
  expect(count(save.start())).toEqual(newest);
  expect(copies.filter(existsSync)).toEqual([]);
});

test('a damaged save keeps what only another version of the game stores', () => {
  layOut(killed);
  const game = save.start().getGameStateDb();
  game.exec(`ALTER TABLE user_status ADD COLUMN "order" TEXT NOT NULL DEFAULT 'none';
    UPDATE user_status SET "order" = 'first';
    CREATE TABLE routes (dep TEXT, arr TEXT, flown INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (dep, arr));
    INSERT INTO routes VALUES ('RKSI', 'RJTT', 7)`);
  const page = Number(game.prepare("SELECT rootpage FROM sqlite_master WHERE name = 'hubs'").pluck().get());
  save.close();
  overwrite(path.join(save.saveDir, 'game_state.db'), page - 1);
  save.start().getGameStateDb();
  // The next start must not take these tables for damage.
  const copies = copiesKept();
  const mended = save.start().getGameStateDb();
  expect(copiesKept()).toEqual(copies);
  expect(mended.prepare('SELECT "order" FROM user_status').pluck().get()).toBe('first');
  mended.exec("INSERT INTO routes (dep, arr) VALUES ('RKSI', 'RJTT') ON CONFLICT (dep, arr) DO UPDATE SET flown = flown + 1");
  expect(mended.prepare('SELECT * FROM routes').raw().all()).toEqual([['RKSI', 'RJTT', 8]]);
});
