/** Lets the stores read the save synchronously, and write to it without waiting. */
import type { LoadSyncSnapshot, RendererWritableColumns } from '../../bridge/gameState.ts';

let known: { readonly save: LoadSyncSnapshot | null } | null = null;

/** Returns the whole save, or null when it can't be read or is empty. */
export const readSave = (): LoadSyncSnapshot | null => {
  if (known) return known.save;
  try {
    return window.gameStateAPI.loadSync();
  } catch {
    // The stores begin with default values if the save can't be read. The start-up screens tell the player when it is damaged.
    return null;
  }
};

/**
 * Reads the save once for all synchronous reads in `work`, because each read of the save freezes the page. `work` must not write.
 */
export const runWithSingleSaveRead = <Answer>(work: () => Answer): Answer => {
  known = { save: readSave() };
  try {
    return work();
  } finally {
    known = null;
  }
};

/** Whether the save holds a company. Without one, the player store holds only default values. */
export const hasSavedCompany = async (): Promise<boolean> => {
  const save = await window.saveAPI.getSummary().catch(() => null);
  return save?.isEmpty === false;
};

let shared: { readonly save: LoadSyncSnapshot | null } | null = null;

/**
 * Reads the save for a store that is created while the page loads. All such stores share one reading, because the page freezes
 * during it.
 */
export const readSaveAtPageLoad = (): LoadSyncSnapshot | null => {
  shared ??= { save: readSave() };
  queueMicrotask(() => {
    shared = null;
  });
  return shared.save;
};

/** Writes to the save without waiting. If the write is refused, the next projection or reload shows again what the save holds. */
export const writeSave = (write: (save: Window['gameStateAPI']) => Promise<unknown>): void => {
  const { gameStateAPI: save } = window;
  if (save) write(save).catch(() => undefined);
};

const RETRY_MS = 5000;

/**
 * Writes what no later write would make up for. If that fails, for example because the disk is full, it is repeated until it
 * succeeds. The returned promise only waits for the first try.
 */
export const writeUntilDone = async (write: () => unknown): Promise<void> => {
  try {
    await write();
  } catch {
    setTimeout(writeUntilDone, RETRY_MS, write);
  }
};

export const saveUser = (fields: Partial<RendererWritableColumns>): void => writeSave((save) => save.saveUser(fields));
