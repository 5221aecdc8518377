/** The ways from the title menu into a game: the one on this computer, the one on the server, or a new one. */
import type { V1Failure } from '../../../rules/records/server/result.ts';
import { rememberWish, setEntryFlag, takeWish } from '../../state/entryFlags.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { dataOf } from '../../state/serverAnswers.ts';
import { settle } from '../../state/settle.ts';
import type { TextKey } from '../../texts/texts.ts';
import { ensureAuthenticated } from '../signIn/useAccountGate.ts';
import { closeDialog, showTitle, unnamedCompany, useTitle } from './useTitle.ts';

/** The title fades out meanwhile. */
const leaveMs = 400;
const newGameEndpoint = '/v1/account/new-game';

const showFailure = (error: TextKey): void => showTitle({ dialog: { kind: 'error' }, error });

const waitToLeave = () => new Promise((resolve) => setTimeout(resolve, leaveMs));

/** The page may go on: it would save the old company's mission into the next one. */
const emptySave = async (): Promise<void> => {
  await window.saveAPI.resetLocal();
  useMissionStore.getState().closeMission();
};

/** The server will never accept this new game, however often it is asked: the save makes room for another one. */
export const giveUpNewGame = async ({ status, code }: V1Failure): Promise<void> => {
  if (status >= 400 && status < 500 && code !== 'IDEMPOTENCY_KEY_REUSED') await emptySave();
};

export const hasPendingNewGame = async (): Promise<boolean> =>
  (await window.v1API.pendingRequests()).some(({ endpoint }) => endpoint === newGameEndpoint);

// Set in the same moment as it is read: two clicks in one frame must not both pass.
let isSendingNewGame = false;

/** Of a company that is being founded, the save knows before the server does. */
export const isFounding = async (): Promise<boolean> => isSendingNewGame || hasPendingNewGame();

/** Runs one new-game request at a time. False when another one runs. */
export const whileSendingNewGame = async (send: () => Promise<void>): Promise<boolean> => {
  if (isSendingNewGame) return false;
  isSendingNewGame = true;
  try {
    await send();
  } finally {
    isSendingNewGame = false;
  }
  return true;
};

export const enterNewGame = async (): Promise<void> => {
  setEntryFlag('wl_new_game');
  await window.appAPI.reload();
};

/** A new game whose answer never came is finished before anything else. True when that took the step over. */
export const resumePendingNewGame = async (): Promise<boolean> => {
  let tookOver = true;
  const isFirst = await whileSendingNewGame(async () => {
    try {
      if (!(await hasPendingNewGame())) {
        tookOver = false;
        return;
      }
      showTitle({ dialog: { kind: 'checking' } });
      await settle<unknown, void>(window.v1API.accountNewGame(), {
        done: () => {
          showTitle({ isLeaving: true, dialog: null });
          return enterNewGame();
        },
        refused: async (refusal) => {
          await giveUpNewGame(refusal);
          showFailure('ss_recovery_failed');
        },
        unanswered: async ({ code }) => {
          if (code !== 'GAME_NOT_INITIALIZED') return showFailure('ss_recovery_failed');
          const save = await window.saveAPI.getSummary();
          if (save.isEmpty && save.isUnreadable) return showFailure('ss_save_unreadable');
          // The save lost the game that was being founded: the request can never be repeated, so it must not stand in the way.
          if (!save.isEmpty && (await window.v1API.checkExistingServerSave()).found) return showFailure('ss_recovery_failed');
          await emptySave();
          tookOver = false;
          closeDialog();
        },
      });
    } catch (error) {
      console.error('[resumePendingNewGame]', error);
      showFailure('ss_recovery_failed');
    }
  });
  return !isFirst || tookOver;
};

let newestWait = 0;

const signInFor = async (wish: Parameters<typeof rememberWish>[0]): Promise<boolean> => {
  newestWait += 1;
  const own = newestWait;
  rememberWish(wish);
  const isSignedIn = await ensureAuthenticated();
  // An update may have taken the title away meanwhile. Back on it, the same wish waits anew.
  if (own === newestWait) takeWish();
  return isSignedIn;
};

