/** Leads from the title menu into a game: the one on this computer, the one on the server, or a new one. */
import type { V1Failure } from '../../../rules/records/server/callResult.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import {
  readAndClearTitleScreenAction,
  rememberHowGameIsEntered,
  rememberTitleScreenAction,
} from '../../state/screenAfterPageReload.ts';
import { settle } from '../../state/settle.ts';
import type { TextKey } from '../../texts/texts.ts';
import { explainFailure, throwFailure } from '../explainFailure.ts';
import { ensureAuthenticated } from '../signIn/useSignInStatus.ts';
import { closeDialog, defaultCompanyName, setTitleScreenState, useTitleScreenStore } from './useTitleScreenStore.ts';

/** How long the title screen fades out before the page is reloaded. */
const leaveMs = 400;
const newGameEndpoint = '/v1/account/new-game';

const showFailure = (error: TextKey): void => setTitleScreenState({ dialog: { kind: 'error' }, error });

const showFailedRecovery = (error: unknown): void => showFailure(explainFailure(error, 'ss_recovery_failed'));

const waitToLeave = () => new Promise((resolve) => setTimeout(resolve, leaveMs));

/**
 * Deletes the game in the save, and closes its mission. Otherwise the page would store that mission in the next company's save.
 */
const emptySave = async (): Promise<void> => {
  await window.saveAPI.resetLocal();
  useMissionStore.getState().closeMission();
};

/** Empties the save when the server will never accept this new game, so that the player can start another one. */
export const deleteGameRefusedByServer = async ({ status, code }: V1Failure): Promise<void> => {
  if (status >= 400 && status < 500 && code !== 'IDEMPOTENCY_KEY_REUSED') await emptySave();
};

export const hasOpenNewGameRequest = async (): Promise<boolean> =>
  (await window.v1API.pendingRequests()).some(({ endpoint }) => endpoint === newGameEndpoint);

// This is read and set without an `await` in between, so that two quick clicks can't both send a new game.
let isSendingNewGame = false;

/** Whether a company is being founded. During that time, the save already has the company, but the server might not. */
export const isFoundingCompany = async (): Promise<boolean> => isSendingNewGame || hasOpenNewGameRequest();

/** Runs `send` and returns true. If another request for a new game is under way, returns false instead. */
export const sendNewGameUnlessUnderWay = async (send: () => Promise<void>): Promise<boolean> => {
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
  rememberHowGameIsEntered('wl_new_game');
  await window.appAPI.reload();
};

/**
 * Finishes a new game if the server's answer to its request got lost. Returns true when this function decides what the player
 * sees next, and the caller must do nothing more.
 */
export const resumePendingNewGame = async (): Promise<boolean> => {
  let tookOver = true;
  const isFirst = await sendNewGameUnlessUnderWay(async () => {
    try {
      if (!(await hasOpenNewGameRequest())) {
        tookOver = false;
        return;
      }
      setTitleScreenState({ dialog: { kind: 'checking' } });
      await settle<unknown, void>(window.v1API.accountNewGame(), {
        done: () => {
          setTitleScreenState({ isLeaving: true, dialog: null });
          return enterNewGame();
        },
        refused: async (refusal) => {
          await deleteGameRefusedByServer(refusal);
          showFailure('ss_recovery_failed');
        },
        unanswered: async ({ code, message }) => {
          if (code !== 'GAME_NOT_INITIALIZED') return showFailedRecovery(message);
          const save = await window.saveAPI.getSummary();
          if (save.isEmpty && save.isUnreadable) return showFailure('ss_save_unreadable');
          // The new game is missing in the save or incomplete, so its request can't be sent again. `emptySave` drops the request,
          // which would block all other games. But an incomplete game is kept if the server has a game, too.
          if (!save.isEmpty && (await window.v1API.checkExistingServerSave()).found) return showFailure('ss_recovery_failed');
          await emptySave();
          tookOver = false;
          closeDialog();
        },
      });
    } catch (error) {
      console.error('[resumePendingNewGame]', error);
      showFailedRecovery(error);
    }
  });
  return !isFirst || tookOver;
};

let newestWait = 0;

const signInFor = async (action: Parameters<typeof rememberTitleScreenAction>[0]): Promise<boolean> => {
  newestWait += 1;
  const own = newestWait;
  rememberTitleScreenAction(action);
  const isSignedIn = await ensureAuthenticated();
  // An update screen can interrupt the sign-in, and this function is then called again. The earlier call must not remove the
  // stored `action`, because the new call still needs it.
  if (own === newestWait) readAndClearTitleScreenAction();
  return isSignedIn;
};

