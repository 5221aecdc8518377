import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startSandbox } from '../sandbox.ts';
import { createTestPlayer, type TestPlayer } from '../testPlayer.ts';
import { startTestSandbox } from '../testSandbox.ts';
import { openWithCopy } from './keptCopy.ts';

/** Of the table that begins on this page: the file is small enough for that. */
const overwritePage = (table: string) => (file: string) => {
  const db = new Sqlite(file);
  db.pragma('journal_mode = DELETE');
  const page = db.prepare('SELECT rootpage FROM sqlite_schema WHERE name = ?').pluck().get(table);
  db.close();
  const content = readFileSync(file);
  writeFileSync(file, content.fill(0, (Number(page) - 1) * 4096, Number(page) * 4096));
};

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
  ['damaged where the companies are', overwritePage('records')],
  ['damaged where nobody misses it', overwritePage('answers')],
])('a career whose file was %s goes on', async (_, damage) => {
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
  const borrow = ({ call }: TestPlayer) => call('POST /v1/economy/loan/borrow', { amount: 5000 });
  await play(async (player) => {
    await player.foundCompany();
    await borrow(player);
  });
  await play(borrow);
  damage(path.join(folder, 'server.db'));
  const { economy } = await play(({ call }) => call('GET /v1/state/sync', {}));
  expect(economy).toMatchObject({ balance: 110_000, loan_amount: 10_000 });
  await play(borrow);
});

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
  const open = vi.fn((place: string) => new Sqlite(place));
  openWithCopy(file, open).db.exec('CREATE TABLE later (a)').close();
  open.mockImplementationOnce(() => {
    throw Object.assign(new Error('held'), { code: 'SQLITE_CANTOPEN' });
  });
  const { db, isCopy } = openWithCopy(file, open);
  onTestFinished(() => void db.close());
  expect([isCopy, db.prepare('SELECT name FROM sqlite_schema').pluck().all()]).toEqual([false, ['later']]);
});
