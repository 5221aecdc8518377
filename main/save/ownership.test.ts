import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createRequestContext } from '../requestContext.ts';
import { createAccountReconciliation, createSaveOwnership, type SignedInAccount } from './ownership.ts';
import { SAVE_NAMES } from './saveFiles.ts';

let userData: string;
let account: SignedInAccount | null;
beforeEach(() => {
  userData = mkdtempSync(path.join(tmpdir(), 'owner-'));
  account = { google_sub: 'g7', account_id: 7 };
});
afterEach(() => rmSync(userData, { recursive: true }));

const ownerFile = () => path.join(userData, 'account_owner.json');
const ownership = () => createSaveOwnership(userData, () => account);

test('the save belongs to the account that was written down last', () => {
  expect(ownership().ownsCanonicalSave()).toBe(false);
  ownership().saveAccountOwner();
  expect(readFileSync(ownerFile(), 'utf8')).toBe('{"account_id":7,"google_sub":"g7"}');
  expect(ownership().ownsCanonicalSave()).toBe(true);
  account = { google_sub: 'g8', account_id: 8 };
  expect(ownership().ownsCanonicalSave()).toBe(false);
  account = null;
  expect(ownership().ownsCanonicalSave()).toBe(false);
  expect(ownership().loadAccountOwnerSnapshot()).toEqual({ accountId: 'account:7' });
});

test('a folder in the place of the owner file makes room for it', () => {
  mkdirSync(path.join(ownerFile(), 'something'), { recursive: true });
  expect(ownership().loadAccountOwner()).toBeNull();
  ownership().saveAccountOwner();
  expect(ownership().ownsCanonicalSave()).toBe(true);
});

test.each(['', 'null', '[7]', '{"account_id":"7"}', '{"account_id":0}', '{"account_id":-7}', '{"account_id":7.5}'])(
  'an owner file that holds %j names nobody',
  (content) => {
    writeFileSync(ownerFile(), content);
    expect(ownership().loadAccountOwnerSnapshot()).toBeNull();
  },
);

test.each([null, { google_sub: 'g7' }, { google_sub: 'g7', account_id: 0 }])('%o owns nothing', (signedIn) => {
  account = signedIn;
  expect(ownership().currentAccountScope()).toBeNull();
  expect(ownership().ownsCanonicalSave()).toBe(false);
  expect(() => ownership().saveAccountOwner()).toThrow('ACCOUNT_ID_UNCONFIRMED');
});

const openSave = () => {
  const [game, log] = [new Sqlite(':memory:'), new Sqlite(':memory:')];
  return { getGameStateDb: () => game, getFlightLogDb: () => log };
};
/** As the save says after this account has signed in. */
const claim = (save: ReturnType<typeof openSave>, account_id: number) => {
  account = { google_sub: `g${account_id}`, account_id };
  const { current } = createRequestContext(ownership().currentAccountScope);
  createAccountReconciliation(save, { current }).accountSaveResult(false, false, {}, false);
};

test.each<[string, number]>([
  ['', 7],
  // The whole save comes from another computer.
  ['{"account_id":3}', 7],
  // Another save was about to take its place.
  ['{}', 0],
])('the save itself says whose it is when the owner file holds %j', (content, owner) => {
  const save = openSave();
  claim(save, 7);
  writeFileSync(ownerFile(), content);
  expect(ownership().believeSave(save)).toEqual([]);
  expect(ownership().loadAccountOwner()).toBe(owner ? `account:${owner}` : null);
});

test.each(SAVE_NAMES)('an older %s, from when somebody else played, changes no owner, and is told', (name) => {
  const [save, older] = [openSave(), openSave()];
  claim(older, 3);
  claim(save, 7);
  ownership().saveAccountOwner();
  const mixed =
    name === 'game_state.db'
      ? { ...save, getGameStateDb: older.getGameStateDb }
      : { ...save, getFlightLogDb: older.getFlightLogDb };
  expect(ownership().believeSave(mixed)).toEqual([name]);
  expect(ownership().loadAccountOwner()).toBe('account:7');
});

test('the number of the account that owns the save is told to nobody else', () => {
  claim(openSave(), 7);
  ownership().saveAccountOwner();
  expect(['g7', 'g8'].map(ownership().findOwnersId)).toEqual([7, undefined]);
});

test('a wrong letter in what the save says names nobody else', () => {
  const save = openSave();
  claim(save, 7);
  ownership().saveAccountOwner();
  save.getGameStateDb().exec("UPDATE game_progress SET value = replace(value, 'account:7', 'account:8')");
  expect(ownership().believeSave(save)).toEqual([]);
  save.getFlightLogDb().exec('PRAGMA user_version = 8');
  expect(ownership().believeSave(save)).toEqual([]);
  expect(ownership().loadAccountOwner()).toBe('account:7');
});

test('a save of an earlier version, whose log says nothing, is believed', () => {
  const save = openSave();
  claim(save, 7);
  save.getGameStateDb().exec("UPDATE game_progress SET value = 'account:7'");
  save.getFlightLogDb().exec('PRAGMA user_version = 0; PRAGMA application_id = 0');
  writeFileSync(ownerFile(), '{"account_id":3}');
  expect(ownership().believeSave(save)).toEqual([]);
  expect(ownership().loadAccountOwner()).toBe('account:7');
});

test('a reconciliation counts until the request context moves on', () => {
  const requestContext = createRequestContext(ownership().currentAccountScope);
  const reconciliation = createAccountReconciliation(openSave(), requestContext);
  expect(reconciliation.reconciledAccountContext()).toBeNull();

  const result = reconciliation.accountSaveResult(false, false, { wl_maint_3: '{}', wl_settings: '{}' }, true);
  expect(result).toEqual({
    switched: false,
    restored: false,
    progress: { wl_maint_3: '{}' },
    progressEpoch: '{"accountId":"account:7","generation":0}',
  });
  const isCurrent = () =>
    requestContext.isCurrent(reconciliation.reconciledAccountContext() ?? { accountId: null, generation: -1 });
  expect(isCurrent()).toBe(true);
  requestContext.invalidate();
  expect(isCurrent()).toBe(false);
});