/** Goes on with what the player wanted to do before the page had to be reloaded. */
export const resumeTitleActionAfterReload = (): void => {
  const action = readAndClearTitleScreenAction();
  if (action === 'new-game') void startNewGame();
  if (action === 'fly-now') void continueSavedGame();
  if (action === 'name-company') void nameCompany();
};

export const continueSavedGame = async (): Promise<void> => {
  if (useTitleScreenStore.getState().isLeaving || !(await signInFor('fly-now')) || (await resumePendingNewGame())) return;
  const game = await window.saveAPI.getSummary();
  if (game.isEmpty)
    return game.isUnreadable ? showFailure('ss_save_unreadable') : setTitleScreenState({ dialog: { kind: 'no-save' } });
  setTitleScreenState({ isLeaving: true });
  rememberHowGameIsEntered('wl_continue');
  await waitToLeave();
  await window.appAPI.reload();
};

/** To be called after the player has agreed to the terms. */
export const startNewGame = async (): Promise<void> => {
  closeDialog();
  if (!(await signInFor('new-game')) || (await resumePendingNewGame())) return;
  const game = await window.saveAPI.getSummary();
  if (!game.isEmpty) return setTitleScreenState({ dialog: { kind: 'overwrite', game } });
  // An unreadable save might contain a company, which a new one would replace.
  return game.isUnreadable ? showFailure('ss_save_unreadable') : enterEmptySaveFlow();
};

/** Looks for a game on the server, because the save holds none. */
const enterEmptySaveFlow = async (): Promise<void> => {
  setTitleScreenState({ dialog: { kind: 'checking' } });
  try {
    const { found, ...server } = await window.v1API.checkExistingServerSave();
    if (!found) return askNames();
    const backup = await window.cloudSaveAPI.checkStatus().catch((error) => {
      // If the time of the backup can't be read, the dialog is shown without it.
      console.error('[enterEmptySaveFlow] save status check failed', error);
      return null;
    });
    const companyName = 'company_name' in server ? server.company_name : null;
    setTitleScreenState({ dialog: { kind: 'server-game', companyName, updatedAt: backup?.updated_at ?? null } });
  } catch (error) {
    console.error('[enterEmptySaveFlow] server save check failed', error);
    showFailedRecovery(error);
  }
};

const nameCompany = async (): Promise<void> => {
  if (await signInFor('name-company')) askNames();
};

const askNames = (): void => {
  setTitleScreenState({ phase: 'name', dialog: null, error: null, isBusy: false, companyName: '', playerName: '' });
};

export const askToDeleteCompany = (): void => {
  const { dialog } = useTitleScreenStore.getState();
  if (dialog?.kind !== 'overwrite' && dialog?.kind !== 'server-game') return;
  const companyName = (dialog.kind === 'overwrite' ? dialog.game.company_name : dialog.companyName) || defaultCompanyName;
  setTitleScreenState({ dialog: { kind: 'typed-confirmation', companyName, before: dialog }, error: null });
};

/** Deletes the game on the server first. The save is only emptied once the server has agreed. */
export const confirmOverwriteAndReset = async (): Promise<void> => {
  setTitleScreenState({ isBusy: true, error: null });
  try {
    await settle(window.v1API.accountResetGame(), { done: () => undefined, refused: throwFailure, unanswered: throwFailure });
    await emptySave();
    // The page is reloaded because its stores still hold the old company.
    rememberTitleScreenAction('name-company');
    await window.appAPI.reload();
  } catch (error) {
    console.error('[confirmOverwriteAndReset] reset failed', error);
    setTitleScreenState({ isBusy: false, error: explainFailure(error, 'ss_reset_failed') });
  }
};

export const handleContinueRecovery = async (): Promise<void> => {
  setTitleScreenState({ isBusy: true, error: null });
  try {
    const backup = await window.cloudSaveAPI.checkStatus();
    if (!backup) throw new Error('CLOUD_SAVE_STATUS_UNAVAILABLE');
    const restored = backup.exists ? await window.cloudSaveAPI.restore() : null;
    if (restored?.success === false) throw new Error(restored.isDiskFull ? 'ENOSPC' : 'CLOUD_SAVE_RESTORE_FAILED');
    await window.v1API.markRecoveryMode();
    rememberHowGameIsEntered('wl_continue');
    rememberHowGameIsEntered('wl_recovery');
    setTitleScreenState({ isLeaving: true });
    await waitToLeave();
    await window.appAPI.reload();
  } catch (error) {
    console.error('[handleContinueRecovery]', error);
    setTitleScreenState({ isBusy: false, error: explainFailure(error, 'ss_recovery_failed') });
  }
};
