/*
 * Covers a name change from the check of the input, through the request that is still open, to the
 * reply that updates the page. The player store is filled from a saved user first, and the last
 * test reads the results from that same store. Its two replies build on each other, so their order
 * matters.
 */
import { expect, test } from 'vitest';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const { usePlayerStore } = await loadPage({
  user: castPartialObject<UserStatusRow>({ company_name: 'Larkspur Air', player_name: 'Mina' }),
});
/**
 * This import has to wait until `loadPage` is done. A static import would be evaluated before it.
 */
const { canChangeName, pendingNameChange, showNewName } = await import('./playerOrCompanyRenaming.ts');

// The minimum length applies to the trimmed name, the maximum to the name as typed: 24 letters and
// two spaces make 26, one too many. The aeroplane takes two UTF-16 units but counts as one
// character, so 25 of them fit. A balance equal to the fee is enough.
test.each([
  ['nickname', 'A', 1e6, false],
  ['company_name', 'A', 1e6, true],
  ['company_name', '  ', 1e6, false],
  ['company_name', '🛩'.repeat(25), 1e6, true],
  ['company_name', '🛩'.repeat(26), 1e6, false],
  ['company_name', `${'A'.repeat(24)}  `, 1e6, false],
  ['company_name', ' Larkspur Air ', 1e6, false],
  ['company_name', 'Skylark', 300_000, true],
  ['company_name', 'Skylark', 299_999, false],
  ['nickname', 'Ada', 100_000, true],
] as const)('changing the %s to "%s" with a balance of $%s is possible: %s', (target, name, balance, isNew) => {
  expect(canChangeName({ target, name }, 'Larkspur Air', balance)).toBe(isNew);
});

/**
 * The unrelated first request proves that the search goes by the endpoint and not by the position.
 */
const sent = (fingerprint: string | null) =>
  [{ endpoint: '/v1/travel' }, { endpoint: '/v1/account/rename', fingerprint }] as unknown as readonly RequestJournalEntry[];

test("a name change that the server hasn't answered yet is found among the open requests", () => {
  const change = { target: 'nickname', name: 'Ada' };
  expect(pendingNameChange(sent(JSON.stringify(change)))).toEqual(change);
  // The slice leaves only the travel request, so there is no name change to read.
  expect(pendingNameChange(sent('').slice(0, 1))).toBeNull();
});

// Unreadable content must not return null, because null means that no name change is open.
test.each([null, '7', '{"target":"hub","name":"A"}', '{"target":"nickname"}'])(
  'a stored name change with the invalid content %s causes an error',
  (fingerprint) => {
    expect(() => pendingNameChange(sent(fingerprint))).toThrow();
  },
);

type Renamed = ServerReplyData<'POST /v1/account/rename'>;
const renamed = (version: number, company_name: string) =>
  castPartialObject<Renamed>({
    account: castPartialObject<Renamed['account']>({ nickname: null, company_name, company_tag: 'ABCD' }),
    economy: castPartialObject<Renamed['economy']>({ balance: 5, version }),
  });

// The reply has no nickname, so the player's name stays Mina. The second reply has version 1,
// which is below the stored 2, so neither its name nor its balance is applied.
test('the page shows the new name and the balance from the server, unless it already has newer data', () => {
  showNewName(renamed(2, 'Skylark'));
  const shown = { companyName: 'Skylark', companyTag: 'ABCD', playerName: 'Mina', balance: 5 };
  expect(usePlayerStore.getState()).toMatchObject(shown);
  showNewName(renamed(1, 'Older'));
  expect(usePlayerStore.getState()).toMatchObject(shown);
});