/** What the player was about to do when the page had to load again. */
export const resumeWish = (): void => {
  const wish = takeWish();
  if (wish === 'new-game') void startNewGame();
  if (wish === 'fly-now') void flyNow();
  if (wish === 'name-company') void nameCompany();
};

export const flyNow = async (): Promise<void> => {
  if (useTitle.getState().isLeaving || !(await signInFor('fly-now')) || (await resumePendingNewGame())) return;
  const game = await window.saveAPI.getSummary();
  if (game.isEmpty) return game.isUnreadable ? showFailure('ss_save_unreadable') : showTitle({ dialog: { kind: 'no-save' } });
  showTitle({ isLeaving: true });
  setEntryFlag('wl_continue');
  await waitToLeave();
  await window.appAPI.reload();
};

/** After the player has agreed to the terms. */
export const startNewGame = async (): Promise<void> => {
  closeDialog();
  if (!(await signInFor('new-game')) || (await resumePendingNewGame())) return;
  const game = await window.saveAPI.getSummary();
  if (!game.isEmpty) return showTitle({ dialog: { kind: 'overwrite', game } });
  // A new company would take the place of the one that is in there.
  return game.isUnreadable ? showFailure('ss_save_unreadable') : enterEmptySaveFlow();
};

/** The save holds no game, but the server may. */
const enterEmptySaveFlow = async (): Promise<void> => {
  showTitle({ dialog: { kind: 'checking' } });
  try {
    const { found, ...server } = await window.v1API.checkExistingServerSave();
    if (!found) return askNames();
    const backup = await window.cloudSaveAPI.checkStatus().catch((error) => {
      // The time is a help, no more.
      console.error('[enterEmptySaveFlow] save status check failed', error);
      return null;
    });
    const companyName = 'company_name' in server ? server.company_name : null;
    showTitle({ dialog: { kind: 'server-game', companyName, updatedAt: backup?.updated_at ?? null } });
  } catch (error) {
    console.error('[enterEmptySaveFlow] server save check failed', error);
    showFailure('ss_recovery_failed');
  }
};

const nameCompany = async (): Promise<void> => {
  if (await signInFor('name-company')) askNames();
};

const askNames = (): void => {
  showTitle({ phase: 'name', dialog: null, error: null, isBusy: false, companyName: '', playerName: '' });
};

export const askForDeletion = (): void => {
  const { dialog } = useTitle.getState();
  if (dialog?.kind !== 'overwrite' && dialog?.kind !== 'server-game') return;
  const companyName = (dialog.kind === 'overwrite' ? dialog.game.company_name : dialog.companyName) || unnamedCompany;
  showTitle({ dialog: { kind: 'typed-confirmation', companyName, before: dialog }, error: null });
};

/** The server's game goes first: the save is only emptied once the server has agreed. */
export const confirmOverwriteAndReset = async (): Promise<void> => {
  showTitle({ isBusy: true, error: null });
  try {
    await dataOf(window.v1API.accountResetGame());
    await emptySave();
    // This page's stores still hold the company.
    rememberWish('name-company');
    await window.appAPI.reload();
  } catch (error) {
    console.error('[confirmOverwriteAndReset] reset failed', error);
    showTitle({ isBusy: false, error: 'ss_reset_failed' });
  }
};

export const handleContinueRecovery = async (): Promise<void> => {
  showTitle({ isBusy: true, error: null });
  try {
    const backup = await window.cloudSaveAPI.checkStatus();
    if (!backup) throw new Error('CLOUD_SAVE_STATUS_UNAVAILABLE');
    if (backup.exists && !(await window.cloudSaveAPI.restore()).success) throw new Error('CLOUD_SAVE_RESTORE_FAILED');
    await window.v1API.markRecoveryMode();
    setEntryFlag('wl_continue');
    setEntryFlag('wl_recovery');
    showTitle({ isLeaving: true });
    await waitToLeave();
    await window.appAPI.reload();
  } catch (error) {
    console.error('[handleContinueRecovery]', error);
    showTitle({ isBusy: false, error: 'ss_recovery_failed' });
  }
};
