import {
  chmodSync,
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startGameServer } from '../startGameServer.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer, type TestPlayer } from '../testPlayer.ts';
import { openDatabase } from './database.ts';
import { openOrRepairDatabase } from './databaseBackup.ts';

/**
 * Changes the first page of the table or index `name`, or of the schema if there is neither. In these small files, the first page
 * holds all rows.
 */
const changePage = (file: string, name: string, change: (page: Buffer) => unknown): void => {
  const db = new Sqlite(file);
  db.pragma('journal_mode = DELETE');
  const page = Number(db.prepare('SELECT rootpage FROM sqlite_schema WHERE name = ?').pluck().get(name) ?? 1);
  db.close();
  const content = readFileSync(file);
  change(content.subarray((page - 1) * 4096, page * 4096));
  writeFileSync(file, content);
};

const overwritePage = (table: string) => (file: string) => changePage(file, table, (page) => page.fill(0));

/** Replaces the last letter of `text` in the table or index `name`, or else in the schema. */
const changeLetter =
  (name: string, text: string, to = '*') =>
  (file: string) =>
    changePage(file, name, (page) => page.write(to, page.indexOf(text) + text.length - 1));

/** Simulates a player at one computer. Each call of `play` starts a server, and shuts it down afterwards. */
const sitDown = () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  vi.spyOn(console, 'warn').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'kept-copy-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const play = async <Answer>(work: (player: TestPlayer) => Promise<Answer>): Promise<Answer> => {
    const gameServer = await startGameServer({ folder, survivesPowerCut: false, saveSecret: 'secret' });
    const answer = await work(createTestPlayer(gameServer));
    await gameServer.close();
    return answer;
  };
  return { file: path.join(folder, 'server.db'), play };
};
const borrow = ({ call }: TestPlayer) => call('POST /v1/economy/loan/borrow', { amount: 5000 });

test.each<[string, (file: string) => void]>([
  ['deleted', (file) => rmSync(file)],
  ['emptied', (file) => writeFileSync(file, '')],
  ['cut in half', (file) => truncateSync(file, statSync(file).size / 2)],
  ['overwritten', (file) => writeFileSync(file, 'x'.repeat(9999))],
  [
    'replaced by a folder',
    (file) => {
      rmSync(file);
      mkdirSync(file);
    },
  ],
  [
    'made read-only, like its copy',
    (file) => {
      for (const one of [file, `${file}.copy`]) chmodSync(one, 0o400);
    },
  ],
  ['damaged in the part that contains the companies', overwritePage('records')],
  [
    'damaged in such a way that a text seems to have 4 GB',
    (file) => changePage(file, 'accounts', (page) => page.write('8fffffff7f0109008fffffff7f', page.readUInt16BE(8), 'hex')),
  ],
  ['changed in a letter, which makes a company unreadable', changeLetter('records', '"loan_amount":')],
  ['changed in a digit of a loan', changeLetter('records', '"loan_amount":5', '9')],
  ['damaged in the part that contains the answers to requests', overwritePage('answers')],
  ['changed in the definition of a table', changeLetter('schema', 'place INTEGER', 'X')],
  ['changed in the definition of a trigger', changeLetter('schema', 'UPDATE accounts', 'X')],
  [
    'changed in a checksum, which is no number any more',
    (file) => new Sqlite(file).exec("UPDATE books SET checksum = 'x'").close(),
  ],
])("no progress is lost if the server's file was %s", async (_, damage) => {
  const { file, play } = sitDown();
  await play(async (player) => {
    await player.foundCompany();
    await borrow(player);
  });
  await play(borrow);
  damage(file);
  const { economy } = await play(({ call }) => call('GET /v1/state/sync', {}));
  expect(economy).toMatchObject({ balance: 110_000, loan_amount: 10_000 });
  await play(borrow);
  const setAside = readdirSync(path.dirname(file)).filter((name) => /^server\.db\.damaged-\d+$/.test(name));
  expect(setAside.length, 'times mended').toBeLessThan(2);
});

test('a server that is killed after it has mended its file uses the mended file at the next start', async () => {
  const { file, play } = sitDown();
  await play((player) => player.foundCompany());
  const copy = readFileSync(`${file}.copy`);
  await play(borrow);
  writeFileSync(`${file}.copy`, copy);
  renameSync(file, `${file}.mended`);
  expect((await play(borrow)).economy).toMatchObject({ loan_amount: 10_000 });
});

test("a damaged index in the server's file doesn't create a second copy of an aircraft", async () => {
  const { file, play } = sitDown();
  const { aircraft_instance_id } = await play((player) => player.foundCompany());
  changeLetter('sqlite_autoindex_records_1', 'aircraft')(file);
  await play(({ call }) => call('POST /v1/operations/travel', { from_icao: null, to_icao: 'RKSS', aircraft_instance_id }));
  expect(await play(({ call }) => call('GET /v1/state/sync', {}))).toMatchObject({ aircraft: [{ location_icao: 'RKSS' }] });
});

const found = ({ foundCompany }: TestPlayer) => foundCompany();
const giveUp = ({ call }: TestPlayer) => call('POST /v1/account/reset-game', {});

