import {
  chmodSync,
  copyFileSync,
  mkdirSync,
  mkdtempSync,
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
import { startSandbox } from '../sandbox.ts';
import { createTestPlayer, type TestPlayer } from '../testPlayer.ts';
import { startTestSandbox } from '../testSandbox.ts';
import { openDatabase } from './database.ts';
import { openWithCopy } from './keptCopy.ts';

/** Changes the page on which this table or index begins, or the page of the schema. The test's file is small enough for that. */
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

/** The last one of the text. */
const changeLetter =
  (name: string, text: string, to = '*') =>
  (file: string) =>
    changePage(file, name, (page) => page.write(to, page.indexOf(text) + text.length - 1));

/** On one computer, each time with a server that has just started. */
const sitDown = () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  vi.spyOn(console, 'warn').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'kept-copy-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const play = async <Answer>(work: (player: TestPlayer) => Promise<Answer>): Promise<Answer> => {
    const sandbox = await startSandbox({ folder, survivesPowerCut: false, saveSecret: 'secret' });
    const answer = await work(createTestPlayer(sandbox));
    await sandbox.close();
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
    'copied back read-only, with its copy',
    (file) => {
      for (const one of [file, `${file}.copy`]) chmodSync(one, 0o400);
    },
  ],
  ['damaged where the companies are', overwritePage('records')],
  ['changed in a letter, so that nobody can read it', changeLetter('records', '"loan_amount":')],
  ['changed in a digit', changeLetter('records', '"loan_amount":5', '9')],
  ['damaged where nobody misses it', overwritePage('answers')],
  ['changed in how a table is read', changeLetter('schema', 'place INTEGER', 'X')],
  ['changed in what follows each change', changeLetter('schema', 'UPDATE accounts', 'X')],
])('a career whose file was %s goes on', async (_, damage) => {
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
});

test('a server that is killed at the last step of mending has it mended at the next start', async () => {
  const { file, play } = sitDown();
  await play((player) => player.foundCompany());
  const copy = readFileSync(`${file}.copy`);
  await play(borrow);
  writeFileSync(`${file}.copy`, copy);
  renameSync(file, `${file}.mended`);
  expect((await play(borrow)).economy).toMatchObject({ loan_amount: 10_000 });
});

test('a damaged index doubles no aircraft', async () => {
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
])('an older file in the place of the newest one does not undo %s', async (_, before, since, economy) => {
  const { file, play } = sitDown();
  await play(before);
  const older = readFileSync(file);
  await play(since);
  writeFileSync(file, older);
  const state = await play(({ call }) => call('GET /v1/state/sync', {}));
  expect(state.economy).toEqual(economy && expect.objectContaining(economy));
});

test('whoever returns from a later version keeps what that has written', async () => {
  const { file, play } = sitDown();
  await play((player) => player.foundCompany());
  for (const one of [file, `${file}.copy`]) {
    const db = new Sqlite(one);
    db.exec('ALTER TABLE records ADD COLUMN later TEXT');
    db.close();
  }
  await play(borrow);
  // Damage in such a file is mended, too.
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

test('a file without checksums opens as before, and has them from then on', async () => {
  const { file, play } = sitDown();
  await play((player) => player.foundCompany());
  for (const one of [file, `${file}.copy`]) dropChecksums(one);
  await play(borrow);
  changeLetter('records', '"loan_amount":5', '9')(file);
  expect((await play(borrow)).economy).toMatchObject({ balance: 110_000, loan_amount: 10_000 });
});

test.each(['"loan_amount":', '"loan_amoun'])(
  'a row that lost the last letter of %s before there were checksums comes from the copy',
  async (text) => {
    const { file, play } = sitDown();
    await play((player) => player.foundCompany());
    for (const one of [file, `${file}.copy`]) dropChecksums(one);
    changeLetter('records', text)(file);
    expect((await play(borrow)).economy).toMatchObject({ loan_amount: 5000 });
  },
);

test('whoever founds a company still has it when the server is killed in that session, and its file is lost', async () => {
  vi.spyOn(console, 'warn').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'founded-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const running = await startTestSandbox({ folder });
  const pilots = ['first', 'second'];
  for (const pilot of pilots) await createTestPlayer(running, pilot).foundCompany();
  const left = path.join(folder, 'left');
  mkdirSync(left);
  copyFileSync(path.join(folder, 'server.db.copy'), path.join(left, 'server.db.copy'));
  const next = await startTestSandbox({ folder: left });
  for (const pilot of pilots) {
    const { economy } = await createTestPlayer(next, pilot).call('GET /v1/state/sync', {});
    expect(economy, pilot).toMatchObject({ balance: 100_000 });
  }
});

test('a file that is held back for a moment is not damaged', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'held-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'server.db');
  const open = vi.fn((place: string) => openDatabase(place, { survivesPowerCut: false, isAlone: false }));
  openWithCopy(file, open).db.exec('CREATE TABLE later (a)').close();
  open.mockImplementationOnce(() => {
    throw Object.assign(new Error('held'), { code: 'SQLITE_CANTOPEN' });
  });
  const { db, isCopy } = openWithCopy(file, open);
  onTestFinished(() => void db.close());
  expect([isCopy, db.prepare("SELECT name FROM sqlite_schema WHERE name = 'later'").pluck().get()]).toEqual([false, 'later']);
});

test('nobody waits for a statement to be made for each row of a long career that gets mended', () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'long-career-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'server.db');
  const open = (place: string) => openDatabase(place, { survivesPowerCut: false, isAlone: false });
  const { db: career } = openWithCopy(file, open);
  const insert = career.prepare("INSERT INTO shelves VALUES (0, 'offers', ?, '{}', ?)");
  career.transaction(() => {
    // The last one has a wrong checksum.
    for (let id = 1000; id > 0; id -= 1) insert.run(`${id}`, id === 1 ? 1 : null);
  })();
  career.close();
  const prepare = vi.spyOn(Sqlite.prototype, 'prepare');
  const { db } = openWithCopy(file, open);
  onTestFinished(() => void db.close());
  expect(prepare.mock.calls.length).toBeLessThan(500);
  expect(db.prepare('SELECT COUNT(*) FROM shelves').pluck().get()).toBe(999);
});
