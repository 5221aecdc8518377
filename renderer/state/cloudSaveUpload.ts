/** Asks the main process to copy the save to the cloud. The window shows that it does, unless the upload is silent. */
import { tell } from './windowEvents.ts';

let pending: ReturnType<typeof setTimeout> | undefined;

export const uploadCloudSave = async (silent = false): Promise<void> => {
  if (!silent) tell('wl:cloud-sync-start');
  // A failed upload is made up for by the next one.
  await window.cloudSaveAPI.triggerUpload().catch(() => undefined);
  if (!silent) tell('wl:cloud-sync-end');
};

/** With a delay, the last of several calls counts. Without one, it uploads at once and leaves a waiting upload alone. */
export const triggerCloudSaveUpload = (debounceMs = 0, { silent = false }: { readonly silent?: boolean } = {}): void => {
  if (!window.cloudSaveAPI) return;
  if (debounceMs <= 0) {
    void uploadCloudSave(silent);
    return;
  }
  clearTimeout(pending);
  pending = setTimeout(() => void uploadCloudSave(silent), debounceMs);
};