test.each<[string, (player: TestPlayer) => Promise<unknown>, (player: TestPlayer) => Promise<unknown>, object | null]>([
  ['a loan', found, borrow, { loan_amount: 5000 }],
  ['a company', giveUp, found, { balance: 100_000 }],
  ['the end of a company', found, giveUp, null],
])("replacing the server's file by an older one doesn't undo %s", async (_, before, since, economy) => {
  const { file, play } = sitDown();
  await play(before);
  const older = readFileSync(file);
  await play(since);
  writeFileSync(file, older);
  const state = await play(({ call }) => call('GET /v1/state/sync', {}));
  expect(state.economy).toEqual(economy && expect.objectContaining(economy));
});

test('a player who returns from a later version of the game keeps the progress made in that version', async () => {
  const { file, play } = sitDown();
  await play((player) => player.foundCompany());
  for (const one of [file, `${file}.copy`]) {
    const db = new Sqlite(one);
    db.exec('ALTER TABLE records ADD COLUMN later TEXT');
    db.close();
  }
  await play(borrow);
  // A damaged file is mended even if it has a column from a later version.
  changeLetter('records', '"loan_amount":5', '9')(file);
  expect((await play(borrow)).economy).toMatchObject({ loan_amount: 10_000 });
});

/** Makes the file look as if an earlier version had written it. */
const dropChecksums = (file: string): void => {
  const db = new Sqlite(file);
  const triggers = db.prepare<[], string>("SELECT name FROM sqlite_schema WHERE type = 'trigger'").pluck().all();
  for (const name of triggers) db.exec(`DROP TRIGGER ${name}`);
  for (const table of ['accounts', 'records', 'shelves', 'answers', 'books', 'cloud_saves'])
    db.exec(`ALTER TABLE ${table} DROP COLUMN checksum`);
  db.close();
};

test('a server file without checksums can still be opened, and gets checksums', async () => {
  const { file, play } = sitDown();
  await play((player) => player.foundCompany());
  for (const one of [file, `${file}.copy`]) dropChecksums(one);
  await play(borrow);
  changeLetter('records', '"loan_amount":5', '9')(file);
  expect((await play(borrow)).economy).toMatchObject({ balance: 110_000, loan_amount: 10_000 });
});

test.each(['"loan_amount":', '"loan_amoun'])(
  "a damaged row without a checksum is restored from the copy of the server's file (damaged text: %s)",
  async (text) => {
    const { file, play } = sitDown();
    await play((player) => player.foundCompany());
    for (const one of [file, `${file}.copy`]) dropChecksums(one);
    changeLetter('records', text)(file);
    expect((await play(borrow)).economy).toMatchObject({ loan_amount: 5000 });
  },
);

test('a new company survives even if the server is killed soon afterwards and its file is lost', async () => {
  vi.spyOn(console, 'warn').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'founded-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const running = await startTestGameServer({ folder });
  const pilots = ['first', 'second'];
  for (const pilot of pilots) await createTestPlayer(running, pilot).foundCompany();
  const left = path.join(folder, 'left');
  mkdirSync(left);
  copyFileSync(path.join(folder, 'server.db.copy'), path.join(left, 'server.db.copy'));
  const next = await startTestGameServer({ folder: left });
  for (const pilot of pilots) {
    const { economy } = await createTestPlayer(next, pilot).call('GET /v1/state/sync', {});
    expect(economy, pilot).toMatchObject({ balance: 100_000 });
  }
});

test.each([
  ["can't be opened for a moment doesn't count as damaged", 'SQLITE_CANTOPEN', 'later'],
  // SQLite can read the file, but not lock it.
  ['belongs to another user of the computer is replaced', 'SQLITE_IOERR_LOCK', undefined],
])('a file that %s', (_, code, table) => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'held-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'server.db');
  const open = vi.fn((place: string) => openDatabase(place, { survivesPowerCut: false, isAlone: false }));
  openOrRepairDatabase(file, open).db.exec('CREATE TABLE later (a)').close();
  open.mockImplementationOnce(() => {
    throw Object.assign(new Error('held'), { code });
  });
  const { db, isCopy } = openOrRepairDatabase(file, open);
  onTestFinished(() => void db.close());
  expect([isCopy, db.prepare("SELECT name FROM sqlite_schema WHERE name = 'later'").pluck().get()]).toEqual([false, table]);
});

test('mending a large server file finds a new row between two damaged pages, and prepares no SQL statement for each row', () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'long-career-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'server.db');
  const open = (place: string) => openDatabase(place, { survivesPowerCut: false, isAlone: false });
  const { db: career, keepCopy } = openOrRepairDatabase(file, open);
  const insert = career.prepare("INSERT INTO shelves VALUES (0, 'offers', ?, '{}', NULL)");
  career.transaction(() => {
    for (let id = 1000; id > 0; id -= 1) insert.run(`${id}`);
  })();
  keepCopy();
  insert.run('500 new');
  career.close();
  const content = readFileSync(file);
  for (const id of [250, 750]) {
    const row = content.indexOf(`offers${id}{}`);
    content.fill(0, row - (row % 4096), row);
  }
  writeFileSync(file, content);
  const prepare = vi.spyOn(Sqlite.prototype, 'prepare');
  const { db } = openOrRepairDatabase(file, open);
  onTestFinished(() => void db.close());
  expect(prepare.mock.calls.length).toBeLessThan(500);
  expect(db.prepare('SELECT COUNT(*) FROM shelves').pluck().get()).toBe(1001);
});
