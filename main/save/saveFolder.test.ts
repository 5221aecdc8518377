import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { readTablesWithLostRows } from './restoreRowsLostByDamage.ts';
import { lostRowsPathOf, SAVE_NAMES } from './saveFiles.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

let save: TemporarySave;
const file = (name: string): string => path.join(save.saveDir, name);

beforeEach(() => {
  save = createTemporarySave();
  mkdirSync(save.saveDir);
});
afterEach(() => save.remove());

const writeGame = (dbPath: string, company: string): void => {
  if (!existsSync(dbPath)) copyFileSync(save.getMasterDbPath('game_state.db'), dbPath);
  const db = new Sqlite(dbPath);
  db.prepare('INSERT OR REPLACE INTO user_status (id, company_name) VALUES (1, ?)').run(company);
  db.close();
};

const writePackage = (company: string): void => {
  const dbPath = file('packed.db');
  writeGame(dbPath, company);
  save.cipher.encryptFile(dbPath, file('game_state.wldb'));
  rmSync(dbPath);
};

/** Starts the program, and returns the name of the company that it opens, or null when there is no game. */
const openGame = (): unknown =>
  save.start().getGameStateDb().prepare('SELECT company_name FROM user_status').pluck().get() ?? null;

const backups = (): string => file('backups');

const keptAside = (): string[] =>
  [save.saveDir, backups()]
    .flatMap((folder) => (existsSync(folder) ? readdirSync(folder) : []))
    .filter((name) => name.includes('.damaged-'))
    .map((name) => name.replace(/-\d+T\d+/, ''));

const spoil = (dbPath: string, how: 'empty' | 'text' | 'cut' | 'otherTables' | 'folder' | 'brokenPages'): void => {
  const content = readFileSync(dbPath);
  rmSync(dbPath);
  if (how === 'empty') writeFileSync(dbPath, '');
  if (how === 'text') writeFileSync(dbPath, 'no database at all, whatever it is called');
  if (how === 'cut') writeFileSync(dbPath, content.subarray(0, content.length / 2));
  if (how === 'folder') mkdirSync(dbPath);
  if (how === 'brokenPages') writeFileSync(dbPath, content.fill(0xff, 4096 * 2, 4096 * 3));
  if (how === 'otherTables') {
    const db = new Sqlite(dbPath);
    db.exec('CREATE TABLE other (id)');
    db.close();
  }
};

test('after a crash, the program opens the unsealed save, not the older package', () => {
  writePackage('older');
  writeGame(file('game_state.db'), 'newer');
  expect(openGame()).toBe('newer');
  expect(keptAside()).toEqual([]);
});

test.each([
  ['empty', 'sealed'],
  ['text', 'sealed'],
  ['otherTables', 'sealed'],
  ['folder', 'sealed'],
  ['cut', 'crashed'],
  ['brokenPages', 'crashed'],
] as const)(
  'when the save file is damaged, the player gets the newest game that can still be read (damage: %s)',
  (how, company) => {
    writePackage('sealed');
    writeGame(file('game_state.db'), 'crashed');
    spoil(file('game_state.db'), how);
    expect(openGame()).toBe(company);
    expect(keptAside()).toEqual([how === 'folder' ? 'game_state.damaged.db' : 'game_state.damaged.wldb']);
  },
);

test.each<[string, string | null, (data: Buffer) => Buffer]>([
  ['one byte changed', 'sealed', (data) => Buffer.from(data).fill((data[5000] ?? 0) ^ 1, 5000, 5001)],
  ['its end missing', 'sealed', (data) => data.subarray(0, 9000)],
  ['nothing in it', null, () => Buffer.alloc(0)],
  ['another database inside', null, () => save.cipher.encryptBuffer(readFileSync(save.getMasterDbPath('flight_log.db')))],
])(
  'the readable part of a damaged package is used, and a copy of the package is kept (a package with %s)',
  (_name, company, damage) => {
    writePackage('sealed');
    const damaged = damage(readFileSync(file('game_state.wldb')));
    writeFileSync(file('game_state.wldb'), damaged);
    expect(openGame()).toBe(company);
    const kept = readdirSync(backups()).map((name) => readFileSync(path.join(backups(), name)));
    expect(kept.some((copy) => copy.equals(damaged))).toBe(true);
  },
);

