import { mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startSandbox } from '../sandbox.ts';
import { createTestPlayer, type TestPlayer } from '../testPlayer.ts';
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
])('a career whose file was %s goes on', async (what, damage) => {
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
  // At the worst as it was at the last start.
  const left = what.includes('nobody misses') ? 10_000 : 5000;
  expect(economy).toMatchObject({ balance: 100_000 + left, loan_amount: left });
  await play(borrow);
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
