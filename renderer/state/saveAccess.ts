/** How the stores reach the save: read at once, written without waiting. */
import type { LoadSyncSnapshot, RendererWritableColumns } from '../../bridge/gameState.ts';

let known: { readonly save: LoadSyncSnapshot | null } | null = null;

/** Null when the save can't be read or holds nothing. */
export const readSave = (): LoadSyncSnapshot | null => {
  if (known) return known.save;
  try {
    return window.gameStateAPI.loadSync();
  } catch {
    // The stores begin with their defaults then; the start-up screens tell the player of a damaged save.
    return null;
  }
};

/** Whatever `work` reads at once comes from one reading: the page stands still during each. It writes nothing. */
export const readSaveOnce = <Answer>(work: () => Answer): Answer => {
  known = { save: readSave() };
  try {
    return work();
  } finally {
    known = null;
  }
};

/** Without one the player store holds what a new company begins with: none of that is the player's. */
export const hasSavedCompany = async (): Promise<boolean> => {
  const save = await window.saveAPI.getSummary().catch(() => null);
  return save?.isEmpty === false;
};

let shared: { readonly save: LoadSyncSnapshot | null } | null = null;

/** For the stores that are made while the page loads: one reading for all, since the page stands still meanwhile. */
export const readSaveForNewStore = (): LoadSyncSnapshot | null => {
  shared ??= { save: readSave() };
  queueMicrotask(() => {
    shared = null;
  });
  return shared.save;
};

/** A refused write is undone by the next projection or reload, which show what the save holds. */
export const writeSave = (write: (save: Window['gameStateAPI']) => Promise<unknown>): void => {
  const { gameStateAPI: save } = window;
  if (save) write(save).catch(() => undefined);
};

export const saveUser = (fields: Partial<RendererWritableColumns>): void => writeSave((save) => save.saveUser(fields));
