/** Checks whether the player is signed in, and whether the save on this computer belongs to the account. */
import { create } from 'zustand';
import type { V1Failure } from '../../../rules/records/server/callResult.ts';
import { uploadCloudSave } from '../../state/cloudSaveUpload.ts';
import { collectLegacyGameProgress, hydrateGameProgressStorage } from '../../state/gameProgressStorage.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { settle } from '../../state/settle.ts';
import { returnToTitleScreen } from '../../state/useGameEntryStatus.ts';
import type { TextKey } from '../../texts/texts.ts';
import { explainFailure } from '../explainFailure.ts';

export interface Identity {
  readonly google_sub: string;
  readonly email: string;
}

export type SignInState = 'checking' | 'need-login' | 'network-error' | 'ready';

interface SignInStatus {
  readonly state: SignInState;
  /** What the player reads in the state `network-error`. */
  readonly problem: TextKey;
  readonly identity: Identity | null;
  /** Whether the title screen waits for the player to sign in. */
  readonly isAsked: boolean;
}

export const useSignInStatus = create<SignInStatus>(() => ({
  state: 'checking',
  problem: 'auth_gate_network_error',
  identity: null,
  isAsked: false,
}));
const set = useSignInStatus.setState;

// The number of the newest check. Earlier checks must not change the state any more.
let attempt = 0;
let answerWaiting: ((isReady: boolean) => void) | undefined;

const answer = (isReady: boolean): void => {
  set({ isAsked: false });
  answerWaiting?.(isReady);
  answerWaiting = undefined;
};

/** Begins a check. After each `await`, call the returned function to find out whether this is still the newest check. */
const begin = (): (() => boolean) => {
  attempt += 1;
  const own = attempt;
  return () => own === attempt;
};

/**
 * Returns what the player reads when the save couldn't be brought in line with the account. A backup that can't be restored
 * although the server answers counts as an unreadable save: it might come from a later version of the game.
 */
const explainFailedReconciliation = async (error: unknown): Promise<TextKey> => {
  const message = error instanceof Error ? error.message : '';
  const isSaveUnreadable =
    message === 'CLOUD_SAVE_RESTORE_FAILED'
      ? await settle(window.v1API.ping(), { done: () => true, refused: () => true, unanswered: () => false })
      : message === 'SAVE_UNREADABLE';
  return explainFailure(error, isSaveUnreadable ? 'ss_save_unreadable' : 'auth_gate_network_error');
};

const enterReady = async ({ google_sub }: Identity, isCurrent: () => boolean): Promise<void> => {
  try {
    const legacy = collectLegacyGameProgress();
    const { restored, progress, progressEpoch } = await window.authAPI.reconcileAccount(google_sub, legacy);
    // If another save has replaced the old one, the page is reloaded, so that its stores read the new save. This happens even if
    // a newer check has begun, because no later check reports `restored` again.
    if (restored) return void (await window.appAPI.reload());
    if (!isCurrent()) return;
    hydrateGameProgressStorage(progress, progressEpoch, Object.keys(legacy));
    set({ state: 'ready' });
    answer(true);
  } catch (error) {
    if (!isCurrent()) return;
    console.error('[auth-gate] account reconcile failed', error);
    const problem = await explainFailedReconciliation(error);
    if (isCurrent()) set({ state: 'network-error', problem });
  }
};

const checkWithServer = async (identity: Identity, isCurrent: () => boolean): Promise<void> => {
  set({ identity });
  const findOut = async ({ code, message }: V1Failure): Promise<void> => {
    if (!isCurrent()) return;
    // With these two codes, the server has refused the account. Any other failure might be temporary.
    const isRefused = code === 'UNAUTHORIZED' || code === 'USER_NOT_FOUND';
    if (!isRefused) return set({ state: 'network-error', problem: explainFailure(message, 'auth_gate_network_error') });
    await window.authAPI.logout().catch(() => null);
    if (isCurrent()) set({ state: 'need-login', identity: null });
  };
  await settle<unknown, void>(window.v1API.ping(), {
    done: () => (isCurrent() ? enterReady(identity, isCurrent) : undefined),
    refused: findOut,
    unanswered: findOut,
  });
};

export const checkSignInStatus = async (): Promise<void> => {
  const isCurrent = begin();
  set({ state: 'checking' });
  const status = await window.authAPI.getStatus().catch(() => null);
  if (!isCurrent()) return;
  if (!status?.loggedIn || !status.google_sub || !status.email) return set({ state: 'need-login', identity: null });
  await checkWithServer({ google_sub: status.google_sub, email: status.email }, isCurrent);
};

export const enterWithAccount = async (identity: Identity): Promise<void> => {
  const isCurrent = begin();
  set({ state: 'checking' });
  await checkWithServer(identity, isCurrent);
};

/** Waits until the player has signed in. Returns false when the player cancels the sign-in. */
export const ensureAuthenticated = async (): Promise<boolean> => {
  if (useSignInStatus.getState().state === 'ready') return true;
  answer(false);
  return new Promise((resolve) => {
    answerWaiting = resolve;
    set({ isAsked: true });
    void checkSignInStatus();
  });
};

export const cancelSignIn = (): void => answer(false);

/**
 * Saves the flight. To be called before the program ends, the player signs out, or a shutdown of the server ends the flight.
 * Throws when the save refuses the flight.
 */
export const saveFlightBeforeLeaving = async (): Promise<void> => {
  // While another account signs in, nothing is saved: the save might already belong to that account, but this page's mission
  // belongs to the earlier one.
  if (useSignInStatus.getState().state !== 'ready') return;
  const { activeMission, readXpTime, saveProgressSnapshot } = useMissionStore.getState();
  // `readXpTime` stores the flying time so far, without stopping the flight's clock: if the server doesn't settle the flight, the
  // player flies on.
  if (activeMission) readXpTime();
  if ((await saveProgressSnapshot(true)) === false) throw new Error('MISSION_CHECKPOINT_REJECTED');
};

/** Uploads the flight, the ledger and everything else that exists only in the save. */
const backUpCareer = async (): Promise<void> => {
  await saveFlightBeforeLeaving().catch((error) => console.error('[auth-gate] flight not saved', error));
  await uploadCloudSave();
};

/**
 * How long signing out waits for the upload: as long as quitting does. What isn't uploaded by then stays on this computer until
 * the player signs in again.
 */
const backupLimitMs = 5000;

export const signOut = async (): Promise<void> => {
  begin();
  const isReady = useSignInStatus.getState().state === 'ready';
  if (isReady) await Promise.race([backUpCareer(), new Promise((resolve) => setTimeout(resolve, backupLimitMs))]);
  // If these calls fail, the player is still signed out here, and the account is checked again when the program starts next.
  await window.authAPI.logout().catch(() => null);
  await window.v1API.authorityLogout().catch(() => null);
  set({ identity: null, state: 'need-login' });
  returnToTitleScreen();
};
