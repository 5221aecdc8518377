/*
 * Checks what happens to saves in the old slot folders when the program starts, using real files
 * in a temporary user folder. `playAndCrash` and `seal` build a save in one of the two states it
 * can be left in. `start` then plays through a whole run and reports the outcome of the move, the
 * company found and the old names that remain. Calling it twice shows that the move isn't
 * repeated.
 */
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

let save: TemporarySave;
const at = (...names: string[]): string => path.join(save.userData, ...names);

beforeEach(() => {
  save = createTemporarySave();
});
afterEach(() => save.remove());

/** Leaves a save as a killed program does: the company is only in the `-wal` file. */
const playAndCrash = (folder: string, company: string): void => {
  mkdirSync(at(folder), { recursive: true });
  const dbPath = at(folder, 'game_state.db');
  copyFileSync(save.getMasterDbPath('game_state.db'), dbPath);
  const db = new Sqlite(dbPath);
  // In WAL mode the insert below goes to the `-wal` file first.
  db.pragma('journal_mode = WAL');
  db.prepare('INSERT INTO user_status (id, company_name) VALUES (1, ?)').run(company);
  // The copies must be made while the database is open, because closing the last connection writes
  // the `-wal` file back and deletes it. They are put in place after the close.
  for (const ending of ['', '-wal']) copyFileSync(dbPath + ending, at(`copy${ending}`));
  db.close();
  for (const ending of ['', '-wal']) renameSync(at(`copy${ending}`), dbPath + ending);
};

const seal = (folder: string): void => {
  const dbPath = at(folder, 'game_state.db');
  const db = new Sqlite(dbPath);
  // Only the main file is encrypted, so the changes in the `-wal` file have to be brought into it
  // first.
  db.pragma('wal_checkpoint(TRUNCATE)');
  db.close();
  save.cipher.encryptFile(dbPath, at(folder, 'game_state.wldb'));
  rmSync(dbPath);
};

const start = () => {
  const run = save.start();
  // The move comes before the game database is opened, so that the company is read from the moved
  // save.
  const move = run.migrateLegacySlot1IfNeeded();
  // `pluck` returns the bare column value; without a row the result is `undefined`, as in a fresh
  // installation.
  const company = run.getGameStateDb().prepare('SELECT company_name FROM user_status').pluck().get();
  run.finalizeAllSaves();
  return { move, company, slots: readdirSync(save.userData).filter((name) => /^slot|^wl_slot/.test(name)) };
};

test.each([
  ['a crash left behind', () => undefined],
  ['was sealed', () => seal('slot1')],
])('an old save is moved to the new save folder once, with its newest changes (a save that %s)', (_name, prepare) => {
  playAndCrash('slot1', 'mine');
  prepare();
  // The second slot and the pointer file hold no game, but they have to disappear along with the
  // first slot.
  mkdirSync(at('slot2'));
  writeFileSync(at('wl_slot.json'), '{}');
  expect(start()).toEqual({ move: 'migrated', company: 'mine', slots: [] });
  expect(start()).toEqual({ move: 'alreadyCanonical', company: 'mine', slots: [] });
});

test('if there is no old save to move, the program starts as a fresh installation', () => {
  expect(start()).toEqual({ move: 'freshInstall', company: undefined, slots: [] });
});

test("while the old save can't be read, the program creates no empty game in its place", () => {
  playAndCrash('slot1', 'mine');
  const good = readFileSync(at('slot1', 'game_state.db'));
  // A folder takes the database's name here, so the program can't copy the database.
  rmSync(at('slot1', 'game_state.db'));
  mkdirSync(at('slot1', 'game_state.db'));
  expect(start).toThrow(expect.objectContaining({ file: at('slot1', 'game_state.db') }));
  // An empty game left here could be preferred to the old save at the next start.
  expect(existsSync(save.saveDir)).toBe(false);

  rmSync(at('slot1', 'game_state.db'), { recursive: true });
  // These bytes lack the company, which is still in the `-wal` file beside them. Finding `mine`
  // proves that the failed attempt left that file alone.
  writeFileSync(at('slot1', 'game_state.db'), good);
  expect(start()).toEqual({ move: 'migrated', company: 'mine', slots: [] });
});

test('old saves are kept as long as the new save folder holds no game', () => {
  playAndCrash('slot1', 'old');
  mkdirSync(save.saveDir);
  // The new folder gets only a flight log. Without a `game_state` file it can't be told whether a
  // game was played, so nothing is deleted.
  save.cipher.encryptFile(save.getMasterDbPath('flight_log.db'), path.join(save.saveDir, 'flight_log.wldb'));
  expect(save.start().migrateLegacySlot1IfNeeded()).toBe('alreadyCanonical');
  expect(existsSync(at('slot1', 'game_state.db'))).toBe(true);
});

test('a newer game in the new save folder is preferred to an old save', () => {
  playAndCrash('save', 'new');
  playAndCrash('slot1', 'old');
  // The new save has a company, so it counts as played and the old slot is removed.
  expect(start()).toEqual({ move: 'alreadyCanonical', company: 'new', slots: [] });
});

test("folders of the player's own stay, even if they have the names of old saves", () => {
  // Neither folder contains a save database, so nothing marks them as old slots.
  for (const slot of ['slot1', 'slot2']) {
    mkdirSync(at(slot));
    writeFileSync(at(slot, 'other game.sav'), '');
  }
  playAndCrash('save', 'new');
  expect(start()).toEqual({ move: 'alreadyCanonical', company: 'new', slots: ['slot1', 'slot2'] });
});
