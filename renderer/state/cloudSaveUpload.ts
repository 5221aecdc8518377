/** Asks the main process to copy the save to the cloud. Unless the upload is silent, the window shows that it is under way. */
import { sendEventWithinPage } from './eventsWithinPage.ts';

let pending: ReturnType<typeof setTimeout> | undefined;

export const uploadCloudSave = async (silent = false): Promise<void> => {
  if (!silent) sendEventWithinPage('wl:cloud-sync-start');
  // If an upload fails, the next one brings the cloud copy up to date.
  await window.cloudSaveAPI.triggerUpload().catch(() => undefined);
  if (!silent) sendEventWithinPage('wl:cloud-sync-end');
};

/**
 * Uploads the save at once, or after the delay. A delayed upload replaces an earlier one that is still waiting. An immediate
 * upload doesn't cancel the waiting one.
 */
export const triggerCloudSaveUpload = (debounceMs = 0, { silent = false }: { readonly silent?: boolean } = {}): void => {
  if (!window.cloudSaveAPI) return;
  if (debounceMs <= 0) {
    void uploadCloudSave(silent);
    return;
  }
  clearTimeout(pending);
  pending = setTimeout(() => void uploadCloudSave(silent), debounceMs);
};
