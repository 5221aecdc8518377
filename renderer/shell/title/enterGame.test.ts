import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useMissionStore } from '../../state/missionStore.ts';
import { partly } from '../../state/testPage.ts';
import { useAccountGate } from '../signIn/useAccountGate.ts';
import { confirmOverwriteAndReset, flyNow, resumeWish, startNewGame } from './enterGame.ts';
import { findNameError } from './names.ts';
import { showTitle, useTitle } from './useTitle.ts';

const refusal = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };
const refusedForGood = { ok: false, status: 409, code: 'ALREADY_PLAYING', retryable: false };
const lostGame = { ok: false, status: 0, code: 'GAME_NOT_INITIALIZED', retryable: true };
const none = { isEmpty: true };
const unreadable = { isEmpty: true, isUnreadable: true };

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
  ['finished, and entered', { ok: true }, none, 0, ['wl_new_game'], undefined],
  ['kept while the server is away', refusal, none, 0, [], 'error'],
  ['given up when the server refuses it for good', refusedForGood, none, 1, [], 'error'],
  // Also when the server has the game: New Game then finds it there.
  ['dropped when the save has lost it', lostGame, none, 1, [], 'no-save'],
  ['kept, with the save, when that cannot be read', lostGame, unreadable, 0, [], 'error'],
])('a new game whose answer never came is %s', async (_rule, answer, save, resets, expectedFlags, dialog) => {
  const resetLocal = vi.fn(async () => ({ ok: true }));
  vi.stubGlobal('window', {
    v1API: {
      pendingRequests: async () => [{ endpoint: '/v1/account/new-game' }],
      accountNewGame: async () => answer,
      checkExistingServerSave: async () => ({ found: true }),
    },
    saveAPI: { resetLocal, getSummary: async () => save },
    appAPI: { reload: async () => undefined },
  });
  useMissionStore.setState({ activeMission: partly({ id: 'of the company in the save' }) });
  await flyNow();
  expect(resetLocal).toHaveBeenCalledTimes(resets);
  expect(useMissionStore.getState().activeMission === null).toBe(resets > 0);
  expect([...flags.keys()]).toEqual(expectedFlags);
  expect(useTitle.getState().dialog?.kind).toBe(dialog);
});

test('who has deleted his company names the next one on a new page, which knows nothing of the old one', async () => {
  const done: string[] = [];
  const note = (step: string, answer: object) => async () => {
    done.push(step);
    return answer;
  };
  vi.stubGlobal('window', {
    v1API: { accountResetGame: note('server', { ok: true }) },
    saveAPI: { resetLocal: note('save', { ok: true }) },
    appAPI: { reload: note('reload', {}) },
  });
  await confirmOverwriteAndReset();
  expect(done).toEqual(['server', 'save', 'reload']);
  showTitle(useTitle.getInitialState());
  resumeWish();
  await vi.waitFor(() => expect(useTitle.getState().phase).toBe('name'));
});

test('a new game that an update has interrupted goes on after the sign-in, also when the page has to load again', async () => {
  useAccountGate.setState({ state: 'need-login' });
  vi.stubGlobal('window', { authAPI: { getStatus: async () => ({ loggedIn: false }) } });
  void startNewGame();
  // The update screen took the title's place, and the player has put the update off.
  resumeWish();
  await vi.waitFor(() => expect(useAccountGate.getState()).toMatchObject({ state: 'need-login', isAsked: true }));
  expect([...flags.values()]).toEqual(['new-game']);
});

test.each([flyNow, startNewGame])('a save that cannot be read is neither taken for none nor replaced', async (choose) => {
  vi.stubGlobal('window', {
    v1API: { pendingRequests: async () => [], checkExistingServerSave: async () => ({ found: false }) },
    saveAPI: { getSummary: async () => unreadable },
  });
  await choose();
  expect(useTitle.getState()).toMatchObject({ phase: 'menu', dialog: { kind: 'error' }, error: 'ss_save_unreadable' });
});

test.each([
  ['', '', 'ss_err_airline_empty'],
  ['a'.repeat(26), '', 'ss_err_airline_long'],
  ['a'.repeat(25), '', 'ss_err_pilot_empty'],
  ['a', 'b'.repeat(26), 'ss_err_pilot_long'],
  ['a', 'b'.repeat(25), null],
])('company "%s" and captain "%s": %s', (company, player, error) => expect(findNameError(company, player)).toBe(error));
