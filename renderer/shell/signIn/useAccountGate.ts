/** Whether the player is signed in, and the save on this computer is the account's own. */
import { create } from 'zustand';
import type { V1Failure } from '../../../rules/records/server/result.ts';
import { uploadCloudSave } from '../../state/cloudSaveUpload.ts';
import { collectLegacyGameProgress, hydrateGameProgressStorage } from '../../state/gameProgressStorage.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { settle } from '../../state/settle.ts';
import { leaveGame } from '../../state/useGameEntry.ts';

export interface Identity {
  readonly google_sub: string;
  readonly email: string;
}

export type GateState = 'checking' | 'need-login' | 'network-error' | 'ready';

interface AccountGate {
  readonly state: GateState;
  /** The server is there, but the save can't be opened to be compared with it. */
  readonly isSaveUnreadable: boolean;
  readonly identity: Identity | null;
  /** The title screen waits for a signed-in player. */
  readonly isAsked: boolean;
}

export const useAccountGate = create<AccountGate>(() => ({
  state: 'checking',
  isSaveUnreadable: false,
  identity: null,
  isAsked: false,
}));
const set = useAccountGate.setState;

// Only the newest check may change anything.
let attempt = 0;
let answerWaiting: ((isReady: boolean) => void) | undefined;

const answer = (isReady: boolean): void => {
  set({ isAsked: false });
  answerWaiting?.(isReady);
  answerWaiting = undefined;
};

/** Gives the function that tells, after an await, whether anybody still cares. */
const begin = (): (() => boolean) => {
  attempt += 1;
  const own = attempt;
  return () => own === attempt;
};

/** A backup that arrives, but can't take the place of the save, is no trouble of the line: a later version may have written it. */
const isTroubleOfSave = async (error: unknown): Promise<boolean> => {
  const message = error instanceof Error ? error.message : '';
  if (message !== 'CLOUD_SAVE_RESTORE_FAILED') return message === 'SAVE_UNREADABLE';
  return settle(window.v1API.ping(), { done: () => true, refused: () => true, unanswered: () => false });
};

const enterReady = async ({ google_sub }: Identity, isCurrent: () => boolean): Promise<void> => {
  try {
    const legacy = collectLegacyGameProgress();
    const { restored, progress, progressEpoch } = await window.authAPI.reconcileAccount(google_sub, legacy);
    // The save was replaced: every store has to read it anew. Whoever asks next is not told any more.
    if (restored) return void (await window.appAPI.reload());
    if (!isCurrent()) return;
    hydrateGameProgressStorage(progress, progressEpoch, Object.keys(legacy));
    set({ state: 'ready' });
    answer(true);
  } catch (error) {
    if (!isCurrent()) return;
    console.error('[auth-gate] account reconcile failed', error);
    const isSaveUnreadable = await isTroubleOfSave(error);
    if (isCurrent()) set({ state: 'network-error', isSaveUnreadable });
  }
};

const checkWithServer = async (identity: Identity, isCurrent: () => boolean): Promise<void> => {
  set({ identity });
  const findOut = async ({ code }: V1Failure): Promise<void> => {
    if (!isCurrent()) return;
    // The server knows this sign-in no more. Anything else may pass.
    const isRefused = code === 'UNAUTHORIZED' || code === 'USER_NOT_FOUND';
    if (!isRefused) return set({ state: 'network-error', isSaveUnreadable: false });
    await window.authAPI.logout().catch(() => null);
    if (isCurrent()) set({ state: 'need-login', identity: null });
  };
  await settle<unknown, void>(window.v1API.ping(), {
    done: () => (isCurrent() ? enterReady(identity, isCurrent) : undefined),
    refused: findOut,
    unanswered: findOut,
  });
};

export const checkAccount = async (): Promise<void> => {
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

/** False when the player turns back at the gate. */
export const ensureAuthenticated = async (): Promise<boolean> => {
  if (useAccountGate.getState().state === 'ready') return true;
  answer(false);
  return new Promise((resolve) => {
    answerWaiting = resolve;
    set({ isAsked: true });
    void checkAccount();
  });
};

export const turnBack = (): void => answer(false);

/** Before the program ends, the player signs out, or the server's shutdown ends the flight. Fails when the save refuses it. */
export const saveFlight = async (): Promise<void> => {
  // While an account is signing in, its save may take the place of the one to which this page's mission belongs.
  if (useAccountGate.getState().state !== 'ready') return;
  const { activeMission, readXpTime, saveProgressSnapshot } = useMissionStore.getState();
  // Counted until now, and not closed as by the player's click: what the server doesn't settle is flown on.
  if (activeMission) readXpTime();
  if ((await saveProgressSnapshot(true)) === false) throw new Error('MISSION_CHECKPOINT_REJECTED');
};

/** The flight, the ledger and whatever else only the save knows. */
const backUpCareer = async (): Promise<void> => {
  await saveFlight().catch((error) => console.error('[auth-gate] flight not saved', error));
  await uploadCloudSave();
};

/** The end of the program waits as long. What takes longer stays on this computer until the player is back. */
const backupLimitMs = 5000;

export const signOut = async (): Promise<void> => {
  begin();
  const isReady = useAccountGate.getState().state === 'ready';
  if (isReady) await Promise.race([backUpCareer(), new Promise((resolve) => setTimeout(resolve, backupLimitMs))]);
  // Signed out here in any case: the next start asks again.
  await window.authAPI.logout().catch(() => null);
  await window.v1API.authorityLogout().catch(() => null);
  set({ identity: null, state: 'need-login' });
  leaveGame();
};
