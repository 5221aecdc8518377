/*
 * Checks which entries the page may write and see, how entries of older versions are imported, and
 * when a write for an earlier account is refused. Most tests call the functions directly on a
 * database in memory, which is made anew before each test and needs `bootstrapGameProgress` first,
 * because that creates the table. The last one sends its writes through a channel of a simulated
 * page instead.
 */
import Sqlite from 'better-sqlite3';
import { beforeEach, expect, test } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import {
  bootstrapGameProgress,
  progressEpoch,
  readGameProgress,
  readValueHiddenFromPage,
  writeGameProgress,
  writeValueHiddenFromPage,
} from './gameProgressValues.ts';

let db = new Sqlite(':memory:');
beforeEach(() => {
  db = new Sqlite(':memory:');
  bootstrapGameProgress(db, null, false);
});

// A key has one letter and up to 127 further characters, so 128 times `a` passes and 129 times
// fails. The line break at the end fails too, because `$` without the `m` flag matches only at the
// very end.
test.each([
  ['wl_maint_3', 'text', true],
  ['a'.repeat(128), 'text', true],
  ['a'.repeat(129), 'text', false],
  ['', 'text', false],
  ['3wl', 'text', false],
  ['_wl', 'text', false],
  ['wl maint', 'text', false],
  ['wl_maint_3\n', 'text', false],
  ['@legacy-import-v1', null, false],
  ['wl_maint_3', 5, false],
  [5, 'text', false],
])('the page can write only valid entries into `game_progress` (key %j, value %j, accepted: %s)', (key, value, isValid) => {
  const write = () => writeGameProgress(db, key, value);
  if (!isValid) expect(write).toThrow('INVALID_GAME_PROGRESS');
  else write();
  expect(readGameProgress(db)).toEqual(isValid ? { [String(key)]: value } : {});
});

test("the page can't read the entries of `game_progress` that belong to the main process", () => {
  writeValueHiddenFromPage(db, '@own', 'text');
  expect(readGameProgress(db)).toEqual({});
  expect(readValueHiddenFromPage(db, '@own')).toBe('text');
});

test("entries that older versions kept in the window's storage are imported into `game_progress` only once, and never replace newer ones", () => {
  const old = new Sqlite(':memory:');
  old.exec(
    "CREATE TABLE game_progress (key TEXT PRIMARY KEY, value TEXT NOT NULL); INSERT INTO game_progress VALUES ('wl_ferry_pending', 'new')",
  );
  // Only `wl_maint_3` is imported: `wl_settings` and `wl_maint_x` aren't among the old keys, 5
  // isn't a string, and `wl_ferry_pending` already has a row, which `INSERT OR IGNORE` keeps.
  const legacy = { wl_maint_3: 'text', wl_settings: 'text', wl_craft_C172: 5, wl_ferry_pending: 'old', wl_maint_x: 'text' };
  const progress = { wl_ferry_pending: 'new', wl_maint_3: 'text' };
  expect(bootstrapGameProgress(old, legacy, true)).toEqual(progress);
  expect(bootstrapGameProgress(old, { wl_maint_4: 'text' }, true)).toEqual(progress);
  // `beforeEach` has already set the import marker in this database, with `adoptLegacy` false, so
  // a later call with true imports nothing.
  expect(bootstrapGameProgress(db, legacy, true)).toEqual({});
});

test("after a change of account, the page can't write entries into `game_progress` that it has read for the earlier account", () => {
  let owns = true;
  let reconciled: ReturnType<typeof page.requestContext.current> | null = null;
  const page = createSaveWithSimulatedPage({ ownsCanonicalSave: () => owns, reconciledAccountContext: () => reconciled });
  const epochNow = () => progressEpoch(page.requestContext.current());
  const write = (epoch: string) => page.sync('gamestate:progress-write-sync', 'wl_maint_3', 'text', epoch);
  const refusal = { ok: false, code: 'GAME_PROGRESS_CONTEXT_CHANGED' };

  expect(write(epochNow())).toEqual(refusal);
  reconciled = page.requestContext.current();
  const epoch = epochNow();
  expect(epoch).toBe('{"accountId":"account:7","generation":0}');
  expect(write(epoch)).toEqual({ ok: true });
  expect(page.sync('gamestate:progress-write-sync', 'no key', null, epoch)).toEqual({ ok: false, code: 'INVALID_GAME_PROGRESS' });

  owns = false;
  expect(write(epoch)).toEqual(refusal);
  owns = true;
  page.requestContext.invalidate();
  expect(write(epoch)).toEqual(refusal);
  expect(write(epochNow())).toEqual(refusal);
  reconciled = page.requestContext.current();
  // The old epoch stays refused even though an account is reconciled again, while the new epoch
  // passes.
  expect(write(epoch)).toEqual(refusal);
  expect(write(epochNow())).toEqual({ ok: true });
});
