/** Holds what the main process's updater is doing, and whether the player has put the update off. */
import { create } from 'zustand';
import type { UpdateState } from '../../../bridge/programUpdates.ts';

export const createInitialUpdateState = (currentVersion: string): UpdateState => ({
  phase: 'idle',
  currentVersion,
  latestVersion: null,
  minimumSupportedVersion: null,
  belowMinimum: false,
  mandatory: false,
  releaseNotes: null,
  releaseNotesByLanguage: null,
  progress: null,
  unsupportedReason: null,
  error: null,
});

const dismissedKey = 'wl_update_dismissed';
const readDismissed = (): boolean => {
  try {
    return sessionStorage.getItem(dismissedKey) === '1';
  } catch {
    return false;
  }
};

interface Updates {
  readonly state: UpdateState;
  /** Whether the player has put the update off until the next start of the program. */
  readonly isDismissed: boolean;
  readonly setState: (state: UpdateState) => void;
  readonly setDismissed: (isDismissed: boolean) => void;
}

export const useUpdateStore = create<Updates>((set) => ({
  state: createInitialUpdateState('0.0.0'),
  isDismissed: readDismissed(),
  setState: (state) => set({ state }),
  setDismissed: (isDismissed) => {
    try {
      if (isDismissed) sessionStorage.setItem(dismissedKey, '1');
      else sessionStorage.removeItem(dismissedKey);
    } catch {
      // If the storage can't be written, the choice is forgotten when the page is reloaded.
    }
    set({ isDismissed });
  },
}));

type UpdateBridge = Pick<typeof window.updateAPI, 'getState' | 'check' | 'onState'>;

/**
 * Passes each state of the updater to `receive`, and checks for updates once after the program's start. Returns the function that
 * stops this.
 */
export const subscribeStartupUpdate = (api: UpdateBridge, receive: (state: UpdateState) => void): (() => void) => {
  let isActive = true;
  let latest: UpdateState | undefined;
  // The outcome of the check arrives as a new state.
  const check = () => api.check().catch(() => undefined);
  const unsubscribe = api.onState((state) => {
    if (!isActive) return;
    latest = state;
    receive(state);
  });
  const readFirst = async (): Promise<void> => {
    const answer = await api.getState().catch(() => undefined);
    if (!isActive) return;
    if (answer && !latest) receive(answer);
    if ((latest ?? answer)?.phase === 'idle' || !answer) void check();
  };
  void readFirst();
  return () => {
    isActive = false;
    unsubscribe();
  };
};

/** Checks for updates when the player asks for it. An update that was put off is offered again. */
export const checkForUpdates = (): void => {
  useUpdateStore.getState().setDismissed(false);
  window.updateAPI.check().catch(() => undefined);
};