/** Leaves the `-wal` file of a killed program beside `dbPath`, as if it belonged to that database. */
const leaveStaleLog = (dbPath: string): void => {
  const killed = file('killed.db');
  copyFileSync(save.getMasterDbPath('game_state.db'), killed);
  const db = new Sqlite(killed);
  db.pragma('journal_mode = WAL');
  db.exec("INSERT INTO user_status (id, company_name) VALUES (1, 'from the log')");
  copyFileSync(`${killed}-wal`, `${dbPath}-wal`);
  db.close();
  rmSync(killed);
};

test.each<[string, string | null, () => void]>([
  ['package', 'sealed', () => writePackage('sealed')],
  ['empty save', null, () => undefined],
])('a `-wal` file left by an earlier save is ignored when the database is created from the %s', (_name, company, prepare) => {
  prepare();
  leaveStaleLog(file('game_state.db'));
  expect(openGame()).toBe(company);
});

const secondsAgo = (dbPath: string, seconds: number): void => {
  const time = Date.now() / 1000 - seconds;
  utimesSync(dbPath, time, time);
};

test.each([
  ['game_state.pre-migration.77-1.db', 'newest'],
  ['.game_state.db.restore-77-nonce.bak', 'newest'],
  ['game_state.backup-src.77-1.db', 'sealed'],
])(
  'if the save file is missing, the program opens the save that was moved away for a migration or a restore, but no temporary copy (file found: %s, opened game: %s)',
  (name, company) => {
    writePackage('sealed');
    secondsAgo(file('game_state.wldb'), 60);
    writeGame(file(name), 'newest');
    expect(openGame()).toBe(company);
  },
);

test('when the save file is damaged, the save that a migration had moved away is preferred to an older package', () => {
  writePackage('sealed');
  secondsAgo(file('game_state.wldb'), 60);
  writeGame(file('game_state.pre-migration.77-1.db'), 'moved away');
  writeGame(file('game_state.db'), 'crashed');
  spoil(file('game_state.db'), 'empty');
  expect(openGame()).toBe('moved away');
});

test('an old save that a migration could not delete does not replace a newer package', () => {
  writeGame(file('game_state.pre-migration.77-1.db'), 'long ago');
  secondsAgo(file('game_state.pre-migration.77-1.db'), 60);
  writePackage('sealed');
  expect(openGame()).toBe('sealed');
});

test('if a restore was interrupted after the first of the two databases, both databases return to their earlier state', () => {
  writeGame(file('game_state.db'), 'restored');
  writeGame(file('.game_state.db.restore-77-nonce.bak'), 'before');
  writeFileSync(file('.flight_log.db.restore-77-nonce.tmp'), 'the restored flights');
  expect(openGame()).toBe('before');
  expect(readdirSync(save.saveDir).filter((name) => name.includes('.restore-'))).toEqual([]);
});

test('an open database is not repaired, even if its file looks damaged', () => {
  const run = save.start();
  const db = run.getGameStateDb();
  db.pragma('wal_checkpoint(TRUNCATE)');
  writeFileSync(file('game_state.db'), 'half written', { flag: 'r+' });
  run.getFlightLogDb();
  expect(keptAside()).toEqual([]);
  expect(run.getGameStateDb()).toBe(db);
});

test('if the empty saves that come with the program are missing, no save is created', () => {
  for (const name of SAVE_NAMES) rmSync(save.getMasterDbPath(name));
  expect(openGame).toThrow('unable to open database file');
  expect(readdirSync(save.saveDir)).toEqual([]);
});

test.each(['text', 'brokenPages'] as const)(
  'if the program fails while it repairs a damaged flight log, its next start still notes that flights are lost (damage: %s)',
  (how) => {
    const log = file('flight_log.db');
    copyFileSync(save.getMasterDbPath('flight_log.db'), log);
    spoil(log, how);
    mkdirSync(lostRowsPathOf(log));
    expect(() => save.start().getFlightLogDb()).toThrow('EISDIR');
    rmSync(lostRowsPathOf(log), { recursive: true });
    save.start().getFlightLogDb();
    expect(readTablesWithLostRows(log)).not.toEqual([]);
  },
);

test('after a proper shutdown, no rows are noted as lost', () => {
  const run = save.start();
  run.getGameStateDb().exec('INSERT INTO user_status (id) VALUES (1)');
  run.finalizeAllSaves();
  save.start().getFlightLogDb();
  expect(readTablesWithLostRows(file('flight_log.db'))).toEqual([]);
});
