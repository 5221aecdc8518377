import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useAccountGate } from '../signIn/useAccountGate.ts';
import { flyNow } from './enterGame.ts';
import { findNameError } from './names.ts';
import { showTitle, useTitle } from './useTitle.ts';

const refusal = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };
const refusedForGood = { ok: false, status: 409, code: 'ALREADY_PLAYING', retryable: false };
const lostGame = { ok: false, status: 0, code: 'GAME_NOT_INITIALIZED', retryable: true };

let flags: Map<string, string>;
beforeEach(() => {
  flags = new Map();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => flags.get(key) ?? null,
    setItem: (key: string, value: string) => flags.set(key, value),
    removeItem: (key: string) => flags.delete(key),
  });
  useAccountGate.setState({ state: 'ready' });
  showTitle(useTitle.getInitialState());
});
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['finished, and entered', { ok: true }, 0, ['wl_new_game'], undefined],
  ['kept while the server is away', refusal, 0, [], 'error'],
  ['given up when the server refuses it for good', refusedForGood, 1, [], 'error'],
  ['dropped when neither save nor server know of it', lostGame, 1, [], 'no-save'],
])('a new game whose answer never came is %s', async (_rule, answer, resets, expectedFlags, dialog) => {
  const resetLocal = vi.fn(async () => ({ ok: true }));
  vi.stubGlobal('window', {
    v1API: {
      pendingRequests: async () => [{ endpoint: '/v1/account/new-game' }],
      accountNewGame: async () => answer,
      checkExistingServerSave: async () => ({ found: false }),
    },
    saveAPI: { resetLocal, getSummary: async () => ({ isEmpty: true }) },
    appAPI: { reload: async () => undefined },
  });
  await flyNow();
  expect(resetLocal).toHaveBeenCalledTimes(resets);
  expect([...flags.keys()]).toEqual(expectedFlags);
  expect(useTitle.getState().dialog?.kind).toBe(dialog);
});

test.each([
  ['', '', 'ss_err_airline_empty'],
  ['a'.repeat(26), '', 'ss_err_airline_long'],
  ['a'.repeat(25), '', 'ss_err_pilot_empty'],
  ['a', 'b'.repeat(26), 'ss_err_pilot_long'],
  ['a', 'b'.repeat(25), null],
])('company "%s" and captain "%s": %s', (company, player, error) => expect(findNameError(company, player)).toBe(error));
