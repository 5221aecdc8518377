/**
 * Plays random games, and shuts down or kills the server. Then damages the server's file or its copy, or replaces it by an older
 * version.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createRandomNumberGenerator } from '../clockAndRandomNumbers.ts';
import { startGameServer } from '../startGameServer.ts';
import { createTestPlayer, type TestPlayer } from '../testPlayer.ts';

/** For a long run: `ROUNDS=500 SEED=3 npm test -- gameServer/store/damagedFiles --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 50);
const { next } = createRandomNumberGenerator(Number(process.env.SEED));
const below = (end: number): number => Math.floor(next() * end);
const oneOf = <Value>(values: readonly Value[]): Value => values[below(values.length)] as Value;

const snapshot = {
  balance: 9000,
  special_currency: 1,
  loan_amount: 0,
  xp: 0,
  level: 3,
  reputation: 20,
  flight_seconds_acc: 0,
  cycle_started_at: '',
  next_settlement_at: '',
  last_settled_at: null,
  server_time: '' as const,
};

const moves: Readonly<Record<string, (player: TestPlayer) => Promise<unknown>>> = {
  borrows: ({ ask }) => ask('POST /v1/economy/loan/borrow', { amount: 1000 }),
  repays: ({ ask }) => ask('POST /v1/economy/loan/repay', { amount: 1000 }),
  travels: ({ ask }) =>
    ask('POST /v1/operations/travel', { from_icao: null, to_icao: oneOf(['RKSS', 'RKPC']), aircraft_instance_id: null }),
  'gives up': ({ ask }) => ask('POST /v1/account/reset-game', {}),
  founds: ({ foundCompany }) => foundCompany().catch(() => 'has one'),
  'brings an old save': ({ ask }) => ask('POST /v1/migration/import-economy', { source: 'LOCAL_SAVE', snapshot }),
};

/** Damages a file: returns its new content, or null to delete it. `older` holds what the file contained on earlier days. */
type Fault = (content: Buffer, older: readonly Buffer[]) => Buffer | null;

const faults: Readonly<Record<string, Fault>> = {
  'changed in a byte': (content) => {
    const changed = Buffer.from(content);
    changed[below(content.length)] = below(256);
    return changed;
  },
  'cut short': (content) => content.subarray(0, below(content.length)),
  missing: () => null,
};

const fromEarlierDay: readonly [string, Fault] = ['from an earlier day', (content, older) => oneOf([content, ...older])];

/** Returns all companies as one string, so that they can be compared. */
const readGames = (file: string): string => {
  const db = new Sqlite(file, { readonly: true });
  const records = db.prepare('SELECT owner, part, id, value FROM records WHERE owner > 0 ORDER BY 1, 2, 3').raw().all();
  db.close();
  return records.join('\n');
};

test("whatever happens to the server's file or its copy, all companies go on from their newest undamaged state", async () => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'newest-games-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'server.db');
  const names = [file, `${file}-wal`, `${file}.copy`];
  const older = new Map<string, Buffer[]>(names.map((name) => [name, []]));
  const story: string[] = [];
  let possible: readonly string[] = [];
  let isCopyDamaged = false;

  for (let round = 0; round < rounds; round += 1) {
    const gameServer = await startGameServer({ folder, survivesPowerCut: false, saveSecret: 'secret' });
    const states = [readGames(file)];
    if (round > 0) expect(possible, story.join('\n')).toContain(states[0]);
    for (let left = below(4); left > 0; left -= 1) {
      const name = oneOf(['ann', 'bob', 'cy']);
      const [what, move] = oneOf(Object.entries(moves));
      story.push(`${name} ${what}`);
      await move(createTestPlayer(gameServer, name));
      states.push(readGames(file));
    }
    const isKilled = next() < 0.5;
    const left = names.map((name) => (isKilled && existsSync(name) ? readFileSync(name) : null));
    await gameServer.close();
    for (const [index, name] of names.entries()) {
      const content = left[index];
      if (content) writeFileSync(name, content);
    }
    story.push(isKilled ? '-- killed' : '-- ended');
    possible = states.slice(-1);
    // A server that was shut down properly has made a new copy, so the copy is no longer damaged.
    isCopyDamaged &&= isKilled;
    const present = names.filter((name) => existsSync(name) && (!isCopyDamaged || name.endsWith('copy')));
    const contents = new Map(present.map((name) => [name, readFileSync(name)]));
    if (next() < 0.8) {
      const name = oneOf(present);
      // The write-ahead log is never replaced by an older one, since no backup brings back the log alone.
      const isOlder = !name.endsWith('-wal') && next() < 0.5;
      const [how, change] = isOlder ? fromEarlierDay : oneOf(Object.entries(faults));
      story.push(`${path.basename(name)} is ${how}`);
      if (name.endsWith('copy')) isCopyDamaged = true;
      // If the server was killed, the changes since the last copy can be lost together with the file.
      else if (isKilled) possible = [...states, readGames(`${file}.copy`)];
      const content = change(readFileSync(name), older.get(name) ?? []);
      if (content) writeFileSync(name, content);
      else rmSync(name);
      // If the file is now an older one, today's write-ahead log must be deleted. Otherwise SQLite would mix the log's newer
      // pages into the file.
      if (isOlder && name === file) rmSync(`${file}-wal`, { force: true });
    }
    for (const [name, content] of contents) older.set(name, [...(older.get(name) ?? []), content].slice(-5));
  }
});
