import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useMissionStore } from '../../state/missionStore.ts';
import { castPartialObject } from '../../state/testStoresFilledFromSave.ts';
import { useSignInStatus } from '../signIn/useSignInStatus.ts';
import {
  confirmOverwriteAndReset,
  continueSavedGame,
  handleContinueRecovery,
  resumeTitleActionAfterReload,
  startNewGame,
} from './enterGame.ts';
import { findNameError } from './registerPlayerAndCompanyNames.ts';
import { setTitleScreenState, useTitleScreenStore } from './useTitleScreenStore.ts';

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
  useSignInStatus.setState({ state: 'ready' });
  setTitleScreenState(useTitleScreenStore.getInitialState());
});
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['entered if the server accepts it', { ok: true }, none, 0, ['wl_new_game'], undefined],
  ["kept if the server can't be reached", refusal, none, 0, [], 'error'],
  ['given up if the server refuses it for good', refusedForGood, none, 1, [], 'error'],
  // Nothing is lost by giving up the new game, even if the server has already founded its company: "New Game" then offers to
  // continue with that company.
  ['given up if the save no longer contains it', lostGame, none, 1, [], 'no-save'],
  ["kept if the save can't be read", lostGame, unreadable, 0, [], 'error'],
])(
  'after an unanswered request for a new game is sent again, the new game is %s',
  async (_rule, answer, save, resets, expectedFlags, dialog) => {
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
    useMissionStore.setState({ activeMission: castPartialObject({ id: 'of the company in the save' }) });
    await continueSavedGame();
    expect(resetLocal).toHaveBeenCalledTimes(resets);
    expect(useMissionStore.getState().activeMission === null).toBe(resets > 0);
    expect([...flags.keys()]).toEqual(expectedFlags);
    expect(useTitleScreenStore.getState().dialog?.kind).toBe(dialog);
  },
);

test.each([
  ['continues after an unanswered request for a new game', continueSavedGame],
  ['deletes the old company', confirmOverwriteAndReset],
  ['returns to a company that only the server has', handleContinueRecovery],
])('a player who %s while the disk is full reads that it is full', async (_, choose) => {
  const fail = async () => {
    throw new Error('ENOSPC: no space left on device, write');
  };
  vi.stubGlobal('window', {
    v1API: { pendingRequests: async () => [{ endpoint: '/v1/account/new-game' }], accountNewGame: fail, accountResetGame: fail },
    cloudSaveAPI: { checkStatus: async () => ({ exists: true }), restore: async () => ({ success: false, isDiskFull: true }) },
  });
  await choose();
  expect(useTitleScreenStore.getState()).toMatchObject({ isBusy: false, isLeaving: false, error: 'ans_disk_full' });
});

test('after the old company is deleted, the page is reloaded before the player names the new company', async () => {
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
  setTitleScreenState(useTitleScreenStore.getInitialState());
  resumeTitleActionAfterReload();
  await vi.waitFor(() => expect(useTitleScreenStore.getState().phase).toBe('name'));
});

test('if an update screen interrupts the sign-in for a new game, the sign-in goes on afterwards', async () => {
  useSignInStatus.setState({ state: 'need-login' });
  vi.stubGlobal('window', { authAPI: { getStatus: async () => ({ loggedIn: false }) } });
  void startNewGame();
  // The title screen calls this when it opens again, after the player has put the update off.
  resumeTitleActionAfterReload();
  await vi.waitFor(() => expect(useSignInStatus.getState()).toMatchObject({ state: 'need-login', isAsked: true }));
  expect([...flags.values()]).toEqual(['new-game']);
});

test.each([continueSavedGame, startNewGame])(
  "a save that can't be read is neither treated as empty nor replaced",
  async (choose) => {
    vi.stubGlobal('window', {
      v1API: { pendingRequests: async () => [], checkExistingServerSave: async () => ({ found: false }) },
      saveAPI: { getSummary: async () => unreadable },
    });
    await choose();
    expect(useTitleScreenStore.getState()).toMatchObject({
      phase: 'menu',
      dialog: { kind: 'error' },
      error: 'ss_save_unreadable',
    });
  },
);

test.each([
  ['', '', 'ss_err_airline_empty'],
  ['a'.repeat(26), '', 'ss_err_airline_long'],
  ['a'.repeat(25), '', 'ss_err_pilot_empty'],
  ['a', 'b'.repeat(26), 'ss_err_pilot_long'],
  ['a', 'b'.repeat(25), null],
])('the company name "%s" and the captain name "%s" cause the error %s', (company, player, error) =>
  expect(findNameError(company, player)).toBe(error),
);
