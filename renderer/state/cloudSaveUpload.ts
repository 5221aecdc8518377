/** Asks the main process to copy the save to the cloud. The window shows that it does, unless the upload is silent. */
let pending: ReturnType<typeof setTimeout> | undefined;

const upload = async (silent: boolean): Promise<void> => {
  const tell = (event: 'wl:cloud-sync-start' | 'wl:cloud-sync-end') => {
    if (!silent) window.dispatchEvent(new Event(event));
  };
  tell('wl:cloud-sync-start');
  // A failed upload is made up for by the next one.
  await window.cloudSaveAPI.triggerUpload().catch(() => undefined);
  tell('wl:cloud-sync-end');
};

/** With a delay, the last of several calls counts. Without one, it uploads at once and leaves a waiting upload alone. */
export const triggerCloudSaveUpload = (debounceMs = 0, { silent = false }: { readonly silent?: boolean } = {}): void => {
  if (!window.cloudSaveAPI) return;
  if (debounceMs <= 0) {
    void upload(silent);
    return;
  }
  clearTimeout(pending);
  pending = setTimeout(() => void upload(silent), debounceMs);
};
