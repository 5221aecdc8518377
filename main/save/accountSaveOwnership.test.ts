import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createAccountSaveOwnership, createLastReconciledAccountTracker, type SignedInAccount } from './accountSaveOwnership.ts';
import { SAVE_NAMES } from './saveFiles.ts';

let userData: string;
let account: SignedInAccount | null;
beforeEach(() => {
  userData = mkdtempSync(path.join(tmpdir(), 'owner-'));
  account = { google_sub: 'g7', account_id: 7 };
});
afterEach(() => rmSync(userData, { recursive: true }));

const ownerFile = () => path.join(userData, 'account_owner.json');
const ownership = () => createAccountSaveOwnership(userData, () => account);

test('the save belongs to the account that the owner file names', () => {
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

test('the owner of the save can be stored even if a folder has the name of the owner file', () => {
  mkdirSync(path.join(ownerFile(), 'something'), { recursive: true });
  expect(ownership().loadAccountOwner()).toBeNull();
  ownership().saveAccountOwner();
  expect(ownership().ownsCanonicalSave()).toBe(true);
});

test.each(['', 'null', '[7]', '{"account_id":"7"}', '{"account_id":0}', '{"account_id":-7}', '{"account_id":7.5}'])(
  'an owner file without a valid account id names no owner (content: %j)',
  (content) => {
    writeFileSync(ownerFile(), content);
    expect(ownership().loadAccountOwnerSnapshot()).toBeNull();
  },
);

test.each([null, { google_sub: 'g7' }, { google_sub: 'g7', account_id: 0 }])(
  'a player without a valid account id owns no save (stored sign-in: %o)',
  (signedIn) => {
    account = signedIn;
    expect(ownership().currentAccountScope()).toBeNull();
    expect(ownership().ownsCanonicalSave()).toBe(false);
    expect(() => ownership().saveAccountOwner()).toThrow('ACCOUNT_ID_UNCONFIRMED');
  },
);

const openSave = () => {
  const [game, log] = [new Sqlite(':memory:'), new Sqlite(':memory:')];
  return { getGameStateDb: () => game, getFlightLogDb: () => log };
};
/** Writes this account into the save as its owner, as a sign-in does. */
const claim = (save: ReturnType<typeof openSave>, account_id: number) => {
  account = { google_sub: `g${account_id}`, account_id };
  const { current } = createRequestContext(ownership().currentAccountScope);
  createLastReconciledAccountTracker(save, { current }).accountSaveResult(false, false, {}, false);
};

test.each<[string, number]>([
  ['', 7],
  // The save was copied here from another computer, on which account 7 played.
  ['{"account_id":3}', 7],
  // An empty object marks a save that is just being replaced by another one.
  ['{}', 0],
])(
  'if the owner file is empty or wrong, the owner that the save itself names is used, unless the save was being replaced (owner file: %j)',
  (content, owner) => {
    const save = openSave();
    claim(save, 7);
    writeFileSync(ownerFile(), content);
    expect(ownership().believeSave(save)).toEqual([]);
    expect(ownership().loadAccountOwner()).toBe(owner ? `account:${owner}` : null);
  },
);

test.each(SAVE_NAMES)(
  "a database that is left over from another player doesn't change who owns the save (database: %s)",
  (name) => {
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
  },
);

test("a player's account id is read from the owner file only if the save belongs to that player", () => {
  claim(openSave(), 7);
  ownership().saveAccountOwner();
  expect(['g7', 'g8'].map(ownership().findOwnersId)).toEqual([7, undefined]);
});

test("if the owner's id inside the save is damaged, the owner file still decides who owns the save", () => {
  const save = openSave();
  claim(save, 7);
  ownership().saveAccountOwner();
  save.getGameStateDb().exec("UPDATE game_progress SET value = replace(value, 'account:7', 'account:8')");
  expect(ownership().believeSave(save)).toEqual([]);
  save.getFlightLogDb().exec('PRAGMA user_version = 8');
  expect(ownership().believeSave(save)).toEqual([]);
  expect(ownership().loadAccountOwner()).toBe('account:7');
});

test('the owner of a save from an earlier version is found, although its flight log names no owner', () => {
  const save = openSave();
  claim(save, 7);
  save.getGameStateDb().exec("UPDATE game_progress SET value = 'account:7'");
  save.getFlightLogDb().exec('PRAGMA user_version = 0; PRAGMA application_id = 0');
  writeFileSync(ownerFile(), '{"account_id":3}');
  expect(ownership().believeSave(save)).toEqual([]);
  expect(ownership().loadAccountOwner()).toBe('account:7');
});

test('the save counts as reconciled with the server until the account changes or the save is replaced', () => {
  const requestContext = createRequestContext(ownership().currentAccountScope);
  const reconciliation = createLastReconciledAccountTracker(openSave(), requestContext);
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
